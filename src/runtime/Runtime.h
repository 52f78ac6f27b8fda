// A display-list engine for one thread and one window. It knows nothing of the game.
//
// A frame runs in this order: input, FRAME_START, timers, the frame clock (tweens, delayed calls, clips,
// armatures), ENTER_FRAME, VALIDATE, drawing. A callback that throws is logged and reported, and the frame
// goes on. In the background only the first three run. A picture that equals the last one is not drawn again.
//
// Off screen on a virtual clock nothing is drawn, and GL is not even started, until a picture is requested.
// So `run` plays an hour in seconds, and the same seed and start time give the same game.
#pragma once
#include "data/Random.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/core/Object.h"
#include "runtime/display/Geometry.h"
#include "runtime/paint/Bitmap.h"

#include <memory>

namespace rt {

class Folder;
class Fonts;
class FrameClock;
class Input;
class PageStore;
class Stage;
class Texture;
class Timers;

struct RuntimeOptions {
    std::string title;
    Size windowSize{640, 1136};  // a real window is scaled to suit the screen
    bool offScreen = false;
    std::optional<TimeSource> time;     // if set, a virtual clock replaces the machine's
    std::optional<std::uint64_t> seed;  // if empty, each run gets a random one
    std::string packageFolder, storageFolder;
};

struct FrameStats {
    int quads = 0, drawCalls = 0;
    long framesDrawn = 0;
    int textureLayers = 0;
};

// There is one at a time; `runtime()` finds it. Everything that uses it must be destroyed before it.
class Runtime {
public:
    explicit Runtime(RuntimeOptions);  // throws a LoadError if no window can be opened
    Runtime(const Runtime&) = delete;
    ~Runtime();

    static bool hasDisplay();
    const RuntimeOptions& options() const;

    Stage& stage();
    Input& input();
    FrameClock& clock();
    Timers& timers();
    TimeSource& time();
    Random& random();
    Fonts& fonts();
    PageStore& pages();
    const Folder& package() const;
    const Folder& storage() const;

    // Another part of the engine, such as sound or HTTP: made on first use, destroyed with the runtime.
    template <class T> T& get() {
        if (Object* found = findPart(&Event::TYPE<T>)) return static_cast<T&>(*found);
        return static_cast<T&>(addPart(&Event::TYPE<T>, make<T>()));
    }

    static constexpr double FRAME_SECONDS = 1.0 / 60;
    void loop();                                // in real time, until `quit`
    void run(double seconds);                   // whole frames on the virtual clock, as fast as it can
    void step(double seconds = FRAME_SECONDS);  // one frame, without drawing
    void quit();                                // sends EXITING, once
    bool quitting() const;

    // Called for the window's events; tests call them directly.
    void resizeWindow(Size pixels);
    void enterBackground();
    void enterForeground();
    bool inBackground() const;
    void restoreGraphics();  // after the GL context was lost; sends TEXTURES_RESTORED

    Bitmap picture();  // what the window would show now
    void paint();      // turns the display tree into triangles, without the GPU
    void draw();       // paint, and show it if anything changed
    const FrameStats& stats() const;

    std::string clipboard();
    void setClipboard(const std::string&);
    bool openWebAddress(const std::string& url);  // http and https only; off screen it is only logged
    void keepAwake(bool);
    void setIcon(const Texture&);

private:
    struct Parts;
    void validate();
    void showFrame();
    Object* findPart(const void* type) const;
    Object& addPart(const void* type, Ref<Object>);

    std::unique_ptr<Parts> _parts;
};

Runtime& runtime();

}  // namespace rt
