#include "ui/popups/NamedPopups.h"

#include "ui/popups/FLPopUpManager.h"

namespace game::NamedPopups {

// Needed because hasPopupInQueue misses an open popup that is not queued and is covered by another.
static bool isOpen(rt::Name popupName) {
    return std::ranges::any_of(FLPopUpManager::getAllPopUps(), [&](const rt::Ref<rt::DisplayObject>& shown) {
        const auto popup = shown.as<BaseUIBuilderPopup>();
        return popup && popup->getPopupName() == popupName &&
               popup->state() == BaseUIBuilderPopup::State::Open;
    });
}

Opened display(std::string_view className, const PopupContext& context) {
    const Opened popup = makePopupNamed(className, context);
    if (popup) popup->displayPopUp();
    return popup;
}

Opened queue(std::string_view className, const PopupContext& context, rt::Action shown) {
    const Opened popup = makePopupNamed(className, context);
    if (popup) popup->pushToQueue(std::move(shown));
    return popup;
}

Opened queueFirst(std::string_view className, const PopupContext& context, rt::Action shown) {
    const Opened popup = makePopupNamed(className, context);
    if (popup) popup->insertFirstInQueue(std::move(shown));
    return popup;
}

Opened queueOnce(std::string_view className, const PopupContext& context, rt::Action shown) {
    const rt::Name name = rt::Name::of(className);
    return FLPopUpManager::hasPopupInQueue(name) || isOpen(name)
               ? nullptr
               : queue(className, context, std::move(shown));
}

}  // namespace game::NamedPopups
