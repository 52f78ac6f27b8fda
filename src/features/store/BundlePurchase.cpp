#include "features/store/BundlePurchase.h"

#include "services/analytics/TrackingManager.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game {

Rewards BundlePurchase::goods() const {
    Rewards goods;
    for (const auto& good : _bundle.objects) goods.push_back(rewardNamed(good.name, good.amount));
    if (_bundle.amount > 1) goods.push_back(rewardNamed("coins", _bundle.amount));
    return goods;
}

void BundlePurchase::request() {
    if (!Singleton::networkAvailable()) return rt::make<NetworkUnavailablePopup>()->displayPopUp();
    _waiting.end();
    _waiting.on(Singleton::notificationDispatcher(), NotificationType::CURRENCY_PURCHASE_COMPLETED,
                [this](const rt::Value& outcome) { onCompleted(outcome); });
    Singleton::trackingManager().appPopupClicked("StorePopUp", _bundle.shortName(), _bundle.sku);
    _bundle.requestPayment();
}

void BundlePurchase::onCompleted(const rt::Value& outcome) {
    if (outcome["sku"].text() != _bundle.sku) return;
    _waiting.end();
    if (!outcome["success"].toBool()) return;
    if (_bundle.grantsUnlimitedLives) Singleton::lifeManager().onCurrencyPurchaseComplete(outcome);
    Singleton::user().setBundleBought(_bundle.shortName());
    _bought();
}

}  // namespace game
