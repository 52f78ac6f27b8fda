// What GameEffectManager shows and plays because a piece's definition says so, in its components "particle"
// and "sfx". A piece that says nothing still breaks: fruit into juice, all else into crumbs of its
// "effect_color".
#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "services/Singleton.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/effects/GameEffectManager.h"
#include "ui/boardview/sprites/GameSprite.h"

namespace game {
namespace {

// Whatever their keys, the values of a "particle" record may name effects that are built in.
bool names(PieceData particle, rt::Name effect) {
    return std::ranges::any_of(particle.items(),
                               [effect](PieceData item) { return item.asName() == effect; });
}

bool isFruit(const PieceLook& piece) {
    return isMatchColor(piece.color) && (piece.definition->isMatchObject || piece.definition->isPowerup);
}

}  // namespace

void GameEffectManager::startPassiveParticles(GameSprite& sprite) {
    constexpr rt::Point EXHAUST{-15, 20};
    const PieceData particle = sprite.model().definition->components["particle"];
    if (!particle.given()) return;
    ParticleEffects& presets = Singleton::particleEffects();
    if (names(particle, "molotov"))
        presets.trail(*_field, sprite, {"molotovLit_smoke_01", "molotovLit_glow_01", "molotovLit_flame_01"},
                      EXHAUST);
    if (names(particle, "iceCube")) presets.trail(*_field, sprite, {"snow_puffing", "iceCube_sparkle_01"});
    if (names(particle, "magicalAmbientParticle")) presets.trail(*_field, sprite, {"magicalAmbientParticle"});
}

void GameEffectManager::debrisEffect(const GameSprite& sprite) {
    const PieceLook& piece = sprite.model();
    const PieceData particle = piece.definition->components["particle"];
    const PieceData color = piece.definition->effectData[GameObjectDef::EFFECT_COLOR];
    const rt::Point at = sprite.position();
    ParticleEffects& presets = Singleton::particleEffects();

    playSound(piece.definition->components["sfx"]["explode"].asName());
    if (names(particle, "transitionSparkEffect")) presets.transitionSparkEffect(*_field, at);
    if (names(particle, "brownieBurstEffect")) presets.brownieBurstEffect(*_field, at);
    if (particle["on_explode"].given())
        burst(at, particle["on_explode"].asNames());
    else if (isFruit(piece))
        burst(at, {inColor("juice_splash_", piece.color), inColor("juice_shine_", piece.color), "juice_gloss",
                   inColor("juice_drops_", piece.color), "juice_sparks"});
    else if (color.given())
        presets.executeTinted(*_field, at, {"crumbs", "crate_dust"}, rt::Color(color.asInt()));
}

void GameEffectManager::explodeEffect(const GameSprite& sprite, int multiplier) {
    debrisEffect(sprite);
    playExplosionClip(sprite);
    if (multiplier <= 1) return;
    showMatchDoublerMultiplier(sprite, multiplier);
    showMatchDoublerEffect(sprite);
}

// It jumps off its piece and tumbles away; the sparks are among the happenings.
void GameEffectManager::liftCage(const GameSprite& sprite) {
    const GameObjectDef* kind = sprite.board().config().anyDefinitionOf(nameOf(ModifierType::CAGE));
    if (!kind) return;
    rt::Image& cage = effectLayer().addChild(centredImage(kind->textureName(0), sprite.position()));
    const float drift = randomBetween(-1, 1) < 0 ? -1 : 1;
    tween(cage, 0.25).y(cage.y() - 70).scale(1.2f);
    tween(cage, 0.3).delay(0.25).y(cage.y()).alpha(0).ease(rt::ease::QuadIn).then(removalOf(cage));
    tween(cage, 0.55).x(cage.x() + drift * 50).rotation(drift * 1.2f).ease(rt::ease::SineIn);
}

void GameEffectManager::modifierBreakEffect(const GameSprite& sprite, ModifierType modifier) {
    const rt::Point at = sprite.position();
    switch (modifier) {
    case ModifierType::SPINACH: return burst(at, {"leaves"});
    case ModifierType::CHOCOLATE: return burst(at, {"crumbs_dark"});
    case ModifierType::CRYO_CHAMBER: return burst(at, {"ice_shards", "ice_mist"});
    case ModifierType::CAGE: return liftCage(sprite);
    case ModifierType::MORPH:
    case ModifierType::NONE: return;
    }
}

}  // namespace game
