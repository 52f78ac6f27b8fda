#include "features/store/StorePopup.h"

#include "features/store/PurchaseFlowManager.h"
#include "features/store/PurchasePopupsFlow.h"
#include "services/bus/StoreNotifications.h"
#include "services/texts/TextManager.h"
#include "ui/popups/FLPopUpManager.h"

namespace game {

StorePopup::StorePopup(rt::Name popupName, std::string picture, const std::string& texts, int minValue)
    : GenericImagePopup(popupName,
                        {std::move(picture), localized(texts + (minValue > 0 ? "_title" : "_more")),
                         Singleton::textManager().getText(texts + "_body")},
                        nullptr) {}

void StorePopup::onExitCallback() {
    GenericImagePopup::onExitCallback();
    bus().send(PurchaseFlowManager::PURCHASE_ITEM_EXIT_FLOW);
}

void PurchasePopupsFlow::build() {
    on(Singleton::notificationDispatcher(), NotificationType::STORE_POPUP_OPEN, [](const rt::Value& wish) {
        if (!dynamic_cast<StorePopup*>(FLPopUpManager::getCurrentPopUp()))
            rt::make<StorePopup>(wish["minValue"].toInt())->displayPopUp();
    });
}

}  // namespace game
