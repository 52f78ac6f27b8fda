#include "runtime/controls/Label.h"

#include "runtime/controls/Theme.h"

namespace rt {

Label::Label(std::string_view text) : _field(&add<TextField>(0, 0, text, Theme::current().label)) {
    setTouchable(false);
}

void Label::setText(std::string_view text) {
    _field->setText(text);
    invalidate();
}

void Label::setFormat(TextFormat format) {
    _field->setFormat(std::move(format));
    invalidate();
}

Size Label::measure() {
    _field->setAutoScale(false);
    _field->setAutoSize(givenWidth() ? TextField::AutoSize::Vertical : TextField::AutoSize::Both);
    if (givenWidth()) _field->setWidth(*givenWidth());
    return _field->box();
}

void Label::arrange(Size box) {
    _field->setAutoSize(TextField::AutoSize::None);
    _field->setAutoScale(true);
    _field->setSize(std::ceil(box.width), std::ceil(box.height));
}

}  // namespace rt
