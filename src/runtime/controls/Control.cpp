#include "runtime/controls/Control.h"

#include "runtime/Runtime.h"
#include "runtime/display/Stage.h"

namespace rt {

namespace {
constexpr float DISABLED_ALPHA = 0.5f;
}

void Control::build() {
    Container::build();
    invalidate();
}

void Control::setWidth(float width) {
    if (std::exchange(_givenWidth, width) != width) invalidate();
}

void Control::setHeight(float height) {
    if (std::exchange(_givenHeight, height) != height) invalidate();
}

Size Control::box() const {
    if (_givenWidth && _givenHeight) return {*_givenWidth, *_givenHeight};
    const_cast<Control*>(this)->validate();
    return _box;
}

void Control::setEnabled(bool enabled) {
    if (std::exchange(_enabled, enabled) != enabled) invalidate();
}

void Control::invalidate() {
    if (_invalid) return;
    _invalid = true;
    _validation = once(runtime().stage(), ARRANGE_CONTROLS, [this] { validate(); });
    if (auto* holder = dynamic_cast<Control*>(parent())) holder->invalidate();
}

void Control::validate() {
    if (!_invalid || _validating) return;
    _validating = true;
    try {
        const Size wanted = _givenWidth && _givenHeight ? Size{} : measure();
        _box = {_givenWidth.value_or(wanted.width), _givenHeight.value_or(wanted.height)};
        arrange(_box);
    } catch (const std::exception& error) {
        reportUncaught(error);  // the control is tried again after its next change
    }
    for (const Ref<DisplayObject>& child : std::vector(children())) {
        if (auto* control = dynamic_cast<Control*>(child.get())) control->validate();
    }
    _validation.cancel();
    _invalid = _validating = false;
    if (!std::exchange(_created, true)) send(CREATION_COMPLETE);
}

void Control::draw(Painter& painter, const Matrix& toScreen, Look look) {
    if (!_enabled) look.alpha *= DISABLED_ALPHA;
    Container::draw(painter, toScreen, look);
}

void Control::stretch(DisplayObject& object, const Rect& over) {
    object.setSize(over.width, over.height);
    object.setPosition(over.origin());
}

DisplayObject* Control::hitWholeBox(Point local) {
    if (!Rect::of(box()).contains(local)) return nullptr;
    DisplayObject* child = _enabled ? Container::hitTest(local) : nullptr;
    return child ? child : this;
}

}  // namespace rt
