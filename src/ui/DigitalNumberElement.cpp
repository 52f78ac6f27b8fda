#include "ui/DigitalNumberElement.h"

namespace game {

void DigitalNumberElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    for (std::size_t digit = 0; digit < _digits.size(); ++digit)
        b.need("number" + std::to_string(digit), _digits[digit]);
}

void DigitalNumberElement::build() {
    UIBuilderUIElement::build();
    showNumber();
}

void DigitalNumberElement::setNumber(int digit) {
    if (digit < 0 || digit >= int(_digits.size())) return;
    _number = digit;
    if (_sprite) showNumber();
}

void DigitalNumberElement::showNumber() {
    for (int digit = 0; digit < int(_digits.size()); ++digit) _digits[digit]->setVisible(digit == _number);
}

void DigitalNumberElement::setColor(rt::Color color) {
    for (rt::Image* image : _digits) image->setTint(color);
}

}  // namespace game
