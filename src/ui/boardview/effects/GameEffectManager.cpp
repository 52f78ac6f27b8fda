#include "ui/boardview/effects/GameEffectManager.h"

#include "runtime/clock/Tween.h"
#include "runtime/display/FrameClip.h"
#include "runtime/text/TextField.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/texts/FontsManager.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/GameView.h"
#include "ui/effects/particles/ParticleName.h"
#include "ui/effects/particles/ParticleOptimizer.h"

namespace game {

GameEffectManager& Singleton::gameEffectManager() {
    return service<GameEffectManager>();
}

void GameEffectManager::build() {
    Object::build();
    _field = rt::make<ParticleField>();
    _field->dispensable = true;
    _optimizer = rt::make<ParticleOptimizer>(*_field);
    _floatUpTexts = rt::make<FloatUpTextPool>();
}

void GameEffectManager::init(GameView& view) {
    _view = view;
    _field->run(ParticleField::BOARD);
}

void GameEffectManager::resetParticles() {
    _field->removeEmitters();
    _field->removeParticles();
    _field->removeChildren();
    _optimizer->optimizeParticles();
    Singleton::particleEffects().initField(*_field, {}, ParticleEffects::Pool::AsLearned);
}

void GameEffectManager::burst(rt::Point at, PresetKeys presets, double delay) {
    Singleton::particleEffects().executePresetEffects(*_field, at, presets, delay);
}

// Without a board the particle field is not on the display, so what is added to it stays invisible.
rt::Container& GameEffectManager::effectLayer() const {
    return _view ? _view.get()->effectsContainer() : *_field;
}

// ---- clips ----

rt::FrameClip& GameEffectManager::playOnce(std::string_view framePrefix, float fps, rt::Point at,
                                           double delay) {
    auto frames = _frames.find(framePrefix);
    if (frames == _frames.end())
        frames = _frames.emplace(framePrefix, Singleton::assetManager().getTextures(framePrefix)).first;
    auto& clip = effectLayer().add<rt::FrameClip>(frames->second, fps);
    clip.alignPivot();
    clip.setPosition(at);
    clip.setLoop(false);
    clip.setVisible(false);
    const auto start = [clip = rt::Weak(clip)] {
        clip.with([](rt::FrameClip& found) {
            found.setVisible(true);
            found.play();
        });
    };
    once(clip, rt::COMPLETE, removalOf(clip));
    if (delay > 0)
        after(delay, start);
    else
        start();
    return clip;
}

void GameEffectManager::playExplosionClip(const GameSprite& sprite) {
    const PieceData explosion = sprite.model().definition->effectData[GameObjectDef::EXPLOSION];
    if (explosion["asset"].asName().empty()) return;
    const double fps = explosion["fps"].asNumber();
    const auto scaleOf = [](PieceData scale) { return scale.truthy() ? float(scale.asNumber()) : 1; };
    playOnce(explosion["asset"].asName(), fps >= 1 && fps == std::floor(fps) ? float(fps) : 30,
             sprite.position())
        .setScale(scaleOf(explosion["scaleX"]), scaleOf(explosion["scaleY"]));
}

void GameEffectManager::showMatchDoublerEffect(const GameSprite& sprite) {
    playOnce("doubler_particleFlare_", 30, sprite.position()).setScale(3);
}

rt::Ref<rt::FrameClip> GameEffectManager::addSplasherColumn(const GameSprite& sprite, float radians,
                                                            double delay) {
    rt::FrameClip& column = playOnce("Splasher_", 30, sprite.position(), delay);
    column.setTint(juiceColorOf(sprite.model().color));
    column.alignPivot(0.5f, 1);
    column.setScale(2);
    column.setRotation(radians);
    return rt::Ref<rt::FrameClip>(&column);
}

// ---- texts ----

void GameEffectManager::showFloatUpText(rt::Container& container, const FloatUpTextDef& text, double delay) {
    _floatUpTexts->getFloatUpText()->start(container, text, delay);
}

void GameEffectManager::showMatchDoublerMultiplier(const GameSprite& sprite, int multiplier) {
    const rt::TextFormat format{.font = FontsManager::getFontNameByLanguage(Fonts::rizuz_header),
                                .size = 55,
                                .outlines = {{0x2a1050, 5.5f}}};
    auto& text = effectLayer().add<rt::TextField>(200.f, 200.f, "x" + std::to_string(multiplier), format);
    text.alignPivot();
    text.setScale(0.25f);
    text.setPosition(sprite.position());
    tween(text, 0.75).scale(1).ease(rt::ease::BackOut);
    tween(text, 0.25).delay(0.75).alpha(0).y(text.y() - CELL).then(removalOf(text));
}

// ---- bursts ----

void GameEffectManager::colorPieEffect(const GameSprite& sprite) {
    rainbowBurst(effectLayer(), sprite.position());
}

void GameEffectManager::rainbowBurst(rt::Container& layer, rt::Point at) {
    rt::Image& whirl = layer.addChild(centredImage(ParticleName::rainbowPS, at));
    whirl.setAlpha(0.8f);
    tween(whirl, 1).rotation(-10 * rt::PI).scale(8).ease(rt::ease::SineIn);
    tween(whirl, 0.8).delay(0.2).alpha(0.3f).then(removalOf(whirl));

    const auto addRing = [&](std::string_view texture, float alpha, float scale, double delay) {
        rt::Image& ring = layer.addChild(centredImage(texture, at));
        ring.setScale(0.2f);
        ring.setAlpha(alpha);
        tween(ring, 1).delay(delay).scale(scale).ease(rt::ease::CubicIn);
        tween(ring, 0.1).delay(0.9).alpha(0).then(removalOf(ring));
    };
    addRing(ParticleName::rainbowCirclePS, 1, 20, 0.04);
    addRing("rainbowCircle2", 0.7f, 15, 0.06);
}

void GameEffectManager::transitionPS(const GameSprite& sprite) {
    Singleton::particleEffects().transitionSparkEffect(*_field, sprite.position());
}

// ---- highlights ----

void GameEffectManager::bulgeEffect(GameSprite& sprite) {
    tween(sprite, 0.25).scale(4.f / 3).ease(rt::ease::SineInOut);
    tween(sprite, 0.25).delay(0.26).scale(1).ease(rt::ease::SineInOut);
}

void GameEffectManager::tutorialBulgeEffect(GameSprite& sprite) {
    tween(sprite, 0.5).scale(1.1f).ease(rt::ease::SineInOut).endless().yoyo();
}

// Stops only the scaling; a movement in progress continues.
void GameEffectManager::stopTutorialBulgeEffect(GameSprite& sprite) {
    rt::stopTweens(sprite, rt::Property::ScaleX);
    rt::stopTweens(sprite, rt::Property::ScaleY);
    sprite.setScale(1);
}

void GameEffectManager::growAndShrink(rt::DisplayObject& display, rt::Ease ease, double duration,
                                      float upper) {
    tween(display, duration).scale(upper).ease(ease);
}

}  // namespace game
