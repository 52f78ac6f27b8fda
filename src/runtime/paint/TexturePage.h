#pragma once
#include "runtime/paint/Drawing.h"

#include <deque>
#include <future>

namespace rt {

class PageStore;

struct PagePlace {
    int layer = -1, x = 0, y = 0;  // of the page's first pixel
};

using LayerCells = std::array<std::uint64_t, 64>;  // a bit for each square of a layer that is taken

// The pixels behind textures. Until it is drawn a page is only a promise of pixels, and costs no memory.
class TexturePage : public Object {
public:
    struct Patch {
        int x, y;
        Bitmap pixels;
    };
    // What the renderer has to do, in this order, before the page is next used.
    struct Work {
        bool fill = true;  // with what `load` gives
        std::vector<Patch> patches;
        std::vector<Drawing> drawings;
    };

    TexturePage(int width, int height, Function<Bitmap()> load = {});

    int width() const { return _width; }
    int height() const { return _height; }
    const PagePlace& place() const { return _place; }

    // Each page repeats its outermost pixels once, so that smoothing never reaches a neighbour's.
    int gutterX() const { return _width + 2 <= MAX_TEXTURE_SIZE; }
    int gutterY() const { return _height + 2 <= MAX_TEXTURE_SIZE; }

    void patch(Patch);
    void draw(Drawing);
    void clear() { _work = {}; }  // back to what it loads
    Bitmap load();                // clear if it has no source, or if that fails

    void allowLoadingAhead() { _mayLoadAhead = true; }  // its source may be called on any thread
    void loadAhead();                                   // beside the game, if it is allowed
    bool isLoadingAhead() const;

    bool needsWork() const { return _work.fill || !_work.patches.empty() || !_work.drawings.empty(); }
    Work takeWork() { return std::exchange(_work, {.fill = false}); }

private:
    friend class PageStore;
    friend class Painter;
    void ending() override;
    bool mayGiveWay() const;

    int _width, _height;
    Function<Bitmap()> _source;
    std::future<Bitmap> _ahead;  // it uses the source, so it ends first
    bool _mayLoadAhead = false;
    Work _work;
    PageStore* _store = nullptr;
    PagePlace _place;
    std::uint64_t _lastPainter = 0;
    long _lastFrame = 0;
    bool _staysPut = false;  // loading it anew, or elsewhere, would spoil something
    std::vector<Weak<TexturePage>> _drawnInto;
};

// Where pages live
//
// Each page that is drawn gets a place in the layers of one texture array. Layers are what the game's memory
// mostly goes on, 16 MB each, and adding one means loading every page anew. So the store keeps to a
// budget: when that is full, the pages that were drawn longest ago give way, and are loaded again should they
// be wanted. Only a single frame that needs more makes it go beyond.
class PageStore {
public:
    static constexpr int USUAL_LAYERS = 7, FEW_LAYERS = 5;

    PageStore();
    PageStore(const PageStore&) = delete;
    ~PageStore();

    void setArtScale(float pixelsPerUnit);                         // sharper art gets a larger budget
    void economise() { _budget = std::min(_budget, FEW_LAYERS); }  // for a device that is short of memory
    void beginFrame() { ++_frame; }
    const PagePlace& place(TexturePage&);
    void release(TexturePage&);
    void forgetPixels();  // they went with the GL context: every page is loaded anew
    // Likewise, but what was drawn or patched into a page is first saved through `read`.
    void evacuate(const Function<Bitmap(const TexturePage&)>& read);
    int layers() const { return int(_layers.size()); }

    TexturePage& white() const { return *_white; }  // for plain colours
    std::uint64_t nextSerial() { return ++_serial; }

    // Preloads are decoded a few at a time, and only while there is room beside what was lately shown or
    // preloaded: what comes first stays.
    void preload(TexturePage&);
    Ref<TexturePage> nextPreload();  // placed; null until it is decoded, or if there is none

private:
    bool placeWithinBudget(TexturePage&, long idleFrames = 1);
    std::optional<PagePlace> makeRoom(const TexturePage&, long idleFrames);
    void settle(TexturePage&, PagePlace);

    std::vector<LayerCells> _layers;
    std::vector<TexturePage*> _placed;
    std::deque<Weak<TexturePage>> _preloads;
    Ref<TexturePage> _white;
    std::uint64_t _serial = 0;
    long _frame = 0;
    int _budget = USUAL_LAYERS;
};

}  // namespace rt
