#include "runtime/gl/WideWindow.h"

#include "runtime/Runtime.h"

#include <SDL.h>

namespace rt {
namespace {

constexpr float SHARE_OF_SCREEN = 0.9f, ASPECT = 16.f / 9;

SDL_Window* shownWindow() {
    return runtime().options().offScreen ? nullptr : SDL_GL_GetCurrentWindow();
}

}  // namespace

WideWindow& WideWindow::current() {
    return runtime().get<WideWindow>();
}

void WideWindow::widen() {
    SDL_Window* window = shownWindow();
    SDL_Rect screen;
    if (!window || SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &screen) != 0) return;
    Place now;
    SDL_GetWindowPosition(window, &now.x, &now.y);
    SDL_GetWindowSize(window, &now.width, &now.height);
    if (now.width > now.height) return;

    _before = now;
    const int height = int(SHARE_OF_SCREEN * std::min(float(screen.h), float(screen.w) / ASPECT));
    const int width = int(float(height) * ASPECT);
    SDL_SetWindowSize(window, width, height);
    SDL_SetWindowPosition(window, screen.x + (screen.w - width) / 2, screen.y + (screen.h - height) / 2);
}

void WideWindow::restore() {
    const std::optional<Place> before = std::exchange(_before, std::nullopt);
    SDL_Window* window = shownWindow();
    if (!window || !before) return;
    SDL_SetWindowSize(window, before->width, before->height);
    SDL_SetWindowPosition(window, before->x, before->y);
}

}  // namespace rt
