#include "features/level/screen/SpeedKingElement.h"

#include "features/level/config/LevelFlowConfigs.h"
#include "runtime/Runtime.h"
#include "runtime/clock/FrameClock.h"
#include "runtime/display/Stage.h"
#include "runtime/rig/Armature.h"
#include "services/GameConfig.h"
#include "ui/boardview/animation/AnimationManager.h"

namespace game {

SpeedKingElement::SpeedKingElement(rt::Armature* armature, rt::Action clicked)
    : UIBuilderUIElement(NAME, "tap_to_speedup"), _armature(armature), _clicked(std::move(clicked)) {}

void SpeedKingElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("button", _button);
    b.need("board", _board);
}

void SpeedKingElement::build() {
    UIBuilderUIElement::build();
    place();
    playLayoutTweens();
    tap(_button, [this] { speedUp(); });
    on(bus(), NotificationType::STAGE_RESIZED, [this] { place(); });
}

void SpeedKingElement::ending() {
    stop();
    UIBuilderUIElement::ending();
}

// Puts the button at the same relative position on the stage as it has in its layout.
void SpeedKingElement::place() {
    rescale();
    const rt::Size stage = rt::runtime().stage().size();
    const rt::Rect area = _board->bounds();
    if (area.width <= 0 || area.height <= 0) return;
    const rt::Point wanted{stage.width * _button->x() / area.width,
                           stage.height * _button->y() / area.height};
    setPosition(wanted - _button->localTo(*this));
}

void SpeedKingElement::setArmature(rt::Armature* armature) {
    _armature = armature;
}

void SpeedKingElement::speedUp() {
    const double speed = std::fmax(QoLConfigVO::get()->speedKingSpeed(), 1);
    _button->setVisible(false);
    _armature.with([speed](rt::Armature& armature) { armature.setTimeScale(speed); });
    _extraTime = on(rt::runtime().stage(), rt::ENTER_FRAME, [speed](double seconds) {
        rt::runtime().clock().advance(speed * seconds);
        Singleton::animationManager().hurry(speed * seconds);
    });
    _usualPace = pace();
    setPace({1 / speed, _usualPace->explodeDelay / speed, float(_usualPace->moveFailThreshold / speed)});
    trackClick("speed_king");
    if (_clicked) _clicked();
}

void SpeedKingElement::stop() {
    _extraTime.cancel();
    if (!_usualPace) return;
    Pace usual = *std::exchange(_usualPace, std::nullopt);
    // GameView sets the animation speed back to 1 when the board is cleared. The celebration's speed, which
    // `usual` contains, must not return after that.
    if (pace().animationSpeed == 1) usual.animationSpeed = 1;
    setPace(usual);
}

SpeedKingElement::Pace SpeedKingElement::pace() {
    const AnimationManager& animations = Singleton::animationManager();
    return {Singleton::gameConfig().ANIMATION_SPEED, animations.EXPLODE_DELAY_DURATION,
            animations.MOVE_FAIL_THRESHOLD};
}

void SpeedKingElement::setPace(const Pace& pace) {
    Singleton::gameConfig().ANIMATION_SPEED = pace.animationSpeed;
    Singleton::animationManager().EXPLODE_DELAY_DURATION = pace.explodeDelay;
    Singleton::animationManager().MOVE_FAIL_THRESHOLD = pace.moveFailThreshold;
}

}  // namespace game
