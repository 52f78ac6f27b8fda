#pragma once
#include "data/Log.h"
#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/touch/Keyboard.h"
#include "services/Singleton.h"
#include "support/TempFolder.h"

#include <functional>

namespace game {
class Phone;
}

namespace test {

class TestServer;

// An object whose protected functions are public, so that a test can listen and tween:
// `auto probe = rt::make<Probe>(); probe->on(bus, WON, [&] { ++wins; });`
struct Probe : rt::Object {
    using Object::after, Object::afterMs, Object::every, Object::everyFrame, Object::everyMs, Object::guarded,
        Object::lockInput, Object::on, Object::once, Object::request, Object::scope, Object::tap,
        Object::timeline, Object::tween;
};

using game::bus;

// Writes down which notifications are sent, in their order: `test::Recorder ear(START_GAME, FAIL_GAME);`
class Recorder {
public:
    template <class... T> explicit Recorder(const rt::Message<T>&... messages) { record(messages...); }
    Recorder(const Recorder&) = delete;

    template <class... T> void record(const rt::Message<T>&... messages) { (listenFor(messages.name), ...); }
    void listenFor(rt::Name);
    int count(rt::Name) const;

    std::vector<std::string> heard;
    rt::Ref<Probe> probe = rt::make<Probe>();
};

// Visits all visible objects, in the order of drawing.
void walk(rt::DisplayObject&, const std::function<void(rt::DisplayObject&, int depth)>& visit, int depth = 0);
std::string describe(rt::DisplayObject&);  // its class, name, text, texture and bounds

struct GroundOptions {
    rt::Size windowSize{640, 1136};
    std::string storageFolder;  // if empty, a new folder
    std::string packageFolder;  // if empty, the packed content
    rt::Milliseconds now = 1'800'000'000'000;
    int utcOffsetMinutes = 0;  // of the device's time zone
    std::uint64_t seed = 1;
    bool live = false;  // whether the server sends its configuration and events
};

// The runtime, off screen and on a virtual clock, with functions that touch and read the screen. Declare it
// before all that uses it: its destructor fails the test if an object is still alive or a callback threw.
class Ground {
public:
    explicit Ground(GroundOptions = {});
    Ground(const Ground&) = delete;
    ~Ground();

    rt::Runtime& runtime() { return *_runtime; }
    rt::Stage& stage() { return _runtime->stage(); }

    TestServer& server() { return *_server; }  // see support/TestServer.h; it outlives a restart
    // The pretended phone: see services/device/phone/Phone.h. At first, it grants every permission.
    static game::Phone& phone();

    void wait(double seconds);
    bool waitUntil(const std::function<bool()>& condition, double atMostSeconds = 30);
    bool waitFor(std::string_view name, double atMostSeconds = 30);  // until a finger can reach it

    // The topmost visible object of that name. "_okButton" is also found as "okButton", and
    // "RetryPopup/okButton" is the "okButton" within "RetryPopup".
    rt::DisplayObject* find(std::string_view name);
    bool shows(std::string_view name) { return find(name); }
    std::string textOf(std::string_view name);  // the text of that field, or of the first field inside it
    std::vector<std::string> texts();           // all visible texts
    bool showsText(std::string_view part);
    std::string tree();  // a line for each visible object
    bool waitToSee(std::string_view name, double atMostSeconds = 300);

    std::optional<rt::Point> reachablePointOf(rt::DisplayObject&);

    // Touches go through the same hit test as a player's finger. If a finger cannot reach the named object,
    // the test fails.
    void tap(std::string_view name);
    void tap(rt::Point);
    void swipe(rt::Point from, rt::Point to, double seconds = 0.1);
    void press(rt::Key);
    void press(std::string_view button);  // waits until the button has come and stands still, then taps it

    // Queues a popup, and lets it arrive.
    template <class Popup, class... Args> rt::Ref<Popup> open(Args&&... args) {
        const auto popup = rt::make<Popup>(std::forward<Args>(args)...);
        timed([&popup] { popup->pushToQueue(); });
        wait(0.5);
        return popup;
    }
    template <class T> T& the(std::string_view name) { return dynamic_cast<T&>(mustFind(name)); }

    rt::Bitmap picture() { return _runtime->picture(); }
    void savePicture(const std::string& pngFile);

    // From now on each frame is painted too, and the listener gets its cost: see support/FrameTimes.h.
    using FrameListener = std::function<void(double cpuMilliseconds)>;
    void timeFrames(FrameListener listener) { _frameListener = std::move(listener); }

    const std::vector<std::string>& complaints() const { return _complaints; }  // warnings and errors logged
    bool complainedOf(std::string_view part) const;
    void expectUncaughtErrors() { _uncaughtErrorsExpected = true; }

protected:
    // Replaces the runtime, as a new start of the program would. The clock keeps its time. The saved files
    // stay the same, or are replaced by those in the given folder.
    void restartRuntime(const std::string& savedFiles = {});

private:
    void step();
    void timed(const std::function<void()>& work);  // the time that `work` takes counts for the next frame
    void endRuntime();
    rt::DisplayObject& mustFind(std::string_view name);
    std::optional<rt::Point> reachablePointOf(std::string_view name);

    long _objectsBefore = rt::liveObjects();
    TempFolder _storage;
    std::vector<std::string> _complaints;
    rt::LogListener _log;
    bool _uncaughtErrorsExpected = false;
    FrameListener _frameListener;
    double _workMilliseconds = 0;  // for the frame under way
    std::unique_ptr<rt::Runtime> _runtime;
    std::unique_ptr<TestServer> _server;
};

}  // namespace test
