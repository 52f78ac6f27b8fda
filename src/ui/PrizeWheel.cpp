#include "ui/PrizeWheel.h"

#include "runtime/clock/Tween.h"
#include "runtime/core/EventDispatcher.h"
#include "runtime/layout/LayoutElement.h"
#include "runtime/text/TextField.h"
#include "services/Singleton.h"
#include "services/config/ThemeManager.h"
#include "services/sound/SoundNotification.h"

namespace game {

namespace {

constexpr double TURN = 2 * std::numbers::pi, WIND_BACK = 0.4, OVERSHOOT = 0.1;
constexpr double SHORTEST_CLICK = 0.06;
constexpr double REST_SECONDS = 0.6;  // lets the player see where the wheel has stopped
constexpr float POINTER_FLICK = -0.4f;

const rt::LayoutClasses::Entry ENTRY{"PrizeWheel", [](rt::LayoutElement&) { return rt::make<PrizeWheel>(); }};

}  // namespace

template <class T> T& PrizeWheel::part(const std::string& name) const {
    T* found = find<T>(name);
    if (!found) throw rt::LoadError("The wheel has no \"" + name + "\"");
    return *found;
}

void PrizeWheel::showPrize(int slice, const rt::Texture& picture, std::string_view label) {
    const std::string name = "reward" + std::to_string(slice + 1);
    part<rt::Image>(name).setTexture(picture, rt::Image::Fit::KeepSize);
    part<rt::TextField>(name + "TF").setText(label);
}

void PrizeWheel::showTheme() {
    part<rt::Image>("spinnerBackground")
        .setTexture(Singleton::themeManager().getThemedTexture("dailyWheel", 0));
    part<rt::Image>("spinnerForeground")
        .setTexture(Singleton::themeManager().getThemedTexture("dailyWheel", 1));
}

void PrizeWheel::spinTo(float stopAngle, std::function<void()> next) {
    part("highlight").setAlpha(0);  // hides the highlight of the previous prize
    const double start = part("wheel").rotation();
    const auto turn = [this](double angle) { turnTo(angle); };
    rt::Timeline& spin = timeline();
    spin.append(*this, 0.5).count(start, start - WIND_BACK, turn).ease(rt::ease::Linear);
    spin.append(*this, 0.5).count(start - WIND_BACK, stopAngle + 3 * TURN, turn).ease(rt::ease::Linear);
    spin.append(*this, 4.5).count(stopAngle, stopAngle + 5 * TURN + OVERSHOOT, turn).ease(rt::ease::CircOut);
    spin.append(*this, 0.3).count(stopAngle + OVERSHOOT, stopAngle, turn).ease(rt::ease::Linear);
    spin.then([this, next = std::move(next)] {
        SoundNotification::play("hm_sfx_wheel_stop");
        tween(part("highlight"), 0.15).alpha(1).repeat(2).yoyo();
        after(REST_SECONDS, [this, next] { Singleton::executeInForeground(guarded(next)); });
    });
}

void PrizeWheel::turnTo(double angle) {
    rt::DisplayObject& wheel = part("wheel");
    wheel.setRotation(float(angle));
    const int slice = int(std::floor(wheel.rotation() / TURN * SLICES));
    if (slice == std::exchange(_sliceAtThePointer, slice) || _click.active()) return;
    _click = after(SHORTEST_CLICK, [] {});
    SoundNotification::play("hm_sfx_wheel_tick");
    rt::DisplayObject& pointer = part("pointer");
    pointer.setRotation(POINTER_FLICK);
    tween(pointer, 0.25).rotation(0).ease(rt::ease::BackOut);
}

}  // namespace game
