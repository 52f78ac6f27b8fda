#include "features/store/rows/StoreUIBuilderUIElement.h"

#include "services/bus/StoreNotifications.h"

namespace game {

void StoreUIBuilderUIElement::build() {
    UIBuilderUIElement::build();
    on(bus(), NotificationType::START_SCROLLING_SCREEN, [this] { stopAnimations(); });
    on(bus(), NotificationType::STORE_SCREEN_TAB_OPEN, [this] {
        if (!_outOfSight) startAnimations();
    });
}

void StoreUIBuilderUIElement::stopAllTweens() {
    _outOfSight = true;
    stopAnimations();
}

void StoreUIBuilderUIElement::resumeAllTweens() {
    _outOfSight = false;
    startAnimations();
}

}  // namespace game
