#include "runtime/display/TexturePage.h"

#include "data/Log.h"

namespace rt {
namespace {

constexpr Logger LOG = getLogger("Textures");

struct Footprint {
    std::uint64_t rowBits;
    int columns, rows;
};

Footprint footprintOf(const TexturePage& page, int cell) {
    const int columns = (page.width() + 2 * page.gutterX() + cell - 1) / cell;
    const int rows = (page.height() + 2 * page.gutterY() + cell - 1) / cell;
    return {~std::uint64_t(0) >> (64 - columns), columns, rows};
}

}  // namespace

TexturePage::TexturePage(int width, int height, Function<Bitmap()> load)
    : _width(width), _height(height), _source(std::move(load)) {
    if (std::min(width, height) < 1 || std::max(width, height) > MAX_TEXTURE_SIZE)
        throw LoadError("a picture of " + std::to_string(width) + " x " + std::to_string(height) +
                        " pixels does not fit a texture page");
}

Bitmap TexturePage::load() const {
    try {
        if (!_source) return Bitmap(_width, _height);
        Bitmap bitmap = _source();
        if (bitmap.width == _width && bitmap.height == _height) return bitmap;
        LOG.error("A page of %d x %d was given a picture of %d x %d", _width, _height, bitmap.width,
                  bitmap.height);
    } catch (const LoadError& error) {
        LOG.error("%s", error.what());
    }
    return Bitmap(_width, _height);
}

void TexturePage::ending() {
    if (_store) _store->release(*this);
}

PageStore::PageStore() : _white(make<TexturePage>(1, 1, [] { return Bitmap(1, 1, {255, 255, 255, 255}); })) {}

PageStore::~PageStore() {
    while (!_placed.empty()) release(*_placed.back());
}

const PagePlace& PageStore::place(TexturePage& page) {
    if (page._store) return page._place;
    const Footprint footprint = footprintOf(page, CELL);
    for (int layer = 0;; ++layer) {
        if (layer == layers()) _layers.emplace_back();
        for (int row = 0; row + footprint.rows <= CELLS; ++row) {
            std::uint64_t taken = 0;
            for (int i = 0; i < footprint.rows; ++i) taken |= _layers[layer][row + i];
            for (int column = 0; column + footprint.columns <= CELLS; ++column) {
                if (taken & footprint.rowBits << column) continue;
                page._store = this;
                page._place = {layer, column * CELL + page.gutterX(), row * CELL + page.gutterY()};
                _placed.push_back(&page);
                toggleCells(page);
                return page._place;
            }
        }
    }
}

void PageStore::release(TexturePage& page) {
    toggleCells(page);
    std::erase(_placed, &page);
    page._store = nullptr;
    page._lastPainter = 0;
}

void PageStore::forgetPixels() {
    for (TexturePage* page : _placed) page->_work.fill = true;
}

void PageStore::toggleCells(const TexturePage& page) {
    const Footprint footprint = footprintOf(page, CELL);
    const PagePlace& place = page._place;
    for (int i = 0; i < footprint.rows; ++i)
        _layers[place.layer][place.y / CELL + i] ^= footprint.rowBits << place.x / CELL;
}

void PageStore::preload(TexturePage& page) {
    std::erase_if(_preloads, [&](const Weak<TexturePage>& other) { return !other || other.get() == &page; });
    if (page.needsWork()) _preloads.emplace_back(page);
}

}  // namespace rt
