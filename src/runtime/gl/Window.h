#pragma once
#include "runtime/display/Bitmap.h"
#include "runtime/display/Geometry.h"

#include <memory>

struct SDL_Window;
union SDL_Event;

namespace rt {

class Runtime;

// The window and its GL context; off screen, only the context.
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
    bool takeExposed() { return std::exchange(_exposed, false); }  // it must be drawn even if nothing changed

    void deliverEvents(Runtime&);
    void setIcon(const Bitmap&);

private:
    void deliver(Runtime&, const SDL_Event&);
    void deliverWindowEvent(Runtime&, const SDL_Event&);
    void deliverFinger(Runtime&, const SDL_Event&);
    Point onStage(Runtime&, float shareX, float shareY) const;
    Point mouseOnStage(Runtime&, int x, int y) const;

    std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> _window;
    void* _context = nullptr;
    bool _exposed = true;
    std::optional<std::int64_t> _fingers[2];
    Point _mouse;
};

}  // namespace rt
