#include "features/lives/ClaimLivesPopup.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"
#include "services/sound/SoundIds.h"
#include "ui/effects/particles/ParticleEffects.h"
#include "ui/popups/BaseUIBuilderPopup.h"

namespace game {

ClaimLivesPopup::ClaimLivesPopup(int lives, rt::Action closeCallback, BaseUIBuilderPopup& parentPopup)
    : UIBuilderUIElement(NAME, "claim_lives_layout", Scaling::ToParent), _lives(lives),
      _closeCallback(std::move(closeCallback)), _parentPopup(parentPopup) {}

void ClaimLivesPopup::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("heart_number", _heart_number);
    b.need("heart_claim_art", _heart_claim_art);
    b.need("heartSprite", _heartSprite);
}

void ClaimLivesPopup::build() {
    UIBuilderUIElement::build();
    _heart_number->setText(std::to_string(_lives));
    setTouchable(false);
    alignPivot();
}

void ClaimLivesPopup::ending() {
    _field.with([](ParticleField& field) { field.dispose(); });
    UIBuilderUIElement::ending();
}

void ClaimLivesPopup::animate(rt::Point centre, rt::Action arrived) {
    _arrived = std::move(arrived);
    auto& field = parent()->add<ParticleField>();
    field.run(ParticleField::POPUP);
    _field = field;

    const float small = scale();
    tween(0.5).position(centre).scale(1).ease(rt::ease::Linear);
    after(0.5, [this] { glow(); });
    tween(0.4).y(centre.y + 20).ease(rt::ease::SineInOut).yoyo().repeat(2).delay(0.6);
    tween(1).y(rt::runtime().stage().size().height / 4).scale(small).ease(rt::ease::QuadInOut).delay(1.8);
    after(2.8, [this] { burst(); });
    after(4.8, [this] { leave(); });
}

void ClaimLivesPopup::glow() {
    if (!stage() || !_field) return;
    const rt::Point path[] = {position()};
    for (const rt::Name preset : {rt::Name("orb_glow_AHold"), rt::Name("orb_glow_AHold_02"),
                                  rt::Name("heart_sparkles"), rt::Name("heart_stars")}) {
        const auto emitter = Singleton::particleEffects().getPresetAdvanceEmitter(preset);
        if (!emitter) continue;
        emitter->setBezierArray(path);
        emitter->outerRadius = width() / 2;
        emitter->scaleAvg = 1;
        _field.get()->addEmitter(emitter);
        emitter->leaveFieldAfter(1.5);
    }
}

void ClaimLivesPopup::burst() {
    _field.with([this](ParticleField& field) {
        Singleton::particleEffects().executePresetEffects(field, position(),
                                                          {"solomirAppears_burst1", "solomirAppears_burst2",
                                                           "solomirAppears_white", "solomirAppears_colors"});
    });
    playSound(SoundIds::SOUND_STAR_LEVELCOMPLETE_SPARKLE);
    setVisible(false);
    if (_arrived) _arrived();
}

void ClaimLivesPopup::leave() {
    _parentPopup.with([this](BaseUIBuilderPopup& popup) { popup.closePopUp(std::move(_closeCallback)); });
    dispose();
}

}  // namespace game
