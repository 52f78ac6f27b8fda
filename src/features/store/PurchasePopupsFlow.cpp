#include "features/store/PurchasePopupsFlow.h"

#include "features/store/platform/StoreWrapper.h"
#include "features/store/popups/PurchaseResultPopups.h"
#include "services/ServicesManager.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/texts/TextManager.h"
#include "ui/popups/GenericImagePopup.h"

namespace game {
namespace {

void sayThatItIsOnItsWay() {
    TextManager& texts = Singleton::textManager();
    const auto popup = rt::make<GenericImagePopup>("payment_pending", texts.getText("purchase_pending_title"),
                                                   texts.getText("purchase_pending_body"));
    popup->setName("pending_popup");
    popup->displayPopUp();
}

}  // namespace

PurchasePopupsFlow& Singleton::purchasePopupsFlow() {
    return service<PurchasePopupsFlow>();
}

void PurchasePopupsFlow::init() {
    IStore& store = *StoreWrapper::store();
    _listening.end();
    _listening.on(store, StoreEvent::PURCHASE_REQUESTED, [this] { onRequested(); });
    _listening.on(store, StoreEvent::PURCHASE_FULFILLED,
                  [this](const StoreEvent& event) { onFulfilled(event); });
    _listening.on(store, StoreEvent::PURCHASE_FAILED, [this](const StoreEvent& event) { onFailed(event); });
    _listening.on(store, StoreEvent::PURCHASE_DEFERRED, [this] {
        if (stopWaiting()) sayThatItIsOnItsWay();
    });
    _listening.on(bus(), NotificationType::PURCHASE_SUCCESS,
                  [this](const GrantedPurchase& sale) { _granted = sale.storeObject; });
}

void PurchasePopupsFlow::onRequested() {
    stopWaiting();
    TextManager& texts = Singleton::textManager();
    const auto popup =
        rt::make<GenericImagePopup>("payment_successful", texts.getText("storeconnect_title"),
                                    texts.getText("storeconnect_body"), GenericImagePopup::HIDDEN);
    popup->setName("requesting_popup");
    popup->forceExit = true;
    popup->displayPopUpNoTween();
    _waitingPopup = popup;
    _isWaiting = true;
}

// StoreManager has already handled this event. The player is thanked only if it gave the goods.
void PurchasePopupsFlow::onFulfilled(const StoreEvent& event) {
    const rt::Value granted = std::exchange(_granted, {});
    const bool wasWaiting = stopWaiting();
    if (granted.isObject() && granted["sku"] == event.product["productIdentifier"])
        rt::make<PurchaseCompletePopup>(granted["asset"].toString())->displayPopUp();
    else if (wasWaiting)
        rt::make<PurchaseFailPopup>()->displayPopUp();
}

void PurchasePopupsFlow::onFailed(const StoreEvent& event) {
    if (!stopWaiting() && event.product.has("productIdentifier")) return;  // no popup waits for this payment
    event.alreadyOrdered ? sayThatItIsOnItsWay() : rt::make<PurchaseFailPopup>()->displayPopUp();
}

bool PurchasePopupsFlow::stopWaiting() {
    std::exchange(_waitingPopup, nullptr).with([](BaseUIBuilderPopup& popup) {
        popup.closePopUp(nullptr, NoTween);
    });
    return std::exchange(_isWaiting, false);
}

}  // namespace game
