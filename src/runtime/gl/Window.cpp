#include "runtime/gl/Window.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "runtime/gl/CloseRequest.h"
#include "runtime/touch/Input.h"

#include <SDL.h>

namespace rt {
namespace {

[[noreturn]] void fail(const char* what) {
    throw LoadError(std::string(what) + ": " + SDL_GetError());
}

// SDL's video system runs until the program ends, because some graphics drivers fail when they are loaded
// twice.
bool startVideo(Window::Kind kind) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) return true;
    if (kind == Window::Kind::OffScreen)
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, kind == Window::Kind::OffScreen ? "1" : "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

Size fittedToScreen(Size wanted) {
    constexpr float SHARE_OF_SCREEN = 0.92f;  // leaves room for the title bar
    SDL_Rect screen;
    if (SDL_GetDisplayUsableBounds(0, &screen) != 0) return wanted;
    const float room =
        SHARE_OF_SCREEN * std::min(float(screen.w) / wanted.width, float(screen.h) / wanted.height);
    // On a very large screen, the game is larger, too.
    const float scale = room < 1.4f ? std::min(room, 1.f) : room * 0.9f;
    return {wanted.width * scale, wanted.height * scale};
}

KeyPress keyPressOf(const SDL_KeyboardEvent& event) {
    constexpr std::pair<SDL_Keycode, Key> NAMED[] = {
        {SDLK_LEFT, Key::Left},     {SDLK_RIGHT, Key::Right},       {SDLK_UP, Key::Up},
        {SDLK_DOWN, Key::Down},     {SDLK_HOME, Key::Home},         {SDLK_END, Key::End},
        {SDLK_PAGEUP, Key::PageUp}, {SDLK_PAGEDOWN, Key::PageDown}, {SDLK_KP_ENTER, Key::Enter},
        {SDLK_AC_BACK, Key::Back},
    };
    const SDL_Keycode code = event.keysym.sym;
    Key key = code >= SDLK_F1 && code <= SDLK_F12 ? Key(int(Key::F1) + code - SDLK_F1) : Key(code);
    for (const auto& [theirs, ours] : NAMED)
        if (code == theirs) key = ours;
    const auto held = [&](int modifier) { return (event.keysym.mod & modifier) != 0; };
    return {key, held(KMOD_SHIFT), held(KMOD_CTRL), held(KMOD_ALT), event.repeat != 0};
}

}  // namespace

Window::Window(Kind kind, const std::string& title, Size wanted)
    : _window(nullptr, SDL_DestroyWindow), _hand(nullptr, SDL_FreeCursor) {
    if (!startVideo(kind)) fail("No display can be opened");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
        SDL_GL_SetAttribute(channel, 8);
    if (SDL_GL_LoadLibrary(nullptr) != 0) fail("OpenGL ES cannot be loaded");

    const bool shown = kind == Kind::OnScreen;
    const Size size = shown ? fittedToScreen(wanted) : Size{16, 16};
    const Uint32 flags = shown ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : SDL_WINDOW_HIDDEN;
    _window.reset(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                   int(size.width), int(size.height), SDL_WINDOW_OPENGL | flags));
    if (!_window) fail("No window can be opened");
    renewContext();
    if (!shown) return;
    SDL_SetWindowMinimumSize(_window.get(), 240, 320);
    _hand.reset(SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND));
}

Window::~Window() {
    SDL_GL_DeleteContext(_context);
}

void Window::renewContext() {
    if (_context) SDL_GL_DeleteContext(std::exchange(_context, nullptr));
    for (const int onReset : {SDL_GL_CONTEXT_RESET_LOSE_CONTEXT, SDL_GL_CONTEXT_RESET_NO_NOTIFICATION}) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_RESET_NOTIFICATION, onReset);
        if (!_context) _context = SDL_GL_CreateContext(_window.get());
    }
    if (!_context) fail("The graphics driver does not offer OpenGL ES 3");
    void* resetStatus = SDL_GL_ExtensionSupported("GL_EXT_robustness")
                            ? SDL_GL_GetProcAddress("glGetGraphicsResetStatusEXT")
                            : nullptr;
    _resetStatus = reinterpret_cast<unsigned (*)()>(resetStatus);
    SDL_GL_SetSwapInterval(1);
    _exposed = true;
}

bool Window::contextLost() const {
    return !_context || (_resetStatus && _resetStatus() != 0);
}

bool Window::hasDisplay() {
    const auto isSet = [](const char* variable) { return std::getenv(variable) && *std::getenv(variable); };
    if (isSet("SDL_VIDEODRIVER")) return startVideo(Kind::OnScreen);  // even "offscreen": the user chose it
    if ((!isSet("DISPLAY") && !isSet("WAYLAND_DISPLAY")) || !startVideo(Kind::OnScreen)) return false;
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver != "offscreen" && driver != "dummy";
}

Size Window::pixelSize() const {
    int width = 1, height = 1;
    SDL_GL_GetDrawableSize(_window.get(), &width, &height);
    return {float(width), float(height)};
}

double Window::refreshSeconds() const {
    SDL_DisplayMode mode{};
    SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(_window.get()), &mode);
    return 1.0 / std::max(mode.refresh_rate, 60);
}

void Window::present() {
    SDL_GL_SwapWindow(_window.get());
}

void Window::showHandCursor(bool hand) {
    if (std::exchange(_handShown, hand) != hand) SDL_SetCursor(hand ? _hand.get() : SDL_GetDefaultCursor());
}

void Window::setIcon(Bitmap icon) {
    icon.unpremultiply();
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.pixels.data(), icon.width, icon.height, 32,
                                                              icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(_window.get(), surface);
    SDL_FreeSurface(surface);
}

// ---- events ----

void Window::deliverEvents(Runtime& runtime) {
    for (SDL_Event event; SDL_PollEvent(&event);) deliver(runtime, event);
}

void Window::deliver(Runtime& runtime, const SDL_Event& event) {
    Input& input = runtime.input();
    switch (event.type) {
    case SDL_QUIT: return requestClose();
    case SDL_APP_LOWMEMORY: return runtime.stage().send(LOW_MEMORY);
    case SDL_WINDOWEVENT: return deliverWindowEvent(runtime, event);
    case SDL_MOUSEMOTION: return input.move(_mouse = mouseOnStage(runtime, event.motion.x, event.motion.y));
    case SDL_MOUSEWHEEL: return input.wheel(_mouse, event.wheel.preciseY);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button != SDL_BUTTON_LEFT) return;
        _mouse = mouseOnStage(runtime, event.button.x, event.button.y);
        return event.type == SDL_MOUSEBUTTONDOWN ? input.press(_mouse) : input.release(_mouse);
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: return deliverFinger(runtime, event);
    case SDL_KEYDOWN: return void(input.keyDown(keyPressOf(event.key)));
    case SDL_KEYUP: return input.keyUp(keyPressOf(event.key));
    case SDL_TEXTINPUT: return input.type(event.text.text);
    }
}

void Window::deliverWindowEvent(Runtime& runtime, const SDL_Event& event) {
    switch (event.window.event) {
    case SDL_WINDOWEVENT_EXPOSED: _exposed = true; break;
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        _exposed = true;
        runtime.resizeWindow(pixelSize());
        break;
    case SDL_WINDOWEVENT_HIDDEN:
    case SDL_WINDOWEVENT_MINIMIZED: runtime.enterBackground(); break;
    case SDL_WINDOWEVENT_SHOWN:
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_FOCUS_GAINED: runtime.enterForeground(); break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        std::ranges::fill(_fingers, std::nullopt);  // SDL may never report that they were lifted
        runtime.input().cancelTouches();
        break;
    case SDL_WINDOWEVENT_LEAVE: runtime.input().leave(); break;
    }
}

void Window::deliverFinger(Runtime& runtime, const SDL_Event& event) {
    if (SDL_GetTouchDeviceType(event.tfinger.touchId) != SDL_TOUCH_DEVICE_DIRECT) return;
    const std::optional<std::int64_t> id = event.tfinger.fingerId;
    auto* slot = std::ranges::find(_fingers, event.type == SDL_FINGERDOWN ? std::nullopt : id);
    if (slot == std::end(_fingers)) return;

    const int finger = int(slot - _fingers);
    const Point at = onStage(runtime, event.tfinger.x, event.tfinger.y);
    *slot = event.type == SDL_FINGERUP ? std::nullopt : id;
    if (event.type == SDL_FINGERDOWN)
        runtime.input().press(at, finger);
    else if (event.type == SDL_FINGERUP)
        runtime.input().release(at, finger);
    else
        runtime.input().move(at, finger);
}

Point Window::onStage(Runtime& runtime, float shareX, float shareY) const {
    const Size pixels = runtime.stage().windowSize();
    return runtime.stage().toWindow().inverted().apply(Point{shareX * pixels.width, shareY * pixels.height});
}

Point Window::mouseOnStage(Runtime& runtime, int x, int y) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(_window.get(), &width, &height);
    return onStage(runtime, float(x) / float(width), float(y) / float(height));
}

}  // namespace rt
