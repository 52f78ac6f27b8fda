#include "features/level/boosters/effects/BoosterAnimationEffect.h"

#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "services/config/ThemeManager.h"
#include "services/sound/SoundNotification.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/GameView.h"
#include "ui/boardview/effects/GameEffectManager.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"

namespace game {
namespace {

constexpr double LEG_SECONDS = 0.75, FLIGHT_AT = 1, SHOT_AT = FLIGHT_AT + LEG_SECONDS;
constexpr double SECONDS_WITHOUT_RIG = 0.4;
constexpr float FULL_TURN = 6.283185307179586f;
constexpr float BELOW_THE_WINDOW = 600;  // distance from the board's middle

}  // namespace

bool BoosterAnimationEffect::start(Cell origin) {
    _cell = origin;
    _origin = _board.centreOf(origin);
    setupEffect();
    after(_act.soundAt, [this] { playSound(_act.sound); });
    init();
    if (_armature) {
        fly();
    } else {
        after(SECONDS_WITHOUT_RIG, [this] { exitComplete(); });
        playBurst();
    }
    return _armature;
}

// createArmature() may replace a missing rig with another figure. It lacks the shot, so it is not shown.
void BoosterAnimationEffect::init() {
    const rt::Ref<rt::Armature> rig = Singleton::skeletonAnimationManager().createArmature(
        Singleton::themeManager().getBoosterArmature(_act.booster));
    if (!rig || !rig->hasState(_act.shot)) return;
    _armature = &addChild(rig);
    if (rt::Bone* reference = rig->getBone("reference_point")) reference->setVisible(false);
    on(*rig, rt::COMPLETE, [this] { animationComplete(); });
}

void BoosterAnimationEffect::fly() {
    const rt::Point middle = areaOf(_board.board()).center();
    _armature->gotoAndPlay(_act.loop);
    _armature->setPosition(middle + rt::Point{0, BELOW_THE_WINDOW});
    _armature->setScale(0.3f);
    tween(*_armature, LEG_SECONDS).y(middle.y).scale(1).rotation(_act.spin).ease(_act.rise);

    rt::Tween& flight = tween(*_armature, LEG_SECONDS).delay(FLIGHT_AT).position(_origin);
    if (_act.rightsItself) flight.rotation(-FULL_TURN);
    after(SHOT_AT, [this] {
        _armature->gotoAndPlay(_act.shot);
        shoot();
    });
}

void BoosterAnimationEffect::playSound(rt::Name sound) const {
    bus().send(SoundNotification::MESSAGE, {.soundName = sound.text(), .soundInterruptable = true});
}

void BoosterAnimationEffect::burst(PresetKeys presets) const {
    Singleton::gameEffectManager().burst(_origin, presets);
}

}  // namespace game
