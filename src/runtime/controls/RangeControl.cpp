#include "runtime/controls/RangeControl.h"

#include "runtime/controls/Button.h"
#include "runtime/controls/Theme.h"

namespace rt {

namespace {
constexpr double SHOWN_PRECISION = 1e6;  // so that 3 * 0.1 shows as 0.3, not as 0.30000000000000004
}

void RangeControl::setValue(double value) {
    if (std::isnan(value)) return;
    if (_range.step > 0)
        value = _range.minimum + std::round((value - _range.minimum) / _range.step) * _range.step;
    value = std::max(_range.minimum, std::min(value, _range.maximum));
    if (std::exchange(_value, value) == value) return;
    invalidate();
    send(CHANGE);
}

void Slider::build() {
    RangeControl::build();
    _track = &addChild(Theme::current().makeSkin(Skin::Track));
    _fill = &addChild(Theme::current().makeSkin(Skin::TrackFill));
    _knob = &addChild(Theme::current().makeSkin(Skin::Knob));
    on(*this, TOUCH, [this](const Touch& touch, Event& event) { onTouch(touch, event); });
}

Size Slider::measure() {
    const float height = Theme::current().controlHeight;
    return {5 * height, height};
}

void Slider::arrange(Size box) {
    const double span = range().maximum - range().minimum;
    const float share = span > 0 ? float((value() - range().minimum) / span) : 0;
    const Rect knob{share * (box.width - box.height), 0, box.height, box.height};
    const Rect track{0, box.height * 0.2f, box.width, box.height * 0.6f};
    const Rect groove = track.inflated(-box.height * 0.12f);
    stretch(*_track, track);
    stretch(*_fill, {groove.x, groove.y, knob.center().x - groove.x, groove.height});
    stretch(*_knob, knob);
}

void Slider::onTouch(const Touch& touch, Event& event) {
    if (!enabled() || (touch.phase != TouchPhase::Began && touch.phase != TouchPhase::Moved)) return;
    event.stop();  // otherwise, a scroll container around the slider would take over the touch
    const Size size = box();
    const double share = (touch.in(*this).x - size.height / 2) / std::max(size.width - size.height, 1.f);
    setValue(range().minimum + share * (range().maximum - range().minimum));
}

void NumericStepper::build() {
    RangeControl::build();
    _track = &addChild(Theme::current().makeSkin(Skin::Track));
    _number = &add<Label>();
    _decrement = &addStepButton("decrement", "-", -1);
    _increment = &addStepButton("increment", "+", 1);
}

Control& NumericStepper::addStepButton(std::string_view name, std::string_view label, int direction) {
    auto& button = add<Button>(label);
    button.setName(name);
    on(button, TRIGGERED, [this, direction](Event& event) {
        event.stop();
        setValue(value() + direction * (range().step > 0 ? range().step : 1));
    });
    return button;
}

Size NumericStepper::measure() {
    const float height = Theme::current().controlHeight;
    return {4 * height, height};
}

void NumericStepper::arrange(Size box) {
    const float side = box.height;
    stretch(*_track, {side / 2, side * 0.1f, box.width - side, side * 0.8f});
    stretch(*_decrement, {0, 0, side, side});
    stretch(*_increment, {box.width - side, 0, side, side});
    stretch(*_number, {side, 0, box.width - 2 * side, side});
    _number->setText(numberToText(std::round(value() * SHOWN_PRECISION) / SHOWN_PRECISION));
    _decrement->setEnabled(value() > range().minimum);
    _increment->setEnabled(value() < range().maximum);
}

}  // namespace rt
