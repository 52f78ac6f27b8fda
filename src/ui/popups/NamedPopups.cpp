#include "ui/popups/NamedPopups.h"

#include "ui/popups/FLPopUpManager.h"

namespace game::NamedPopups {

Opened display(std::string_view className, const PopupContext& context) {
    const Opened popup = makePopupNamed(className, context);
    if (popup) popup->displayPopUp();
    return popup;
}

Opened queue(std::string_view className, const PopupContext& context) {
    const Opened popup = makePopupNamed(className, context);
    if (popup) popup->pushToQueue();
    return popup;
}

Opened queueFirst(std::string_view className, const PopupContext& context) {
    const Opened popup = makePopupNamed(className, context);
    if (popup) popup->insertFirstInQueue();
    return popup;
}

Opened queueOnce(std::string_view className, const PopupContext& context) {
    return FLPopUpManager::hasPopupInQueue(rt::Name::of(className)) ? nullptr : queue(className, context);
}

}  // namespace game::NamedPopups
