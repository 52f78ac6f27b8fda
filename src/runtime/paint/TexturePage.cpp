#include "runtime/paint/TexturePage.h"

#include "data/Log.h"

namespace rt {
namespace {

constexpr Logger LOG = getLogger("Textures");

constexpr int PAGES_DECODED_AHEAD = 2;  // each waits in memory until it is uploaded
constexpr long LATELY_FRAMES = 300;
constexpr int CELLS = std::tuple_size_v<LayerCells>, CELL = MAX_TEXTURE_SIZE / CELLS;

// The cells that a page takes, with its gutters.
struct Footprint {
    explicit Footprint(const TexturePage& page)
        : columns((page.width() + 2 * page.gutterX() + CELL - 1) / CELL),
          rows((page.height() + 2 * page.gutterY() + CELL - 1) / CELL) {}

    std::uint64_t bitsFrom(int column) const { return ~std::uint64_t(0) >> (CELLS - columns) << column; }
    bool isLarge() const { return columns * rows > CELLS * CELLS / 2; }

    int columns, rows;
};

void toggleCells(std::vector<LayerCells>& layers, const TexturePage& page) {
    const Footprint footprint(page);
    const PagePlace& place = page.place();
    for (int i = 0; i < footprint.rows; ++i)
        layers[place.layer][place.y / CELL + i] ^= footprint.bitsFrom(place.x / CELL);
}

// Small pages gather in the first layers and large ones in the last, so that neither is in the other's way.
std::optional<PagePlace> findRoom(const std::vector<LayerCells>& layers, const TexturePage& page) {
    const Footprint footprint(page);
    const int count = int(layers.size());
    for (int tried = 0; tried < count; ++tried) {
        const int layer = footprint.isLarge() ? count - 1 - tried : tried;
        for (int row = 0; row + footprint.rows <= CELLS; ++row) {
            std::uint64_t taken = 0;
            for (int i = 0; i < footprint.rows; ++i) taken |= layers[layer][row + i];
            for (int column = 0; column + footprint.columns <= CELLS; ++column)
                if (!(taken & footprint.bitsFrom(column)))
                    return PagePlace{layer, column * CELL + page.gutterX(), row * CELL + page.gutterY()};
        }
    }
    return std::nullopt;
}

Rect cellsOf(const TexturePage& page, PagePlace place) {
    const Footprint footprint(page);
    return {float(place.x / CELL), float(place.y / CELL), float(footprint.columns), float(footprint.rows)};
}

}  // namespace

TexturePage::TexturePage(int width, int height, Function<Bitmap()> load)
    : _width(width), _height(height), _source(std::move(load)) {
    if (std::min(width, height) < 1 || std::max(width, height) > MAX_TEXTURE_SIZE)
        throw LoadError("a picture of " + std::to_string(width) + " x " + std::to_string(height) +
                        " pixels does not fit a texture page");
}

Bitmap TexturePage::load() {
    try {
        if (!_source) return Bitmap(_width, _height);
        Bitmap bitmap = _ahead.valid() ? _ahead.get() : _source();
        if (bitmap.width == _width && bitmap.height == _height) return bitmap;
        LOG.error("A page of %d x %d was given a picture of %d x %d", _width, _height, bitmap.width,
                  bitmap.height);
    } catch (const LoadError& error) {
        LOG.error("%s", error.what());
    }
    return Bitmap(_width, _height);
}

void TexturePage::loadAhead() {
    if (_mayLoadAhead && _work.fill && !_ahead.valid())
        _ahead = std::async(std::launch::async, [this] { return _source(); });
}

bool TexturePage::isLoadingAhead() const {
    return _ahead.valid() && _ahead.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

void TexturePage::patch(Patch patch) {
    _staysPut = true;
    _work.patches.push_back(std::move(patch));
}

void TexturePage::draw(Drawing drawing) {
    _staysPut = true;
    for (const Ref<TexturePage>& used : drawing.pages) {
        std::erase_if(used->_drawnInto,
                      [&](const Weak<TexturePage>& page) { return !page || page.get() == this; });
        used->_drawnInto.emplace_back(*this);
    }
    _work.drawings.push_back(std::move(drawing));
}

// A drawing that is still to be done names the places of its pages.
bool TexturePage::mayGiveWay() const {
    const auto waits = [](const Weak<TexturePage>& page) {
        return page && !page.get()->_work.drawings.empty();
    };
    return !_staysPut && std::ranges::none_of(_drawnInto, waits);
}

void TexturePage::ending() {
    if (_store) _store->release(*this);
}

PageStore::PageStore()
    : _layers(USUAL_LAYERS), _white(make<TexturePage>(1, 1, [] {
          return Bitmap(1, 1, {255, 255, 255, 255});
      })) {}

PageStore::~PageStore() {
    while (!_placed.empty()) release(*_placed.back());
}

void PageStore::setArtScale(float pixelsPerUnit) {
    _budget = int(std::ceil(USUAL_LAYERS * pixelsPerUnit * pixelsPerUnit));
}

const PagePlace& PageStore::place(TexturePage& page) {
    if (!placeWithinBudget(page)) {
        _layers.emplace_back();
        settle(page, *findRoom(_layers, page));
    }
    return page._place;
}

bool PageStore::placeWithinBudget(TexturePage& page, long idleFrames) {
    page._lastFrame = _frame;
    if (page._store) return true;

    std::optional<PagePlace> room = findRoom(_layers, page);
    if (!room && layers() < _budget) {
        _layers.emplace_back();
        room = findRoom(_layers, page);
    }
    if (!room) room = makeRoom(page, idleFrames);
    if (room) settle(page, *room);
    return room.has_value();
}

// Thinks the idle pages away, oldest first, until there is room; then only those that lie there go.
std::optional<PagePlace> PageStore::makeRoom(const TexturePage& page, long idleFrames) {
    std::vector<TexturePage*> idle = _placed;
    std::erase_if(idle, [&](TexturePage* other) {
        return !other->mayGiveWay() || other->_lastFrame > _frame - idleFrames;
    });
    std::ranges::stable_sort(idle, {}, &TexturePage::_lastFrame);

    std::vector<LayerCells> imagined = _layers;
    std::optional<PagePlace> room;
    for (auto next = idle.begin(); next != idle.end() && !room; ++next) {
        toggleCells(imagined, **next);
        room = findRoom(imagined, page);
    }
    if (!room) return std::nullopt;

    for (TexturePage* other : idle) {
        const Rect shared = cellsOf(*other, other->_place).intersected(cellsOf(page, *room));
        if (other->_place.layer == room->layer && !shared.empty()) release(*other);
    }
    return room;
}

void PageStore::settle(TexturePage& page, PagePlace place) {
    page._store = this;
    page._place = place;
    _placed.push_back(&page);
    toggleCells(_layers, page);
}

void PageStore::release(TexturePage& page) {
    toggleCells(_layers, page);
    std::erase(_placed, &page);
    page._store = nullptr;
    page._lastPainter = 0;
    page._work.fill = true;
}

void PageStore::forgetPixels() {
    for (TexturePage* page : _placed) page->_work.fill = true;
}

void PageStore::evacuate(const Function<Bitmap(const TexturePage&)>& read) {
    for (TexturePage* page : _placed) {
        TexturePage::Work& work = page->_work;
        if (page->_staysPut && !work.fill) work.patches.insert(work.patches.begin(), {0, 0, read(*page)});
    }
    forgetPixels();
}

void PageStore::preload(TexturePage& page) {
    std::erase_if(_preloads, [&](const Weak<TexturePage>& other) { return !other || other.get() == &page; });
    if (page.needsWork()) _preloads.emplace_back(page);
}

Ref<TexturePage> PageStore::nextPreload() {
    int ahead = 0;
    std::erase_if(_preloads, [&](const Weak<TexturePage>& preload) {
        TexturePage* page = preload.get();
        if (!page || !page->needsWork()) return true;
        if (ahead == PAGES_DECODED_AHEAD) return false;
        if (!placeWithinBudget(*page, LATELY_FRAMES)) return true;
        page->loadAhead();
        ++ahead;
        return false;
    });
    if (_preloads.empty() || _preloads.front().get()->isLoadingAhead()) return nullptr;
    const Ref<TexturePage> next = _preloads.front().lock();
    _preloads.pop_front();
    return next;
}

}  // namespace rt
