#include "ui/UIBuilderUIElement.h"

namespace game {

void UIBuilderUIElement::build() {
    UIBuilderContainer::build();
    if (!loadLayout()) _sprite->setVisible(false);
    rescale();
}

void UIBuilderUIElement::rescale() {
    if (_scaling == Scaling::ToStage) _sprite->setScale(determineScale());
}

void UIBuilderUIElement::scaleToWidth(float width) {
    setWidth(width);
    setScaleY(scaleX());
}

}  // namespace game
