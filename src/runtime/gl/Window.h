#pragma once
#include "runtime/display/Geometry.h"
#include "runtime/paint/Bitmap.h"

#include <memory>
#include <optional>
#include <utility>

struct SDL_Cursor;
struct SDL_Window;
union SDL_Event;

namespace rt {

class Runtime;

// The game's window and its GL context. Off screen, the window is hidden.
class Window {
public:
    enum class Kind { OnScreen, OffScreen };
    Window(Kind, const std::string& title, Size wanted);  // throws a LoadError
    Window(const Window&) = delete;
    ~Window();

    static bool hasDisplay();

    Size pixelSize() const;
    double refreshSeconds() const;
    void present();
    bool takeExposed() { return std::exchange(_exposed, false); }  // true: draw, even if nothing changed

    bool contextLost() const;  // the driver was reset, as some are when the machine sleeps
    void renewContext();       // throws a LoadError

    void deliverEvents(Runtime&);
    void setIcon(Bitmap);
    void showHandCursor(bool);

private:
    void deliver(Runtime&, const SDL_Event&);
    void deliverWindowEvent(Runtime&, const SDL_Event&);
    void deliverFinger(Runtime&, const SDL_Event&);
    Point onStage(Runtime&, float shareX, float shareY) const;
    Point mouseOnStage(Runtime&, int x, int y) const;

    std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> _window;
    std::unique_ptr<SDL_Cursor, void (*)(SDL_Cursor*)> _hand;
    void* _context = nullptr;
    unsigned (*_resetStatus)() = nullptr;  // null if the driver does not report resets
    bool _exposed = true, _handShown = false;
    std::optional<std::int64_t> _fingers[2];
    Point _mouse;
};

}  // namespace rt
