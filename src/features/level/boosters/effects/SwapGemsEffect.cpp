#include "features/level/boosters/effects/SwapGemsEffect.h"

#include "runtime/clock/Tween.h"
#include "services/Singleton.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/GameView.h"

namespace game {
namespace {

constexpr double FLIGHT_SECONDS = 1, WAY_BACK_AT = 1.1;
constexpr float SWERVE = 75, ARCH = 100;

}  // namespace

void SwapGemsEffect::selectGem(Cell cell) {
    rt::Image& ring = addChild(centredImage("selectCirclePS", _board.centreOf(cell)));
    ring.setAlpha(0);
    tween(ring, 0.2).alpha(1);
    tween(ring, 0.8).by(rt::Property::Rotation, 6.2832f).ease(rt::ease::Linear).endless();
    Singleton::particleEffects().trail(GameView::particleField(), ring, {"starsRotatingPS"});
}

rt::Point SwapGemsEffect::middleOf(Flight flight, rt::Point first, rt::Point second) {
    const float side = flight == Flight::There ? -1 : 1;
    const float x = first.x == second.x ? first.x + side * SWERVE : std::max(first.x, second.x);
    const float apart = std::abs(first.y - second.y);
    float y = (first.y + second.y) / 2;
    if (apart == 0)
        y += side * ARCH;
    else if (apart < SWERVE)
        y = flight == Flight::There ? std::min(first.y, second.y) + SWERVE
                                    : std::max(first.y, second.y) - SWERVE;
    return {x / 2, y};
}

void SwapGemsEffect::beginSwap(Cell first, Cell second) {
    const rt::Point here = _board.centreOf(first), there = _board.centreOf(second);
    rt::DisplayObject& secondPiece = lift(second);
    rt::DisplayObject& firstPiece = lift(first);
    _hand = &addChild(centredImage("add_powerup_swap_anywhere_square"));
    _hand->alignPivot(0.45f, 0.05f);  // the hand's fingertip
    _hand->setScale(0.65f);

    carry(firstPiece, {here, middleOf(Flight::There, here, there), there});
    after(WAY_BACK_AT, [this, here, there, piece = rt::Weak(secondPiece)] {
        carry(*piece.get(), {there, middleOf(Flight::Back, here, there), here});
    });
    after(WAY_BACK_AT + FLIGHT_SECONDS, [this] {
        removeChildren();
        showPieces();
        exitComplete();
    });
}

rt::DisplayObject& SwapGemsEffect::lift(Cell cell) {
    auto& copy = add<rt::Container>();
    copy.setPosition(_board.centreOf(cell));
    if (GameSprite* sprite = _board.spriteAt(cell)) {
        copy.addChild(sprite->cloneSprite()).setPosition({});
        sprite->setVisible(false);
        _hidden.emplace_back(sprite);
    }
    return copy;
}

void SwapGemsEffect::carry(rt::DisplayObject& piece, const std::vector<rt::Point>& way) {
    playSound("hm_sfx_booster_swap_anywhere");
    Singleton::particleEffects().trail(GameView::particleField(), piece, {"starsRotatingPS"});
    tween(piece, FLIGHT_SECONDS / 2).scale(1.4f).repeat(1).yoyo();
    for (rt::DisplayObject* carried : {&piece, _hand}) {
        addChild(*carried);
        carried->setPosition(way.front());
        tween(*carried, FLIGHT_SECONDS).along(rt::Path::through(way)).ease(rt::ease::SineInOut);
    }
}

void SwapGemsEffect::showPieces() {
    for (const auto& piece : std::exchange(_hidden, {}))
        piece.with([](GameSprite& sprite) { sprite.setVisible(true); });
}

}  // namespace game
