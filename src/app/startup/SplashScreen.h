#pragma once
#include "runtime/display/Image.h"
#include "runtime/navigation/Screen.h"

namespace game {

// The juice van that bobs while the game starts. It needs only its own five pictures.
class SplashScreen : public rt::Screen {
public:
    void startLoadingEffects();

private:
    void build() override;
    void layout(rt::Size) override;
    void bob();

    rt::Image* _background = nullptr;
    rt::Image* _glow = nullptr;
    rt::Image* _icons = nullptr;
    rt::Container* _middle = nullptr;
    rt::Image* _truck = nullptr;
};

// Shows why the game cannot start. It needs none of the game's files.
class StartFailureScreen : public rt::Screen {
public:
    explicit StartFailureScreen(std::string reason) : _reason(std::move(reason)) {}

private:
    void layout(rt::Size) override;

    std::string _reason;
};

}  // namespace game
