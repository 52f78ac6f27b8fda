#include "runtime/paint/TexturePage.h"

#include "data/Log.h"

#include <bit>
#include <numeric>
#include <span>

namespace rt {
namespace {

constexpr Logger LOG = getLogger("Textures");

constexpr int PIXELS_DECODED_AHEAD = 1 << 21;  // the most pixels in all pages that wait for their upload
constexpr long LATELY_FRAMES = 300;
constexpr int CELLS = std::tuple_size_v<LayerCells>, CELL = MAX_TEXTURE_SIZE / CELLS;

// The cells that a page takes, with its gutters.
struct Footprint {
    explicit Footprint(const TexturePage& page)
        : columns((page.width() + 2 * page.gutterX() + CELL - 1) / CELL),
          rows((page.height() + 2 * page.gutterY() + CELL - 1) / CELL) {}

    std::uint64_t bitsFrom(int column) const { return ~std::uint64_t(0) >> (CELLS - columns) << column; }

    int columns, rows;
};

void toggleCells(std::span<LayerCells> layers, const TexturePage& page, const PagePlace& place) {
    const Footprint footprint(page);
    for (int i = 0; i < footprint.rows; ++i)
        layers[place.layer][place.y / CELL + i] ^= footprint.bitsFrom(place.x / CELL);
}

int takenCells(const LayerCells& layer) {
    int taken = 0;
    for (const std::uint64_t row : layer) taken += std::popcount(row);
    return taken;
}

std::vector<int> emptiestFirst(std::span<const LayerCells> layers) {
    std::vector<int> order(layers.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, {}, [&](int layer) { return takenCells(layers[layer]); });
    return order;
}

std::optional<PagePlace> findRoomIn(std::span<const LayerCells> layers, int layer, const TexturePage& page,
                                    int step) {
    const Footprint footprint(page);
    const int lastRow = CELLS - footprint.rows, lastColumn = CELLS - footprint.columns;
    for (int down = 0; down <= lastRow; down += step) {
        const int row = page.holdsLetters() ? lastRow - down : down;
        std::uint64_t taken = 0;
        for (int i = 0; i < footprint.rows; ++i) taken |= layers[layer][row + i];
        for (int across = 0; across <= lastColumn; across += step) {
            const int column = page.holdsLetters() ? lastColumn - across : across;
            if (!(taken & footprint.bitsFrom(column)))
                return PagePlace{layer, column * CELL + page.gutterX(), row * CELL + page.gutterY()};
        }
    }
    return std::nullopt;
}

// Pages of letters stay for a long time, and would split the free space, so they go to the far corners of the
// first layers. Other pages go to the fullest layer with room, so that the rest stays free for large pages.
// Many pages take nearly a quarter of a layer, so whole quarters are tried first: four such pages then fit.
std::optional<PagePlace> findRoom(std::span<const LayerCells> layers, const TexturePage& page) {
    std::vector<int> order = emptiestFirst(layers);
    if (page.holdsLetters())
        std::ranges::sort(order);
    else
        std::ranges::reverse(order);
    constexpr int QUARTER = CELLS / 2;
    const Footprint footprint(page);
    const bool isLarge = std::min(footprint.columns, footprint.rows) > QUARTER / 2;
    for (const int step : {isLarge ? QUARTER : 1, 1})
        for (const int layer : order)
            if (const auto room = findRoomIn(layers, layer, page, step)) return room;
    return std::nullopt;
}

// Finds places outside `layer` for all these pages; none if even one does not fit.
std::optional<std::vector<PagePlace>> findGaps(std::vector<LayerCells> layers, int layer,
                                               std::span<TexturePage* const> pages) {
    layers[layer].fill(~std::uint64_t(0));
    std::vector<PagePlace> gaps;
    for (const TexturePage* page : pages) {
        const std::optional<PagePlace> gap = findRoom(layers, *page);
        if (!gap) return std::nullopt;
        toggleCells(layers, *page, gaps.emplace_back(*gap));
    }
    return gaps;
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
    _keepsPixels = _holdsLetters = true;
    _work.patches.push_back(std::move(patch));
}

void TexturePage::draw(Drawing drawing) {
    _keepsPixels = true;
    for (const Ref<TexturePage>& used : drawing.pages) {
        std::erase_if(used->_drawnInto,
                      [&](const Weak<TexturePage>& page) { return !page || page.get() == this; });
        used->_drawnInto.emplace_back(*this);
    }
    _work.drawings.push_back(std::move(drawing));
}

// True while the renderer still has to draw this page into another one. The waiting Drawing contains
// this page's place, so the page must not move.
bool TexturePage::isAwaited() const {
    return std::ranges::any_of(_drawnInto, [](const Weak<TexturePage>& page) {
        return page && !page.get()->_work.drawings.empty();
    });
}

void TexturePage::ending() {
    if (_store) _store->release(*this);
}

PageStore::PageStore() : _white(make<TexturePage>(1, 1, [] { return Bitmap(1, 1, {255, 255, 255, 255}); })) {}

PageStore::~PageStore() {
    while (!_placed.empty()) release(*_placed.back());
}

void PageStore::setArtScale(float pixelsPerUnit) {
    if (_layers.empty()) _inArray = int(std::ceil(USUAL_LAYERS * pixelsPerUnit * pixelsPerUnit));
}

void PageStore::economise() {
    if (_layers.empty()) _inArray = std::min(_inArray, FEW_LAYERS);
}

const PagePlace& PageStore::place(TexturePage& page) {
    if (placeWithin(layers(), page, 1)) return page._place;
    ++_spares;
    _isCrowded = true;
    placeWithin(layers(), page, 1);
    return page._place;
}

bool PageStore::placeWithin(int layers, TexturePage& page, long idleFrames) {
    page._lastFrame = _frame;
    if (page._store) return true;
    _layers.resize(std::size_t(this->layers()));
    const std::optional<PagePlace> room = makeRoom(page, layers, idleFrames);
    if (!room) return false;
    page._store = this;
    page._place = *room;
    _placed.push_back(&page);
    toggleCells(_layers, page, *room);
    return true;
}

bool PageStore::isIdle(const TexturePage& page, long frames) const {
    return !page._keepsPixels && !page.isAwaited() && page._lastFrame <= _frame - frames;
}

// Finds a place in the first `layers` layers by pretending that idle pages are gone, oldest first, until the
// new page fits. Then only the pages that lie in this place are released. For a page of letters, it pretends
// from the start that all idle pages are gone.
std::optional<PagePlace> PageStore::makeRoom(const TexturePage& page, int layers, long idleFrames) {
    std::vector<TexturePage*> idle;
    for (TexturePage* other : _placed)
        if (other->_place.layer < layers && isIdle(*other, idleFrames)) idle.push_back(other);
    std::ranges::stable_sort(idle, {}, &TexturePage::_lastFrame);

    std::vector<LayerCells> imagined(_layers.begin(), _layers.begin() + layers);
    auto next = idle.begin();
    const auto thinkNextAway = [&] {
        toggleCells(imagined, **next, (*next)->_place);
        ++next;
    };
    while (page._holdsLetters && next != idle.end()) thinkNextAway();
    std::optional<PagePlace> room = findRoom(imagined, page);
    while (!room && next != idle.end()) {
        thinkNextAway();
        room = findRoom(imagined, page);
    }
    if (room) clear(*room, page, idleFrames);
    return room;
}

void PageStore::clear(PagePlace room, const TexturePage& forPage, long idleFrames) {
    const std::vector<TexturePage*> placed = _placed;
    for (TexturePage* other : placed) {
        const bool isThere = other->_place.layer == room.layer &&
                             !cellsOf(*other, other->_place).intersected(cellsOf(forPage, room)).empty();
        if (isThere && isIdle(*other, idleFrames)) release(*other);
    }
}

void PageStore::release(TexturePage& page) {
    toggleCells(_layers, page, page._place);
    std::erase(_placed, &page);
    page._store = nullptr;
    page._lastPainter = 0;
    page._work.fill = true;
}

void PageStore::forgetPixels() {
    for (TexturePage* page : _placed) page->_work.fill = true;
    _moves.clear();
}

// ---- spare layers ----

bool PageStore::tidy() {
    constexpr int FRAMES_BETWEEN_TRIES = 30;
    const bool isNew = std::exchange(_isCrowded, false);
    if (_spares == 0 || (!isNew && _frame % FRAMES_BETWEEN_TRIES != 0)) return false;
    bool goesOn = true;
    while (_spares > 0 && goesOn) goesOn = emptyLastSpare();
    return std::exchange(_haveMoved, false);
}

bool PageStore::emptyLastSpare() {
    const std::vector<TexturePage*> placed = _placed;
    for (TexturePage* page : placed) {
        if (page->_place.layer != layers() - 1) continue;
        if (isIdle(*page, 1))
            release(*page);
        else if (!moveIntoArray(*page))
            return false;
    }
    _layers.pop_back();
    --_spares;
    return true;
}

bool PageStore::moveIntoArray(TexturePage& page) {
    if (page.isAwaited()) return false;
    std::optional<PagePlace> room = makeRoom(page, _inArray, 1);
    if (!room && clearALayer()) room = makeRoom(page, _inArray, 1);
    if (room) move(page, *room);
    return room.has_value();
}

// Moves the visible pages of one layer into the gaps of the others, if all of them fit.
bool PageStore::clearALayer() {
    std::vector<TexturePage*> shown;
    std::vector<LayerCells> taken(std::size_t(_inArray), LayerCells{});
    for (TexturePage* page : _placed) {
        if (page->_place.layer >= _inArray || isIdle(*page, 1)) continue;
        shown.push_back(page);
        toggleCells(taken, *page, page->_place);
    }
    std::ranges::sort(shown, std::greater(),
                      [](const TexturePage* page) { return page->_width * page->_height; });

    for (const int layer : emptiestFirst(taken)) {
        std::vector<TexturePage*> leaving = shown;
        std::erase_if(leaving, [&](const TexturePage* page) { return page->_place.layer != layer; });
        const auto gaps = findGaps(taken, layer, leaving);
        if (!gaps || std::ranges::any_of(leaving, &TexturePage::isAwaited)) continue;
        for (std::size_t i = 0; i < leaving.size(); ++i) {
            clear((*gaps)[i], *leaving[i], 1);
            move(*leaving[i], (*gaps)[i]);
        }
        return true;
    }
    return false;
}

void PageStore::move(TexturePage& page, PagePlace to) {
    const int left = page.gutterX(), top = page.gutterY();
    const auto corner = [&](const PagePlace& place) {
        return PagePlace{place.layer, place.x - left, place.y - top};
    };
    if (!page._work.fill)
        _moves.push_back({corner(page._place), corner(to), page._width + 2 * left, page._height + 2 * top});
    toggleCells(_layers, page, page._place);
    toggleCells(_layers, page, to);
    page._place = to;
    _haveMoved = true;
}

// ---- preloads ----

void PageStore::preload(TexturePage& page) {
    std::erase_if(_preloads, [&](const Weak<TexturePage>& other) { return !other || other.get() == &page; });
    if (page.needsWork()) _preloads.emplace_back(page);
}

Ref<TexturePage> PageStore::nextPreload() {
    int pixelsAhead = 0;
    for (auto preload = _preloads.begin(); preload != _preloads.end();) {
        TexturePage* page = preload->get();
        const int pixels = page ? page->width() * page->height() : 0;
        const bool isFirst = pixelsAhead == 0;  // the first is decoded however large it is
        if (!isFirst && pixelsAhead + pixels > PIXELS_DECODED_AHEAD) break;
        if (page && page->needsWork() && placeWithin(_inArray, *page, LATELY_FRAMES)) {
            page->loadAhead();
            pixelsAhead += pixels;
            ++preload;
        } else {
            if (page) page->_ahead = {};  // frees a decoded picture for which there is no longer room
            preload = _preloads.erase(preload);
        }
    }
    if (_preloads.empty() || _preloads.front().get()->isLoadingAhead()) return nullptr;
    const Ref<TexturePage> next = _preloads.front().lock();
    _preloads.pop_front();
    return next;
}

}  // namespace rt
