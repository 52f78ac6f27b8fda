#include "runtime/Runtime.h"

#include "data/Log.h"
#include "runtime/clock/FrameClock.h"
#include "runtime/clock/Timers.h"
#include "runtime/display/Stage.h"
#include "runtime/files/Folder.h"
#include "runtime/gl/Renderer.h"
#include "runtime/gl/Window.h"
#include "runtime/net/Http.h"
#include "runtime/paint/Painter.h"
#include "runtime/text/Fonts.h"
#include "runtime/text/GlyphPages.h"
#include "runtime/touch/Input.h"

#include <SDL.h>
#include <chrono>
#include <malloc.h>
#include <random>
#include <thread>

namespace rt {

static constexpr Logger LOG = getLogger("Runtime");
static Runtime* current = nullptr;

Runtime& runtime() {
    require(current, "there is no runtime");
    return *current;
}

Milliseconds now() {
    return runtime().time().now();
}

Milliseconds sinceStart() {
    return runtime().time().sinceStart();
}

// Makes malloc return the memory of a decoded picture to the system when the picture is freed. By default, it
// would keep much of that memory for itself.
static void giveLargeBlocksBack() {
    constexpr int LARGE = 1 << 20, HEAPS = 2;
    mallopt(M_MMAP_THRESHOLD, LARGE);
    mallopt(M_TRIM_THRESHOLD, LARGE);
    mallopt(M_ARENA_MAX, HEAPS);  // else each decoding thread keeps a heap of its own
}

struct Runtime::Parts {
    explicit Parts(RuntimeOptions given) : options(std::move(given)) {}

    Renderer& startedRenderer() {
        if (!window) window.emplace(Window::Kind::OffScreen, options.title, options.windowSize);
        if (!renderer) renderer.emplace(pages);
        return *renderer;
    }

    // Carries out what RenderTexture::draw has requested since the last frame. Call this before painting: the
    // textures that a waiting request uses cannot be freed, and the new frame may need their room.
    bool drawIntoTextures() {
        const std::vector<Weak<TexturePage>> hurried = pages.takeHurried();
        for (const Weak<TexturePage>& page : hurried)
            if (page) startedRenderer().upload(*page.get());
        return !hurried.empty();
    }

    // Stops after a number of pixels, so that no frame takes noticeably longer.
    void uploadPreloads() {
        constexpr int PIXELS_A_FRAME = 1 << 20;
        for (int pixels = 0; pixels < PIXELS_A_FRAME;) {
            const Ref<TexturePage> page = pages.nextPreload();
            if (!page) return;
            renderer->upload(*page);
            pixels += page->width() * page->height();
        }
    }

    RuntimeOptions options;
    TimeSource time = options.time.value_or(TimeSource());
    Random random{options.seed ? *options.seed : std::random_device()()};
    Folder package{options.packageFolder, Folder::Access::ReadOnly};
    Folder storage{options.storageFolder, Folder::Access::OwnersAlone};
    FrameClock clock;
    Timers timers{time};
    PageStore pages;
    Fonts fonts;
    std::optional<Window> window;
    std::optional<Renderer> renderer;
    Ref<Stage> stage = make<Stage>(options.windowSize);
    Input input{*stage};
    std::vector<std::pair<const void*, Ref<Object>>> further;

    Drawing painted, shown;
    Color shownColor = 0;
    FrameStats stats;
    std::string offScreenClipboard, lastDrawingError;
    bool inBackground = false, quitting = false;
};

Runtime::Runtime(RuntimeOptions options) {
    require(!current, "there is a runtime already");
    giveLargeBlocksBack();
    _parts = std::make_unique<Parts>(std::move(options));
    if (!_parts->options.offScreen) {
        _parts->window.emplace(Window::Kind::OnScreen, _parts->options.title, _parts->options.windowSize);
        _parts->startedRenderer();
        stage().setWindowSize(_parts->window->pixelSize());
    }
    current = this;
    onUncaughtError([this](const char* message) { stage().send(UNCAUGHT_ERROR, message); });
}

Runtime::~Runtime() {
    stage().removeChildren();
    while (!_parts->further.empty()) {
        const Ref<Object> last = std::move(_parts->further.back().second);
        _parts->further.pop_back();
    }
    onUncaughtError(nullptr);
    stage().dispose();
    _parts.reset();
    current = nullptr;
}

bool Runtime::hasDisplay() {
    return Window::hasDisplay();
}

// clang-format off
const RuntimeOptions& Runtime::options() const { return _parts->options; }
Stage& Runtime::stage() { return *_parts->stage; }
Input& Runtime::input() { return _parts->input; }
FrameClock& Runtime::clock() { return _parts->clock; }
Timers& Runtime::timers() { return _parts->timers; }
TimeSource& Runtime::time() { return _parts->time; }
Random& Runtime::random() { return _parts->random; }
Fonts& Runtime::fonts() { return _parts->fonts; }
PageStore& Runtime::pages() { return _parts->pages; }
const Folder& Runtime::package() const { return _parts->package; }
const Folder& Runtime::storage() const { return _parts->storage; }
const FrameStats& Runtime::stats() const { return _parts->stats; }
bool Runtime::quitting() const { return _parts->quitting; }
bool Runtime::inBackground() const { return _parts->inBackground; }
// clang-format on

Object* Runtime::findPart(const void* type) const {
    for (const auto& [itsType, part] : _parts->further)
        if (itsType == type) return part.get();
    return nullptr;
}

Object& Runtime::addPart(const void* type, Ref<Object> part) {
    return *_parts->further.emplace_back(type, std::move(part)).second;
}

// ---- frames ----

void Runtime::loop() {
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;
    constexpr double LONGEST_STEP = 0.1;  // after a stall the game goes on where it was; it does not jump
    constexpr double BACKGROUND_STEP = 0.05;
    // With vsync, showing a frame waits for the screen's next refresh. Without it, the loop sleeps, so that a
    // frame takes one refresh period, less this margin.
    constexpr double SWAP_MARGIN = 0.002;

    for (auto last = Clock::now(); !quitting();) {
        const auto start = Clock::now();
        if (!options().offScreen) _parts->window->deliverEvents(*this);
        if (quitting()) break;
        step(std::min(Seconds(start - std::exchange(last, start)).count(), LONGEST_STEP));

        const long drawnBefore = stats().framesDrawn;
        if (!inBackground() && !quitting()) showFrame();
        double period = inBackground() ? BACKGROUND_STEP : FRAME_SECONDS;
        if (stats().framesDrawn > drawnBefore && !options().offScreen)
            period = _parts->window->refreshSeconds() - SWAP_MARGIN;
        std::this_thread::sleep_until(start + Seconds(period));
    }
}

void Runtime::run(double seconds) {
    for (double left = seconds; left > TIME_TOLERANCE && !quitting(); left -= FRAME_SECONDS) step();
}

void Runtime::step(double seconds) {
    if (time().isVirtual()) time().advance(seconds);
    input().update();
    stage().send(FRAME_START);
    timers().runDue();
    if (inBackground()) return;
    clock().advance(seconds);
    stage().send(ENTER_FRAME, seconds);
    validate();
}

void Runtime::validate() {
    constexpr int MOST_ROUNDS = 8;  // controls that keep resizing each other go on in the next frame
    for (int round = 0; round < MOST_ROUNDS && stage().hasListener(ARRANGE_CONTROLS.name); ++round)
        stage().send(ARRANGE_CONTROLS);
    stage().send(VALIDATE);
}

// If an object cannot be drawn, the frame is not shown, but the game goes on. The error may return in each
// frame, and is logged once.
void Runtime::showFrame() {
    const bool isLost = _parts->window && _parts->window->contextLost();
    if (!isLost) _parts->startedRenderer();  // throws if GL cannot start: without it there is no game
    try {
        if (isLost) restoreGraphics();  // retried in the next frame if the driver is still busy
        draw();
        _parts->window->showHandCursor(input().pointsAtButton());
    } catch (const std::exception& error) {
        if (std::exchange(_parts->lastDrawingError, error.what()) != error.what()) reportUncaught(error);
    }
}

void Runtime::quit() {
    if (quitting()) return;
    enterBackground();
    _parts->quitting = true;
    stage().send(EXITING);
}

void Runtime::resizeWindow(Size pixels) {
    stage().setWindowSize(pixels);
}

void Runtime::enterBackground() {
    if (std::exchange(_parts->inBackground, true)) return;
    input().cancelTouches();
    stage().send(DEACTIVATE);
}

void Runtime::enterForeground() {
    if (std::exchange(_parts->inBackground, false)) stage().send(ACTIVATE);
}

void Runtime::restoreGraphics() {
    if (!_parts->window) return;
    LOG.info("The graphics context is made anew");
    _parts->renderer.reset();
    _parts->window->renewContext();
    pages().forgetPixels();
    fonts().glyphPages().clear();
    stage().send(TEXTURES_RESTORED);
}

// ---- pictures ----

void Runtime::paint() {
    const Matrix toWindow = stage().toWindow();
    Drawing& drawing = _parts->painted;
    const auto paintStage = [&] {
        // The stage's size is in whole units, so it may end a pixel before the window's edge. Painting a
        // little more prevents a border there.
        Painter painter(drawing, toWindow.apply(Rect::of(stage().size())).inflated(1.5f));
        stage().paint(painter, toWindow, {});
    };
    pages().beginFrame();
    paintStage();
    if (pages().tidy()) paintStage();
    _parts->stats.quads = int(drawing.vertices.size() / 4);
    _parts->stats.drawCalls = int(drawing.batches.size());
    _parts->stats.textureLayers = pages().layers();
}

void Runtime::draw() {
    const bool texturesChanged = _parts->drawIntoTextures();
    paint();
    Renderer& renderer = _parts->startedRenderer();
    const Color color = stage().color();
    const bool exposed = _parts->window->takeExposed();
    const bool isStill = !exposed && !texturesChanged && color == _parts->shownColor &&
                         _parts->painted.looksLike(_parts->shown);

    _parts->uploadPreloads();
    if (isStill) return;

    const Size size = stage().windowSize();
    if (options().offScreen) {
        renderer.drawToBitmap(_parts->painted, int(size.width), int(size.height), color);
    } else {
        renderer.drawToWindow(_parts->painted, int(size.width), int(size.height), color);
        _parts->window->present();
    }
    _parts->shown = _parts->painted;
    _parts->shown.pages.clear();  // else they would keep the last screen's textures in memory
    _parts->shownColor = color;
    ++_parts->stats.framesDrawn;
}

Bitmap Runtime::picture() {
    validate();
    _parts->drawIntoTextures();
    paint();
    const Size size = stage().windowSize();
    return _parts->startedRenderer().drawToBitmap(_parts->painted, int(size.width), int(size.height),
                                                  stage().color());
}

// ---- the desktop ----

std::string Runtime::clipboard() {
    if (options().offScreen) return _parts->offScreenClipboard;
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void Runtime::setClipboard(const std::string& text) {
    if (options().offScreen)
        _parts->offScreenClipboard = text;
    else
        SDL_SetClipboardText(text.c_str());
}

bool Runtime::openWebAddress(const std::string& url) {
    if (!url.starts_with("http://") && !url.starts_with("https://")) {
        LOG.warn("Not a web address, so not opened: %s", url.c_str());
        return false;
    }
    LOG.info("Opening %s", url.c_str());
    if (options().offScreen || SDL_OpenURL(get<Http>().routed(url).c_str()) == 0) return true;
    LOG.warn("No browser opened it: %s", SDL_GetError());
    return false;
}

void Runtime::keepAwake(bool awake) {
    if (options().offScreen) return;
    if (awake)
        SDL_DisableScreenSaver();
    else
        SDL_EnableScreenSaver();
}

void Runtime::setIcon(const Texture& icon) {
    constexpr int PIXELS = 128;
    if (options().offScreen) return;
    const Rect square{0, 0, PIXELS, PIXELS};
    const float scale = PIXELS / std::max({icon.width(), icon.height(), 1.f});
    Drawing drawing;
    Painter(drawing, square)
        .image(icon, Matrix::placing(square.center(), Rect::of(icon.size()).center(), scale, scale, 0), {});
    _parts->window->setIcon(_parts->startedRenderer().drawToBitmap(drawing, PIXELS, PIXELS, std::nullopt));
}

}  // namespace rt
