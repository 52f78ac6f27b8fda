#include "runtime/controls/Button.h"

#include "runtime/clock/Tween.h"
#include "runtime/controls/Theme.h"

namespace rt {

namespace {
constexpr float PRESSED_DROP = 3;
constexpr Color PRESSED_TINT = 0xd0d0d0;
constexpr float TICK_SHARE = 0.8f;  // of the control's height
constexpr float SWITCH_ASPECT = 1.8f;
constexpr double SWITCH_SECONDS = 0.12;
}  // namespace

void Button::build() {
    Control::build();
    addFace();
    addChild(*_label);
    on(*this, TOUCH, [this](const Touch& touch) { onTouch(touch); });
}

void Button::addFace() {
    _face = &addChild(Theme::current().makeSkin(Skin::Button));
    _selectedFace = &addChild(Theme::current().makeSkin(Skin::SelectedButton));
}

void Button::setSelected(bool selected) {
    if (std::exchange(_selected, selected) == selected) return;
    invalidate();
    send(CHANGE);
}

void Button::onTouch(const Touch& touch) {
    if (!enabled()) {
        _press = {};
        return;
    }
    const ButtonState before = _press.state;
    const bool click = _press.follow(touch, *this);
    if (_press.state != before) invalidate();
    if (click) clicked();
}

Size Button::measure() {
    const Theme& theme = Theme::current();
    return {std::max(_label->width() + 3 * theme.padding, theme.controlHeight), theme.controlHeight};
}

void Button::arrange(Size box) {
    const bool pressed = state() == ButtonState::Down;
    const Rect area{0, pressed ? PRESSED_DROP : 0, box.width, box.height};
    for (DisplayObject* face : {_face, _selectedFace}) {
        stretch(*face, area);
        face->setTint(pressed ? PRESSED_TINT : WHITE);
        face->setVisible((face == _selectedFace) == _selected);
    }
    const float room = box.width - Theme::current().padding;
    _label->setScale(std::clamp(room / std::max(_label->box().width, 1.f), 0.f, 1.f));
    _label->alignPivot();
    _label->setPosition(area.center() - Point{0, PRESSED_DROP});
}

void Check::addFace() {
    _well = &addChild(Theme::current().makeSkin(Skin::Field));
    _tick = &addChild(Theme::current().makeSkin(Skin::Tick));
}

void Check::clicked() {
    setSelected(!selected());
    Button::clicked();
}

Size Check::measure() {
    const Theme& theme = Theme::current();
    return {theme.controlHeight + theme.padding + _label->width(), theme.controlHeight};
}

void Check::arrange(Size box) {
    const Rect square{0, 0, box.height, box.height};
    stretch(*_well, square);
    stretch(*_tick, square.inflated(box.height * (TICK_SHARE - 1) / 2));
    _tick->setVisible(selected());
    _label->setPosition(box.height + Theme::current().padding, (box.height - _label->height()) / 2);
}

void ToggleSwitch::addFace() {
    _track = &addChild(Theme::current().makeSkin(Skin::Track));
    _fill = &addChild(Theme::current().makeSkin(Skin::TrackFill));
    _knob = &addChild(Theme::current().makeSkin(Skin::Knob));
}

Size ToggleSwitch::measure() {
    const float height = Theme::current().controlHeight;
    return {height * SWITCH_ASPECT, height};
}

void ToggleSwitch::arrange(Size box) {
    const Rect track{0, box.height * 0.1f, box.width, box.height * 0.8f};
    stretch(*_track, track);
    stretch(*_fill, track.inflated(-box.height * 0.14f));
    _fill->setVisible(selected());
    _knob->setSize(box.height, box.height);
    const float knobX = selected() ? box.width - box.height : 0;
    if (std::exchange(_placed, true))
        tween(*_knob, SWITCH_SECONDS).x(knobX);
    else
        _knob->setX(knobX);
}

}  // namespace rt
