#include "ui/boardview/sprites/components/SmallComponents.h"

#include "runtime/clock/Tween.h"
#include "runtime/text/TextField.h"
#include "services/Singleton.h"
#include "services/device/CrashUploader.h"
#include "services/texts/FontsManager.h"
#include "ui/boardview/BoardGeometry.h"
#include "ui/boardview/EffectTools.h"
#include "ui/boardview/sprites/GameSprite.h"

namespace game {

// ---- sounds ----

void SFXComponent::enterPlay() {
    playSound(_record["spawn"].asName());
}

void SFXComponent::explode(int explodeCount) {
    playSound(_record["explode"].asName(entryFor(_record["explodeList"], explodeCount).asName()));
}

void SFXComponent::postMoveFX() {
    playSound(entryFor(_record["postMove"], piece().explodeCount).asName());
}

// ---- the bulge ----

// GoalThresholdComponent may have added this component, because a goal was nearly reached. The settings are
// then in the piece's "goal_threshold".
PieceData BulgeEffectComponent::setting(rt::Name key) const {
    if (!_record.given())
        for (const auto& [component, record] : piece().definition->settings.goalThreshold.actions)
            if (component == type()) return record[key];
    return _record[key];
}

void BulgeEffectComponent::enterPlay() {
    if (!_record.given()) start();
}

void BulgeEffectComponent::onExplode() {
    if (setting("on_explode").asBool()) start();
}

void BulgeEffectComponent::start() {
    constexpr float WOBBLE = 0.6977777777777778f;
    const double seconds = setting("tween_time").asNumber(1);
    rt::Container& pictures = _view.pictures();
    stop();
    _swelling.tween(pictures, seconds)
        .scale(float(setting("x_scale").asNumber(1)), float(setting("y_scale").asNumber(1)))
        .ease(rt::ease::SineInOut)
        .repeat(setting("repeat").asInt(-1))
        .yoyo();
    if (!setting("shake").asBool() || piece().layerCount <= 0) return;
    pictures.setRotation(WOBBLE);
    _swelling.tween(pictures, 2 * seconds).rotation(0).ease(rt::ease::elastic(rt::ease::Out, 2, 0.4f));
}

void BulgeEffectComponent::stop() {
    _swelling.end();
    _view.pictures().setScale(1);
    _view.pictures().setRotation(0);
}

void BulgeEffectComponent::ending() {
    stop();
}

// ---- the flicker ----

void AnimatedEffectComponent::initView() {
    if (_image) return;
    const rt::Point offset{float(_record["offsetX"].asNumber()), float(_record["offsetY"].asNumber())};
    _image = centredImage(_record["asset"].asName(), CELL_CENTRE + offset);
    _view.ornaments().addChild(_image);
    if (_record["type"].asName() != rt::Name("flicker")) return;
    _image->setAlpha(0);
    awaitFlicker();
}

void AnimatedEffectComponent::awaitFlicker() {
    after(_record["delay"].asNumber(5) + _record["delayVar"].asNumber(1) * randomBetween(0, 1),
          [this] { flicker(); });
}

void AnimatedEffectComponent::flicker() {
    every(
        0.1, [this] { _image->setAlpha(randomBetween(0, 0.65f)); }, 9);
    after(1, [this] { _image->setAlpha(0); });
    awaitFlicker();
}

void AnimatedEffectComponent::ending() {
    if (_image) _image->removeFromParent();
}

// ---- the label ----

std::string ViewTextComponent::editorText() const {
    constexpr std::string_view RANDOM = "random";
    if (std::string own = _view.editorText(); !own.empty()) return own;
    std::string text(_record["text"].asName());
    if (piece().data.isText()) return text.append(piece().data.asName());
    return isRandom(piece().color) ? text.append(nameOf(piece().color).substr(RANDOM.size())) : text;
}

void ViewTextComponent::initView() {
    if (_record["editor_only"].asBool(true) && !_view.inEditor()) return;
    if (_field) std::exchange(_field, nullptr)->removeFromParent();
    const std::string text = editorText();
    if (text.empty()) return;
    const rt::TextFormat format{.font = FontsManager::getFontNameByLanguage(Fonts::contemp_white_86),
                                .size = 30,
                                .outlines = {{0x2a1050, 3.f}}};
    auto& field = _view.add<rt::TextField>(CELL, CELL, text, format);
    field.setAutoScale(true);
    field.setPosition(_view.editorTextOffset());
    _field = rt::Ref<rt::DisplayObject>(&field);
}

void ViewTextComponent::ending() {
    if (_field) _field->removeFromParent();
}

// ---- the sprite's class ----

rt::Name SpriteClassComponent::className(const GameObjectDef& definition) {
    return definition.components["sprite_class"]["class_name"].asName();
}

void SpriteClassComponent::initView(GameSprite& view) {
    const GameObjectDef& definition = *view.model().definition;
    for (const PieceData value : definition.components["sprite_class"].items())
        if (!view.setProperty(value.key(), value))
            Singleton::crashUploader().uploadErrorCustomText(std::string("SpriteClass.initView crash for ") +
                                                             className(definition).text() + " on " +
                                                             definition.type.text());
}

}  // namespace game
