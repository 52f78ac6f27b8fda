#include "support/Ground.h"

#include "runtime/clock/FrameClock.h"
#include "runtime/display/Image.h"
#include "runtime/files/Folder.h"
#include "runtime/text/TextField.h"
#include "runtime/touch/Input.h"
#include "services/Singleton.h"
#include "services/device/phone/Phone.h"
#include "support/FrameTimes.h"
#include "support/TestServer.h"
#include "ui/ContainerButton.h"

#include <cxxabi.h>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

namespace test {
namespace {

using namespace rt;

DisplayObject* findBelow(DisplayObject& root, std::string_view path) {
    const std::string_view name = path.substr(0, path.find('/'));
    DisplayObject* topmost = nullptr;
    walk(root, [&](DisplayObject& object, int) {
        if (object.name() != name && object.name() != "_" + std::string(name)) return;
        if (auto* found = name == path ? &object : findBelow(object, path.substr(name.size() + 1)))
            topmost = found;
    });
    return topmost;
}

std::vector<std::string> textsBelow(DisplayObject& root) {
    std::vector<std::string> texts;
    walk(root, [&](DisplayObject& object, int) {
        if (const auto* field = dynamic_cast<TextField*>(&object)) texts.push_back(field->text());
    });
    return texts;
}

bool anyContains(const std::vector<std::string>& texts, std::string_view part) {
    return std::ranges::any_of(texts, [&](const std::string& text) { return text.find(part) != text.npos; });
}

std::string whyUntouched(std::string_view name, bool shows) {
    return std::string(name) + (shows ? " shows, but a finger cannot reach it" : " does not show");
}

}  // namespace

void walk(DisplayObject& object, const std::function<void(DisplayObject&, int depth)>& visit, int depth) {
    if (!object.visible() || object.alpha() == 0) return;
    visit(object, depth);
    if (auto* container = dynamic_cast<Container*>(&object))
        for (const auto& child : container->children()) walk(*child, visit, depth + 1);
}

std::string describe(DisplayObject& object) {
    const std::unique_ptr<char, void (*)(void*)> type(
        abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, nullptr), std::free);
    const Rect box = object.globalBounds();
    char place[96];
    std::snprintf(place, sizeof place, " at %.0f,%.0f %.0fx%.0f", box.x, box.y, box.width, box.height);

    std::string line = type.get();
    if (!object.name().empty()) line += " " + object.name();
    if (const auto* field = dynamic_cast<TextField*>(&object)) line += " \"" + field->text() + "\"";
    if (const auto* image = dynamic_cast<Image*>(&object))
        line += std::string(" <") + image->texture().name().text() + ">";
    return line + place;
}

void Recorder::listenFor(Name name) {
    probe->on(bus(), Message<>{name}, [this, name] { heard.push_back(name.text()); });
}

int Recorder::count(Name name) const {
    return int(std::ranges::count(heard, name.text()));
}

Ground::Ground(GroundOptions options)
    : _log([this](LogLevel level, std::string_view, std::string_view message) {
          if (level >= LogLevel::WARN) _complaints.emplace_back(message);
      }),
      _runtime(std::make_unique<Runtime>(RuntimeOptions{
          .windowSize = options.windowSize,
          .offScreen = true,
          .time = TimeSource(options.now, options.utcOffsetMinutes),
          .seed = options.seed,
          .packageFolder =
              options.packageFolder.empty() ? folderNearProgram("package") : options.packageFolder,
          .storageFolder = options.storageFolder.empty() ? _storage.path() : options.storageFolder})),
      _server(std::make_unique<TestServer>(_runtime->options().packageFolder, options.live)) {
    _server->serve(_runtime->get<Http>());
    game::PhoneScript::current() = {.standingAnswers = {{"permission", {"allow"}},
                                                        {"tracking", {"allow"}},
                                                        {"notification", {"dismiss"}}}};
    game::PhoneScript::current().calls.emplace();
    game::PhoneScript::current().device.set("deviceToken", "token");
}

game::Phone& Ground::phone() {
    return game::Phone::instance();
}

void Ground::endRuntime() {
    stage().removeChildren();
    game::Singleton::shutDown();
    _runtime.reset();
}

void Ground::restartRuntime(const std::string& savedFiles) {
    RuntimeOptions options = _runtime->options();
    options.time = TimeSource(_runtime->time().now(), _runtime->time().utcOffsetMinutes());
    endRuntime();
    if (!savedFiles.empty()) {
        std::filesystem::remove_all(options.storageFolder);
        std::filesystem::copy(savedFiles, options.storageFolder, std::filesystem::copy_options::recursive);
    }
    _runtime = std::make_unique<Runtime>(std::move(options));
    _server->serve(_runtime->get<Http>());
}

Ground::~Ground() {
    endRuntime();
    EXPECT_EQ(liveObjects(), _objectsBefore) << "objects outlive the runtime";
    EXPECT_TRUE(_uncaughtErrorsExpected || !complainedOf("Uncaught error")) << "a callback threw";
}

// ---- frames ----

void Ground::timed(const std::function<void()>& work) {
    if (!_frameListener) return work();
    const auto spent = [this] { return cpuMilliseconds() - _server->cpuMilliseconds(); };
    const double start = spent();
    work();
    _workMilliseconds += spent() - start;
}

void Ground::step() {
    timed([this] { _runtime->step(); });
    if (!_frameListener) return;
    timed([this] { _runtime->paint(); });
    _frameListener(std::exchange(_workMilliseconds, 0));
}

void Ground::wait(double seconds) {
    for (double left = seconds; left > TIME_TOLERANCE && !_runtime->quitting();
         left -= Runtime::FRAME_SECONDS)
        step();
}

bool Ground::waitUntil(const std::function<bool()>& condition, double atMostSeconds) {
    for (double waited = 0; !condition(); waited += Runtime::FRAME_SECONDS) {
        if (waited >= atMostSeconds) return false;
        step();
    }
    return true;
}

bool Ground::waitFor(std::string_view name, double atMostSeconds) {
    return waitUntil([&] { return reachablePointOf(name).has_value(); }, atMostSeconds);
}

DisplayObject* Ground::find(std::string_view name) {
    return findBelow(stage(), name);
}

DisplayObject& Ground::mustFind(std::string_view name) {
    if (DisplayObject* found = find(name)) return *found;
    throw std::runtime_error(std::string(name) + " does not show");
}

bool Ground::waitToSee(std::string_view name, double atMostSeconds) {
    return waitUntil([&] { return shows(name); }, atMostSeconds);
}

std::string Ground::textOf(std::string_view name) {
    DisplayObject* object = find(name);
    const auto found = object ? textsBelow(*object) : std::vector<std::string>();
    return found.empty() ? "(no text shows in " + std::string(name) + ")" : found.front();
}

std::vector<std::string> Ground::texts() {
    return textsBelow(stage());
}

bool Ground::showsText(std::string_view part) {
    return anyContains(texts(), part);
}

std::string Ground::tree() {
    std::string lines;
    walk(stage(), [&](DisplayObject& object, int depth) {
        lines += std::string(std::size_t(depth) * 2, ' ') + describe(object) + "\n";
    });
    return lines;
}

std::optional<Point> Ground::reachablePointOf(std::string_view name) {
    DisplayObject* object = find(name);
    return object ? reachablePointOf(*object) : std::nullopt;
}

std::optional<Point> Ground::reachablePointOf(DisplayObject& object) {
    if (_runtime->input().locked()) return std::nullopt;
    const Rect box = object.globalBounds();
    for (const float down : {0.5f, 0.25f, 0.75f}) {
        for (const float across : {0.5f, 0.25f, 0.75f}) {
            const Point point{box.x + box.width * across, box.y + box.height * down};
            const DisplayObject* hit = stage().hitTest(point);
            if (hit && hit->isWithin(object) && Rect::of(stage().size()).contains(point)) return point;
        }
    }
    return std::nullopt;
}

void Ground::tap(std::string_view name) {
    if (const auto point = reachablePointOf(name)) return tap(*point);
    ADD_FAILURE() << whyUntouched(name, find(name));
}

void Ground::tap(Point point) {
    timed([&] { _runtime->input().press(point); });
    step();
    timed([&] { _runtime->input().release(point); });
    step();
}

void Ground::swipe(Point from, Point to, double seconds) {
    const int frames = std::max(1, int(std::lround(seconds / Runtime::FRAME_SECONDS)));
    _runtime->input().press(from);
    for (int frame = 1; frame <= frames; ++frame) {
        step();
        _runtime->input().move(lerp(from, to, float(frame) / float(frames)));
    }
    _runtime->input().release(to);
    step();
}

void Ground::press(Key key) {
    timed([&] {
        _runtime->input().keyDown({key});
        _runtime->input().keyUp({key});
    });
    step();
}

void Ground::press(std::string_view button) {
    ASSERT_TRUE(waitFor(button)) << whyUntouched(button, find(button)) << ":\n" << tree();
    wait(0.5);
    // Shortly after the player has come home, the buttons there are blocked while popups open.
    if (!waitFor(button, 0) && waitFor(button)) wait(0.5);
    waitUntil([&] {  // a button that spends something ignores touches just after it has appeared
        const auto* found = dynamic_cast<game::ContainerButton*>(find(button));
        return !found || found->isReady();
    });
    tap(button);
}

void Ground::savePicture(const std::string& pngFile) {
    std::filesystem::create_directories(std::filesystem::absolute(pngFile).parent_path());
    EXPECT_TRUE(std::ofstream(pngFile, std::ios::binary) << picture().toPng()) << "cannot write " << pngFile;
}

bool Ground::complainedOf(std::string_view part) const {
    return anyContains(_complaints, part);
}

}  // namespace test
