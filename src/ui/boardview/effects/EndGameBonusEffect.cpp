#include "ui/boardview/effects/EndGameBonusEffect.h"

#include "runtime/clock/Tween.h"
#include "services/Singleton.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/GameView.h"
#include "ui/boardview/animation/AnimationManager.h"
#include "ui/boardview/effects/GameEffectManager.h"
#include "ui/effects/particles/ParticleName.h"
#include "ui/effects/particles/Ribbon.h"

namespace game {
namespace {

constexpr double APPEAR_SECONDS = 0.1, FLIGHT_SECONDS = 0.5, REPORT_DELAY = 0.05, FADE_SECONDS = 0.1;
constexpr float ARC_Y = 200;
constexpr rt::Color TRAIL_COLOR = 0x46b4f7;

}  // namespace

double EndGameBonusEffect::start(rt::Point from, rt::Point to, rt::Weak<rt::DisplayObject> piece) {
    const double appearing = APPEAR_SECONDS * AnimationManager::speed();
    const double flying = FLIGHT_SECONDS * AnimationManager::speed();
    _piece = std::move(piece);
    _star = &addChild(centredImage(ParticleName::starOutlinePS, from));
    _star->setScale(0.01f);
    tween(*_star, appearing).scale(1).then([this, to, flying] { fly(to, flying); });
    return appearing + flying + REPORT_DELAY;
}

void EndGameBonusEffect::fly(rt::Point to, double seconds) {
    const rt::Point from = _star->position(), middle{std::trunc((from.x + to.x) / 2), ARC_Y};
    parent()->addChildAt(rt::make<Ribbon>(*_star, TRAIL_COLOR, 34.f, 0.16), 0);
    Singleton::particleEffects().trail(GameView::particleField(), *_star,
                                       {"bonus_trail_blue_big", "bonus_trail_blue"});
    tween(*_star, seconds)
        .along(rt::Path::through({from, middle, to}))
        .rotation(rt::PI)
        .ease(rt::ease::Linear)
        .then([this] { finish(); });
}

void EndGameBonusEffect::finish() {
    Singleton::gameEffectManager().burst(_star->position(), {"burst1", "burst2", "center"});
    _piece.with([this](rt::DisplayObject& piece) { tween(piece, FADE_SECONDS).scale(1.25f); });
    tween(*_star, FADE_SECONDS).alpha(0).then([this] { removeFromParent(); });
    after(REPORT_DELAY, [this] { send(rt::COMPLETE); });
}

}  // namespace game
