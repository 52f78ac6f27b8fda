#pragma once
#include "runtime/paint/Drawing.h"

#include <deque>
#include <future>

namespace rt {

class PageStore;

struct PagePlace {
    int layer = -1, x = 0, y = 0;  // the place of the page's first pixel
};

using LayerCells = std::array<std::uint64_t, 64>;  // a bit for each square of a layer: 1 if it is taken

// The pixels behind textures. A page takes no room on the GPU until it is drawn or preloaded.
class TexturePage : public Object {
public:
    struct Patch {
        int x, y;
        Bitmap pixels;
    };
    // What the renderer has to do, in this order, before the page is next used.
    struct Work {
        bool fill = true;  // fill the page with what `load` returns
        std::vector<Patch> patches;
        std::vector<Drawing> drawings;
    };

    TexturePage(int width, int height, Function<Bitmap()> load = {});

    int width() const { return _width; }
    int height() const { return _height; }
    const PagePlace& place() const { return _place; }

    // The border round the page, in pixels. It repeats the page's edge, so that smoothing never mixes in a
    // neighbour. A page that is too large for a border has none.
    int gutterX() const { return _width + 2 <= MAX_TEXTURE_SIZE; }
    int gutterY() const { return _height + 2 <= MAX_TEXTURE_SIZE; }

    void patch(Patch);  // replaces a part of the pixels; used for glyphs
    void draw(Drawing);
    void clear() { _work = {}; }  // removes all patches and drawings
    Bitmap load();                // transparent if the page has no source, or if the source fails

    void allowLoadingAhead() { _mayLoadAhead = true; }  // its source may be called on any thread
    void loadAhead();                                   // on another thread, if that is allowed
    bool isLoadingAhead() const;

    bool holdsLetters() const { return _holdsLetters; }
    bool needsWork() const { return _work.fill || !_work.patches.empty() || !_work.drawings.empty(); }
    Work takeWork() { return std::exchange(_work, {.fill = false}); }

private:
    friend class PageStore;
    friend class Painter;
    void ending() override;
    bool isAwaited() const;

    int _width, _height;
    Function<Bitmap()> _source;
    std::future<Bitmap> _ahead;  // must be destroyed before _source, which its task uses
    bool _mayLoadAhead = false;
    Work _work;
    PageStore* _store = nullptr;
    PagePlace _place;
    std::uint64_t _lastPainter = 0;
    long _lastFrame = 0;
    bool _keepsPixels = false;  // its pixels were drawn or patched, and cannot be loaded again
    bool _holdsLetters = false;
    std::vector<Weak<TexturePage>> _drawnInto;
};

// A rectangle of pixels to copy.
struct PixelMove {
    PagePlace from, to;
    int width, height;
};

// Where pages live
//
// Each page that is drawn gets a place in the layers of one texture array, so that a whole screen is one draw
// call. Layers take most of the game's memory, 16 MB each, and an array cannot grow: a larger one would have
// to exist beside the old one while the pages move. So the array is made only once. When it is full, the
// pages that were drawn longest ago are dropped, and loaded again when they are next drawn.
//
// The pages of one frame nearly always fit into the array, but sometimes no gap is large enough for a page.
// At first, such a page gets a spare layer, which would need a texture of its own. When the frame has been
// painted, the store knows which pages are visible, and `tidy` moves these closer together until the spare
// layer is empty. Then the frame is painted again, and that texture is never made. If the spare layer is
// needed after all, it costs some draw calls, and 16 MB for as long as it is needed.
class PageStore {
public:
    static constexpr int USUAL_LAYERS = 5, FEW_LAYERS = 4;

    PageStore();
    PageStore(const PageStore&) = delete;
    ~PageStore();

    // Call these before anything is drawn. Sharper art gets a larger array, a device with little memory a
    // smaller one.
    void setArtScale(float pixelsPerUnit);
    void economise();

    void beginFrame() { ++_frame; }
    const PagePlace& place(TexturePage&);
    void release(TexturePage&);
    [[nodiscard]] bool tidy();  // call it after painting; true: paint again
    void hurry(TexturePage& page) { _hurried.emplace_back(page); }  // uploads the page before the next frame
    std::vector<Weak<TexturePage>> takeHurried() { return std::exchange(_hurried, {}); }
    void forgetPixels();  // after the GL context was lost: has every page loaded again

    int layers() const { return _inArray + _spares; }
    int layersInArray() const { return _inArray; }
    bool isSpare(int layer) const { return layer >= _inArray; }
    // The renderer makes these moves before all other work.
    std::vector<PixelMove> takeMoves() { return std::exchange(_moves, {}); }

    TexturePage& white() const { return *_white; }  // for plain colours
    std::uint64_t nextSerial() { return ++_serial; }

    // Preloads are decoded a few at a time, and only while there is room beside the pages that were lately
    // shown or preloaded.
    void preload(TexturePage&);
    Ref<TexturePage> nextPreload();  // the next page to upload; null if none is ready

private:
    bool placeWithin(int layers, TexturePage&, long idleFrames);
    bool isIdle(const TexturePage&, long frames) const;
    std::optional<PagePlace> makeRoom(const TexturePage&, int layers, long idleFrames);
    void clear(PagePlace room, const TexturePage& forPage, long idleFrames);
    bool emptyLastSpare();
    bool moveIntoArray(TexturePage&);
    bool clearALayer();
    void move(TexturePage&, PagePlace to);

    std::vector<LayerCells> _layers;
    std::vector<TexturePage*> _placed;
    std::vector<PixelMove> _moves;
    std::vector<Weak<TexturePage>> _hurried;
    std::deque<Weak<TexturePage>> _preloads;
    Ref<TexturePage> _white;
    std::uint64_t _serial = 0;
    long _frame = 0;
    int _inArray = USUAL_LAYERS, _spares = 0;
    bool _isCrowded = false, _haveMoved = false;
};

}  // namespace rt
