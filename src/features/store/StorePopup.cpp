#include "features/store/StorePopup.h"

#include "features/promotions/PopupFlowManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/PurchasePopupsFlow.h"
#include "services/texts/TextManager.h"
#include "ui/popups/PopupClasses.h"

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

static const PopupClasses::Entry ENTRY{
    StorePopup::NAME, [](const PopupContext& context) { return rt::make<StorePopup>(context.amount); }};

}  // namespace game
