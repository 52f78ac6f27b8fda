#include "features/store/rows/StoreHeaderElement.h"

#include "ui/effects/Lightning.h"

namespace game {

void StoreHeaderElement::bind(rt::Binder& b) {
    StoreUIBuilderUIElement::bind(b);
    b.need("text", _text);
    b.need("lightningsLeft", _lightningsLeft);
    b.need("lightningsRight", _lightningsRight);
}

void StoreHeaderElement::build() {
    StoreUIBuilderUIElement::build();
    setName(_row.name + "_" + _row.type);
    _text->setText(localized(_row.title));
    _left = &_lightningsLeft->add<Lightning>(Lightning::BLUE, Lightning::Side::Left);
    _right = &_lightningsRight->add<Lightning>(Lightning::BLUE, Lightning::Side::Right);
    for (Lightning* bolt : {_left, _right}) bolt->play();
}

void StoreHeaderElement::startAnimations() {
    StoreUIBuilderUIElement::startAnimations();
    for (Lightning* bolt : {_left, _right}) bolt->play();
}

void StoreHeaderElement::stopAnimations() {
    StoreUIBuilderUIElement::stopAnimations();
    for (Lightning* bolt : {_left, _right}) bolt->pause();
}

}  // namespace game
