#include "features/level/boosters/effects/BonusDetonatorEffect.h"

#include "board/model/GameObjectUtil.h"
#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "services/Singleton.h"
#include "services/bus/BoardNotifications.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/GameView.h"

namespace game {
namespace {

constexpr double PUSH_AT = 0.6, FUSE_SECONDS = 0.5;

}  // namespace

void BonusDetonatorEffect::begin() {
    _origin = areaOf(_board.board()).center();
    rt::Image& plunger =
        addChild(centredImage("add_powerup_bonus_detonator_square", _origin + rt::Point{0, 80}));
    plunger.alignPivot(0.5f, 0.9f);
    plunger.setScale(0);
    playSound("hm_sfx_booster_bonus_detonator");

    rt::Timeline& push = timeline();
    push.append(plunger, 0.3).scale(1.7f).ease(rt::ease::BackOut);
    push.append(plunger, 0.22).scale(1.5f, 2);
    push.append(plunger, 0.08).scale(2.1f, 1.1f).ease(rt::ease::QuadIn);
    push.append(plunger, 0.3).scale(1.7f).ease(rt::ease::BackOut);
    push.append(plunger, 0.2).scale(0).ease(rt::ease::QuadIn);

    after(PUSH_AT, [this] { lightFuses(); });
    after(PUSH_AT + FUSE_SECONDS, [this] {
        bus().send(NotificationType::BONUS_DETONATOR_ANIMATION_COMPLETE);
        exitComplete();
    });
}

void BonusDetonatorEffect::lightFuses() {
    burst({"powerup_ring", "powerup_sparks"});
    _board.jolt(6);
    for (const GameObject* piece : _board.board().objects()) {
        if (!GameObjectUtil::isPowerup(*piece)) continue;
        rt::Image& spark = addChild(centredImage("fx_spark", _origin));
        tween(spark, FUSE_SECONDS)
            .position(_board.centreOf(piece->cell()))
            .rotation(3)
            .ease(rt::ease::SineIn);
        Singleton::particleEffects().trail(GameView::particleField(), spark, {"detonator_fuse"});
    }
}

}  // namespace game
