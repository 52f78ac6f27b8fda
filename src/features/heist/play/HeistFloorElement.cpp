#include "features/heist/play/HeistFloorElement.h"

#include "features/heist/HeistManager.h"

namespace game {

void HeistFloorElement::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("background", _background);
    b.need("placeHolder0", _placeHolders[0]);
    b.need("placeHolder1", _placeHolders[1]);
}

void HeistFloorElement::build() {
    UIBuilderUIElement::build();
    for (std::size_t i = 0; i < _digits.size(); ++i) {
        rt::DisplayObject& place = *_placeHolders[i];
        _digits[i] = &place.parent()->addChild(rt::make<DigitalNumberElement>());
        _digits[i]->scaleToWidth(place.width());
        _digits[i]->setPosition(place.position());
        place.setVisible(false);
    }
    changeNumber(_floor);
    setUnCurrentVault();
}

void HeistFloorElement::changeNumber(int floor) {
    _floor = floor;
    _digits[0]->setNumber(floor % 10);
    _digits[1]->setNumber(floor / 10 % 10);
}

void HeistFloorElement::light(rt::Color color) {
    _background->setTint(color);
    for (DigitalNumberElement* digit : _digits) {
        digit->setColor(color);
        digit->setVisible(true);
    }
}

void HeistFloorElement::setCurrentVault() {
    light(_heist.heistConfigVO()->numberColors.currentVault);
}

void HeistFloorElement::setUnCurrentVault() {
    light(_heist.heistConfigVO()->numberColors.unCurrentVault);
}

void HeistFloorElement::setGoldenVault() {
    light(_heist.heistConfigVO()->numberColors.goldenVault);
}

void HeistFloorElement::turnOff() {
    setUnCurrentVault();
    for (DigitalNumberElement* digit : _digits) digit->setVisible(false);
}

}  // namespace game
