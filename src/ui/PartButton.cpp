#include "ui/PartButton.h"

#include "runtime/clock/Tween.h"
#include "runtime/display/Quad.h"
#include "runtime/display/Stage.h"
#include "runtime/text/TextField.h"
#include "runtime/touch/Touch.h"
#include "services/Singleton.h"
#include "ui/effects/particles/ParticleEffects.h"

namespace game {

namespace {
constexpr double LIGHT_UP_SECONDS = 0.15, DIM_SECONDS = 0.4;
constexpr double TRIAL_SECONDS = 10;
}  // namespace

PartButton::PartButton(float width, float height, std::string_view text, rt::Action click)
    : callback(click ? std::move(click) : rt::Action([this] { tryPreset(); })),
      _background(&add<rt::Quad>(width, height)), _label(&add<rt::TextField>(width, height, text)) {
    _background->setAlpha(_alphaMin);
    _label->setAutoScale(true);
    on(*this, rt::TOUCH, [this](const rt::Touch& touch) { onTouch(touch); });
}

void PartButton::setAlphaMin(float alpha) {
    _background->setAlpha(_alphaMin = alpha);
}

void PartButton::setStr(std::string_view text) {
    _label->setText(text);
}

void PartButton::onTouch(const rt::Touch& touch) {
    const bool hovered = touch.phase == rt::TouchPhase::Hover;
    tween(*_background, hovered ? LIGHT_UP_SECONDS : DIM_SECONDS)
        .alpha(hovered ? _alphaMax : _alphaMin)
        .ease(rt::ease::Linear);
    if (touch.phase == rt::TouchPhase::Began && hold) hold();
    if (touch.phase != rt::TouchPhase::Ended) return;
    if (callback && !touch.cancelled) callback();
    if (release) release();
}

void PartButton::tryPreset() {
    auto& field = add<ParticleField>();
    field.setMatrix(globalMatrix().inverted());
    field.run(ParticleField::BOARD);
    const rt::Size size = stage()->size();
    const rt::Name preset = rt::Name::of(_label->text());
    Singleton::particleEffects().executePresetEffects(field, {size.width / 2, size.height / 4}, {preset});
    tween(field, TRIAL_SECONDS).then([trial = rt::Weak<ParticleField>(field)] { trial.lock()->dispose(); });
}

}  // namespace game
