#pragma once
#include "runtime/display/Container.h"
#include "runtime/display/Image.h"

#include <functional>

namespace game {

// A wheel of eight prizes, whose pointer clicks as they pass. A layout places one by the style "prizeWheel";
// its drawings are in the scene SCENE. It only shows the result: the caller chooses and grants the prize
// before the spin.
class PrizeWheel : public rt::Container {
public:
    static constexpr std::string_view SCENE = "wheel";
    static constexpr int SLICES = 8;
    static constexpr double SPIN_SECONDS = 5.8;
    static constexpr float STOP_ANGLES[SLICES] = {0.41f, -0.36f, -1.14f, -1.96f, -2.78f, 2.78f, 1.96f, 1.18f};

    void showPrize(int slice, const rt::Texture&, std::string_view label = {});  // slices count from 0
    void showTheme();  // the look for subscribers, or the usual one

    // Winds back, spins, and stops at `stopAngle` after SPIN_SECONDS. `next` is called once the player has
    // seen the result and the game is in the foreground.
    void spinTo(float stopAngle, std::function<void()> next);
    void turnTo(double angle);  // for callers that animate the wheel themselves

private:
    template <class T = rt::DisplayObject> T& part(const std::string& name) const;

    int _sliceAtThePointer = 0;
    rt::Handle _click;  // runs while a click sounds; no second one starts meanwhile
};

}  // namespace game
