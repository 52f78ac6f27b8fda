#include "features/heist/popups/HeistEquipmentStore.h"

#include "features/heist/HeistManager.h"
#include "features/heist/popups/HeistIntroPopup.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "runtime/controls/Group.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/User.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/PopupClasses.h"

namespace game {

using namespace NotificationType;

static const PopupClasses::Entry ENTRY{HeistEquipmentStore::NAME,
                                       [](const PopupContext&) { return rt::make<HeistEquipmentStore>(); }};

HeistEquipmentStore::HeistEquipmentStore()
    : UIBuilderPopup(NAME, Singleton::heistManager().layoutOf("store", "heist_equipment_store"),
                     BackKey::Closes),
      _heist(Singleton::heistManager()) {}

void HeistEquipmentStore::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("equipText", _equipText);
    b.need("storeContainer", _storeContainer);
    b.need("frame", _frame);
    b.need("tiledBackground", _tiledBackground);
    b.need("equipBackground", _equipBackground);
    b.need("equipForeground", _equipForeground);
    b.need("exitButton", _exitButton);
}

void HeistEquipmentStore::init() {
    UIBuilderPopup::init();
    _equipText->setText(std::to_string(Singleton::user().getCurrencyBalance(StoreManager::HEIST_BAG)));
    addRows();
    tap(_exitButton, [this] { onExit(); });
    on(bus(), STORE_SCREEN_TAB_CHANGE, [this] { onExit(); });
    on(bus(), CURRENCY_UPDATED, [this] { onCurrencyChanged(); });
}

void HeistEquipmentStore::postInit() {
    UIBuilderPopup::postInit();
    _counters.show(*this, "heist");
}

// The panel grows with its rows.
void HeistEquipmentStore::addRows() {
    const float gap = _storeContainer->arrangement().gap;
    float added = 0;
    for (const std::string& name : _heist.heistConfigVO()->equipmentBundles) {
        for (const AbstractStoreObject& bundle :
             Singleton::storeManager().getStoreItems(StoreManager::HEIST_BAG)) {
            if (bundle.name != name) continue;
            added += _storeContainer->add<HeistEquipmentStoreRow>(bundle).height() + gap;
        }
    }
    for (rt::DisplayObject* panel : {_frame, _tiledBackground}) panel->setHeight(panel->height() + added);
    for (rt::DisplayObject* edge : {_equipBackground, _equipForeground}) edge->setY(edge->y() + added);
}

void HeistEquipmentStore::onCurrencyChanged() {
    if (isClosing()) return;
    const auto open = FLPopUpManager::getAllPopUps();
    const bool hubIsOpen = std::ranges::any_of(
        open, [](const auto& popup) { return bool(popup.template as<HeistIntroPopup>()); });
    if (!hubIsOpen) rt::make<HeistIntroPopup>()->insertFirstInQueue();
    onExit();
}

void HeistEquipmentStore::closePopUp(rt::Action closed, TweenMotion motion) {
    _counters.remove();
    UIBuilderPopup::closePopUp(std::move(closed), std::move(motion));
}

// ---- a row ----

HeistEquipmentStoreRow::HeistEquipmentStoreRow(AbstractStoreObject bundle)
    : UIBuilderUIElement(NAME, Singleton::heistManager().layoutOf("storeRow", "heist_equipment_row"),
                         Scaling::ToParent),
      _bundle(std::move(bundle)) {}

void HeistEquipmentStoreRow::bind(rt::Binder& b) {
    UIBuilderUIElement::bind(b);
    b.need("amountText", _amountText);
    b.need("priceText", _priceText);
    b.need("purchaseButton", _purchaseButton);
}

void HeistEquipmentStoreRow::build() {
    UIBuilderUIElement::build();
    _amountText->setText(amountText(_bundle.amount));
    _priceText->setText(std::to_string(_bundle.price()));
    playLayoutTweens();
    tap(_purchaseButton, [this] { buy(); });
}

void HeistEquipmentStoreRow::buy() {
    if (Singleton::user().getCurrencyBalance(_bundle.currency_type) >= _bundle.price())
        std::ignore = _bundle.buy();
    else
        Singleton::purchaseFlowManager().buy(_bundle);
}

}  // namespace game
