#include "features/level/boosters/BoostSlot.h"

#include "board/boosters/BoosterType.h"
#include "runtime/clock/Tween.h"
#include "runtime/display/Quad.h"
#include "services/assets/AssetManager.h"
#include "services/bus/BoardEventType.h"
#include "services/bus/BoosterNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/config/ThemeManager.h"
#include "ui/boardview/GameView.h"
#include "ui/boardview/effects/GameEffectManager.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {
namespace {

constexpr float SHADOW_SIDE = 16000, SHADOW_ALPHA = 0.55f;  // behind a selected slot; larger than any window
constexpr double SHADOW_FADE_SECONDS = 0.5, WIGGLE_INTERVAL = 1.16;
constexpr rt::Point SPARKLE_CORNERS[] = {{-0.4f, 0.32f}, {0.4f, 0.32f}, {0.4f, -0.32f}, {-0.4f, -0.32f}};

}  // namespace

BoostSlot::BoostSlot(std::string_view type, std::string_view boost, int count, std::string_view mode)
    : UIBuilderUIElement(NAME, "ingame_booster", Scaling::ToParent), _type(type), _boost(boost), _mode(mode),
      _count(count), _isOfUse(boost != BoosterType::UNDO_MOVE_SPAM.text()) {}

void BoostSlot::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("containerButton", _containerButton);
    b.need("boosterPlus", _boosterPlus);
    b.need("boosterAmount", _boosterAmount);
    b.need("amountText", _amountText);
    b.need("checkIcon", _checkIcon);
    b.need("columnBreakerContainer", _columnBreakerContainer);
    b.need("rowBreakerContainer", _rowBreakerContainer);
    b.need("singleBreakerContainer", _singleBreakerContainer);
}

void BoostSlot::init() {
    alignPivot();
    _shadow = &parent()->add<rt::Quad>(SHADOW_SIDE, SHADOW_SIDE, 0);
    _shadow->setName("boosterShadow");
    _shadow->alignPivot();
    _shadow->setAlpha(0);
    _shadow->setTouchable(false);
    _particleField = &_containerButton->add<ParticleField>();
    _checkIcon->setVisible(false);
    choosePicture();
    listen();
    update();
}

void BoostSlot::ending() {
    ParticleEffects::removePresetEffects(_emitters);
    UIBuilderUIElement::ending();
}

void BoostSlot::choosePicture() {
    _boosterContainer = _boost == BoosterType::COLUMN_BREAKER.text() ? _columnBreakerContainer
                        : _boost == BoosterType::ROW_BREAKER.text()  ? _rowBreakerContainer
                                                                     : _singleBreakerContainer;
    for (rt::Container* group : {_columnBreakerContainer, _rowBreakerContainer, _singleBreakerContainer})
        group->setVisible(group == _boosterContainer);
    _glow = _boosterContainer->find("glow");
    if (_glow) _glow->setVisible(false);

    std::string icon(Singleton::themeManager().getBoosterIcon(_boost));
    if (icon.empty())
        icon = _boost == BoosterType::PLUS_EXTRA_MOVES.text() ? "plus_extra_moves_booster_reward"
                                                              : "add_powerup_" + _boost + "_square";
    auto* picture = _boosterContainer->find<rt::Image>("boosterImage");
    if (picture && Singleton::assetManager().hasTexture(icon))
        picture->setTexture(texture(icon), rt::Image::Fit::KeepSize);
}

void BoostSlot::listen() {
    using namespace NotificationType;
    tap(_containerButton, [this] { onTriggered(); });
    on(bus(), BOOSTER_PARTICLES, [this](const rt::Value& wish) { setSparkling(wish["start"].toBool()); });
    on(bus(), BOOSTER_NO_SHADOW, [this] { _shadow->setVisible(false); });
    on(bus(), BOOSTER_ENABLE_SHADOW, [this] { _shadow->setVisible(true); });
    on(bus(), WIGGLE, [this](const rt::Value& wish) {
        if (wish["boosterName"].text() == _boost) startWiggle();
    });
    if (_boost == BoosterType::UNDO_MOVE_SPAM.text())
        on(bus(), BoardEventType::UNDO_STEPS_CHANGED, [this](int steps) { _isOfUse = steps > 0; });
}

void BoostSlot::onTriggered() {
    _wiggling.end();
    _sprite->stopTweens();
    if (_glow) _glow->setVisible(false);
    if (enabled()) send(PICKED);
}

void BoostSlot::setCount(int count) {
    if (std::exchange(_count, count) == count) return;
    update();
    tween(*_boosterAmount, 0.3)
        .from(rt::Property::ScaleX, 1.4f)
        .from(rt::Property::ScaleY, 1.4f)
        .scale(1)
        .ease(rt::ease::BackOut);
}

void BoostSlot::update() {
    _amountText->setText(std::to_string(_count));
    _amountText->setFontSize(_count < 10 ? 46 : _count < 100 ? 36 : 26);
    _amountText->setVisible(_count > 0);
    _boosterAmount->setVisible(_count > 0);
    _boosterPlus->setVisible(_count <= 0);
}

// The price is drawn in a layer above the board, because the board covers the bar.
void BoostSlot::showPrice(int coins) {
    constexpr rt::Size BOX{102, 102};
    rt::Container* layer = GameView::particleField().parent();
    if (!layer) return;
    const std::string currency = localized(coins == 1 ? "currency" : "currency_plural");
    const rt::Rect frame = _containerButton->boundsIn(*layer);
    Singleton::gameEffectManager().showFloatUpText(
        *layer,
        {.text = "-" + std::to_string(coins) + "\n" + currency,
         .position = {frame.center().x - BOX.width / 2, frame.y - BOX.height},
         .color = rt::WHITE,
         .fontSize = 200,
         .box = BOX},
        0.2);
}

// ---- selection ----

void BoostSlot::setSelected(bool selected) {
    if (std::exchange(_selected, selected) == selected) return;
    _shadow->setTouchable(selected);
    tween(*_shadow, SHADOW_FADE_SECONDS).alpha(selected ? SHADOW_ALPHA : 0);
    tween(*_boosterContainer, 0.25).scale(selected ? 1.25f : 1).ease(rt::ease::BackOut);
    selected ? startSelectionEffect() : stopSelectionEffect();
}

void BoostSlot::startSelectionEffect() {
    parent()->addChild(*_shadow);
    parent()->addChild(*this);

    ParticleField& field = GameView::particleField();
    if (!field.stage()) return;
    const rt::Point middle = _containerButton->localTo(field);
    ParticleEffects& particles = Singleton::particleEffects();
    particles.executePresetEffects(field, middle,
                                   {"rainbow_ring_01", "rainbow_rayglow_01", "rainbow_sparkles_01",
                                    "rainbow_white_spiky_01", "rainbow_ring_02", "rainbow_sparkles_02",
                                    "rainbow_white_spiky_02"});
    _emitters = particles.createPresetEffects(
        field, middle, {"sparkles_AHold", "orb_glow_AHold", "sparkles_AHold_02", "orb_glow_AHold_02"});
}

void BoostSlot::stopSelectionEffect() {
    ParticleEffects::removePresetEffects(std::exchange(_emitters, {}));
}

// ---- calling for attention ----

void BoostSlot::startWiggle() {
    if (_glow) _glow->setVisible(true);
    playLayoutTweens("wiggle");
    _wiggling.end();
    _wiggling.every(WIGGLE_INTERVAL, [this] { playLayoutTweens("wiggle"); });
}

void BoostSlot::setSparkling(bool sparkling) {
    _sparkling.end();
    _particleField->setVisible(sparkling);
    if (!sparkling) return _particleField->stop();

    if (_sparkles.empty())
        _sparkles = Singleton::particleEffects().createPresetEffects(
            *_particleField, {}, {"limited_time_sparkles1", "limited_time_sparkles2"});
    _particleField->run(ParticleField::POPUP);
    moveSparklesOn();
    _sparkling.every(1, [this] { moveSparklesOn(); });
}

void BoostSlot::moveSparklesOn() {
    const rt::Point corner = SPARKLE_CORNERS[_pointsIndex++ % std::size(SPARKLE_CORNERS)];
    for (const auto& sparkles : _sparkles)
        sparkles->travelTo({corner.x * _sprite->width(), corner.y * _sprite->height()}, 1);
}

}  // namespace game
