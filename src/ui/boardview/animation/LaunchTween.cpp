#include "ui/boardview/animation/LaunchTween.h"

#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "services/Singleton.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/GameView.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {

double LaunchTween::launch(GameView& view, GameSprite& sprite, const Arrival& arrival) {
    LaunchTween& tween = view.addEffect(rt::make<LaunchTween>(sprite, view.centreOf(arrival.from)));
    if (arrival.tweenInfo.given())
        tween.playCustom(arrival.tweenInfo);
    else
        tween.play();
    return SECONDS;
}

LaunchTween::LaunchTween(GameSprite& sprite, rt::Point source, double seconds)
    : _sprite(sprite), _boardArea(areaOf(sprite.board())), _source(source), _destination(sprite.position()),
      _seconds(seconds) {}

void LaunchTween::play() {
    rt::DisplayObject& copy = addCore({});
    fly(copy, {_boardArea.center().x, 0}, {});
    tween(copy, _seconds / 2).scale(1.75f).repeat(1).yoyo();
}

void LaunchTween::playCustom(PieceData info) {
    if (!info.given()) return;
    ParticleEffects& presets = Singleton::particleEffects();
    ParticleField& field = GameView::particleField();
    rt::DisplayObject& core = addCore(info);
    fly(core, {randomBetween(0, _boardArea.width), randomBetween(0, _boardArea.height)},
        info["end"].asNames());
    presets.trail(field, core, info["trail"].asNames());
    presets.executePresetEffects(field, _source, info["start"].asNames());
    for (const auto& glow : presets.createPresetEffects(field, _destination, info["placeholder"].asNames()))
        glow->leaveFieldAfter(0.4);
}

rt::DisplayObject& LaunchTween::addCore(PieceData info) {
    const rt::Name texture = info["core"].asName();
    if (texture.empty()) return addChild(_sprite.lock()->cloneSprite());
    rt::Image& core = addChild(centredImage(texture));
    const double cells = info["coreScale"].truthy() ? info["coreScale"].asNumber() : 1.2;
    core.setScale(CELL * float(cells) / core.width());
    return core;
}

void LaunchTween::fly(rt::DisplayObject& flyer, rt::Point control, std::vector<rt::Name> endPresets) {
    _sprite.lock()->setAlpha(0);
    flyer.setPosition(_source);
    tween(flyer, _seconds)
        .along(rt::Path::bezier({_source, control, _destination}))
        .homing([this] { return _destination = _sprite ? _sprite.get()->position() : _destination; })
        .then([this, endPresets = std::move(endPresets)] {
            Singleton::particleEffects().executePresetEffects(GameView::particleField(), _destination,
                                                              endPresets);
            _sprite.with([](GameSprite& sprite) {
                sprite.setAlpha(1);
                sprite.land();
            });
            removeFromParent();
        });
}

}  // namespace game
