// What GameEffectManager shows when a piece or its modifier breaks. If a piece's "particle" component has no
// effect for hits, there is a default: fruit bursts into juice, everything else into crumbs of its
// "effect_color".
#include "board/session/Board.h"
#include "runtime/clock/Tween.h"
#include "services/Singleton.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/effects/GameEffectManager.h"
#include "ui/boardview/sprites/GameSprite.h"
#include "ui/boardview/sprites/components/ParticleComponent.h"

namespace game {
namespace {

bool isFruit(const PieceLook& piece) {
    return isMatchColor(piece.color) && (piece.definition->isMatchObject || piece.definition->isPowerup);
}

}  // namespace

void GameEffectManager::debrisEffect(GameSprite& sprite) {
    sprite.showDebris();
    const auto* particles = sprite.component<ParticleComponent>(ComponentType::PARTICLE);
    if (particles && particles->showsHits()) return;

    const PieceLook& piece = sprite.model();
    const PieceData color = piece.definition->effectData[GameObjectDef::EFFECT_COLOR];
    if (isFruit(piece))
        burst(sprite.position(), {inColor("juice_splash_", piece.color), inColor("juice_shine_", piece.color),
                                  "juice_gloss", inColor("juice_drops_", piece.color), "juice_sparks"});
    else if (color.given())
        Singleton::particleEffects().executeTinted(*_field, sprite.position(), {"crumbs", "crate_dust"},
                                                   rt::Color(color.asInt()));
}

void GameEffectManager::explodeEffect(GameSprite& sprite, int multiplier) {
    debrisEffect(sprite);
    playExplosionClip(sprite);
    if (multiplier <= 1) return;
    showMatchDoublerMultiplier(sprite, multiplier);
    showMatchDoublerEffect(sprite);
}

// The cage jumps off its piece and tumbles away. CageModifier, in the rules, adds the sparks.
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
    case ModifierType::SPINACH: playOnce("spinachBurst", 30, at); return burst(at, {"leaves"});
    case ModifierType::CHOCOLATE: return burst(at, {"crumbs_dark"});
    case ModifierType::CRYO_CHAMBER: return burst(at, {"ice_shards", "ice_mist"});
    case ModifierType::CAGE: return liftCage(sprite);
    case ModifierType::MORPH:
    case ModifierType::NONE: return;
    }
}

// A jack springs from the box; then the box falls open, and the reward grows out of it.
double GameEffectManager::surpriseEffect(GameSprite& reward) {
    constexpr double SECONDS = 1.3, FADE_SECONDS = 0.5;
    const rt::Point at = reward.position();
    rt::FrameClip& jack = playOnce("surpriseBox_", 15, at - rt::Point{0, 16});
    jack.alignPivot(0.5f, 1);
    rt::Image& closed = effectLayer().addChild(centredImage("sbox_0", at));
    reward.setScale(0);
    tween(reward, FADE_SECONDS).delay(jack.seconds()).scale(1).ease(rt::ease::BackOut);
    tween(closed, jack.seconds()).scale(1.1f).then([this, at, remove = removalOf(closed)] {
        remove();
        rt::Image& open = effectLayer().addChild(centredImage("surpriseBoxOpen", at));
        tween(open, FADE_SECONDS).alpha(0).then(removalOf(open));
        burst(at, {"confettiGreen", "confettiPink", "confettiBlue", "confettiSmoke"});
    });
    return SECONDS;
}

}  // namespace game
