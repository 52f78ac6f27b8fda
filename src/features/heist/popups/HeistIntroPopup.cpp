#include "features/heist/popups/HeistIntroPopup.h"

#include "features/heist/HeistManager.h"
#include "features/heist/popups/HeistEquipmentStore.h"
#include "features/store/PurchaseFlowManager.h"
#include "services/bus/StoreNotifications.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "services/texts/TimeFormat.h"
#include "ui/popups/NamedPopups.h"

namespace game {

using namespace NotificationType;

static const PopupClasses::Entry ENTRY{HeistIntroPopup::NAME,
                                       [](const PopupContext&) { return rt::make<HeistIntroPopup>(); }};

HeistIntroPopup::HeistIntroPopup()
    : UIBuilderPopup(NAME, Singleton::heistManager().layoutOf("heistHub", "heist_intro_hub"),
                     BackKey::Closes),
      _heist(Singleton::heistManager()) {}

void HeistIntroPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("heistTextIntro", _heistTextIntro);
    b.need("equipmentCostAmount", _equipmentCostAmount);
    b.need("freeEntry", _freeEntry);
    b.need("paidEntry", _paidEntry);
    b.need("timerText", _timerText);
    b.need("freeHeistAvailable", _freeHeistAvailable);
    b.need("freeHeistNotAvailable", _freeHeistNotAvailable);
    b.need("addHeistIntro", _addHeistIntro);
    b.need("playTheHeistButton", _playTheHeistButton);
    b.need("closeButton", _closeButton);
}

void HeistIntroPopup::init() {
    _heist.refreshEvents();
    UIBuilderPopup::init();
    showCost();
    showBags();
    showFreeRun();
    every(1, [this] { showFreeRun(); });
    tap(_playTheHeistButton, [this] { play(); });
    tap(_addHeistIntro, [] { rt::make<HeistEquipmentStore>()->displayPopUp(); });
    tap(_closeButton, [this] { closePopUp(); });

    on(Singleton::gs(), GS::CONFIG_CHANGE, [this] { showCost(); });
    on(bus(), CURRENCY_UPDATED, [this] { showBags(); });
    on(bus(), PurchaseFlowManager::PURCHASE_ITEM_CONFIRM, [this] { closePopUp(); });
    on(bus(), STORE_SCREEN_TAB_CHANGE, [this] { closePopUp(); });
    bus().send(BOTTOM_HUD_HIDE);
}

void HeistIntroPopup::showCost() {
    _equipmentCostAmount->setText(amountText(_heist.heistConfigVO()->entryEquipmentCost));
}

void HeistIntroPopup::showBags() {
    _heistTextIntro->setText(std::to_string(Singleton::user().getCurrencyBalance("heist_bag")));
}

void HeistIntroPopup::showFreeRun() {
    const bool isFree = _heist.isFreeEquipmentAvailable();
    _freeHeistAvailable->setVisible(isFree);
    _freeHeistNotAvailable->setVisible(!isFree);
    _freeEntry->setVisible(isFree);
    _paidEntry->setVisible(!isFree);
    _timerText->setText(isFree ? localized("theheist_available")
                               : TimeFormat::formatTimeAdaptive(_heist.freeHeistTimeLeft()));
}

void HeistIntroPopup::play() {
    if (_heist.startHeist())
        NamedPopups::display("HeistPlayPopup");
    else
        rt::make<HeistEquipmentStore>()->displayPopUp();
}

}  // namespace game
