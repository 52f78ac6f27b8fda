#include "features/store/BundlePurchase.h"

#include "features/store/Payments.h"
#include "services/analytics/TrackingManager.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

bool reportPurchaseTap(const CurrencyStoreObject& item) {
    if (!Singleton::networkAvailable()) {
        rt::make<NetworkUnavailablePopup>()->displayPopUp();
        return false;
    }
    Singleton::trackingManager().appPopupClicked("StorePopUp", item.shortName(), item.sku);
    return true;
}

Rewards goodsOf(const CurrencyStoreObject& bundle) {
    Rewards goods;
    for (const auto& good : bundle.objects) goods.push_back(rewardNamed(good.name, good.amount));
    if (bundle.amount > 1) goods.push_back(rewardNamed("coins", bundle.amount));
    return goods;
}

void BundlePurchase::request() {
    if (!reportPurchaseTap(_bundle)) return;
    _waiting.end();
    Payments::instance().request({.item = _bundle, .marksBundleBought = true},
                                 _waiting.guarded([this](PaymentOutcome outcome) {
                                     if (outcome == PaymentOutcome::Paid) _bought();
                                 }));
}

}  // namespace game
