#include "features/store/BundlePurchase.h"

#include "services/ServicesManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "ui/popups/NetworkUnavailablePopup.h"

#include <set>

namespace game {

namespace {

// The unlimited hearts of a bundle are paid for, so they come even if its popup has gone by then.
class OrderedUnlimitedLives : public rt::Object {
public:
    static constexpr rt::Name NAME = "OrderedUnlimitedLives";
    std::set<std::string> skus;

private:
    void build() override {
        Object::build();
        on(Singleton::notificationDispatcher(), NotificationType::CURRENCY_PURCHASE_COMPLETED,
           [this](const rt::Value& outcome) {
               if (skus.erase(outcome["sku"].toString()))
                   Singleton::lifeManager().onCurrencyPurchaseComplete(outcome);
           });
    }
};

}  // namespace

Rewards BundlePurchase::goods() const {
    Rewards goods;
    for (const auto& good : _bundle.objects) goods.push_back(rewardNamed(good.name, good.amount));
    if (_bundle.amount > 1) goods.push_back(rewardNamed("coins", _bundle.amount));
    return goods;
}

void BundlePurchase::request() {
    if (!Singleton::networkAvailable()) return rt::make<NetworkUnavailablePopup>()->displayPopUp();
    if (_bundle.grantsUnlimitedLives) Singleton::service<OrderedUnlimitedLives>().skus.insert(_bundle.sku);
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
    Singleton::user().setBundleBought(_bundle.shortName());
    _bought();
}

}  // namespace game
