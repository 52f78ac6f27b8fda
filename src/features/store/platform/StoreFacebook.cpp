#include "features/store/platform/StoreFacebook.h"

#include "services/device/bridge/TryNative.h"
#include "services/device/social/Facebook.h"

namespace game {

using rt::Value;

static const InAppPurchases& inAppPurchases() {
    return Facebook::instance().gamingServices().cloudGames.iap;
}

void StoreFacebook::init() {
    if (_enabled) return;
    bool connected = false;
    const bool asked = tryNative([&] {
        connected = Facebook::instance().gamingServices().isConnected();
        if (connected) inAppPurchases().onReady(guarded([this](const Value& result) { onReady(result); }));
    });
    if (!asked || !connected) dispatchEventWith(StoreEvent::INIT_FAIL);
}

void StoreFacebook::onReady(const Value& result) {
    if (result.has("error")) return dispatchEventWith(StoreEvent::INIT_FAIL, result);
    _enabled = true;
    dispatchEventWith(StoreEvent::INIT_SUCCESS, result);
    const auto finishAll = guarded([this](const Value& unconsumed) {
        if (!unconsumed.has("0")) return;
        for (const auto& [number, purchase] : unconsumed.members()) onPurchaseResult(purchase);
    });
    tryNative([&] { inAppPurchases().getPurchases(finishAll); });
}

void StoreFacebook::purchase(std::string_view sku) {
    if (_enabled) dispatchEventWith(StoreEvent::PURCHASE_REQUESTED);
    const auto answered = guarded([this](const Value& result) { onPurchaseResult(result); });
    if (!_enabled || !tryNative([&] { inAppPurchases().purchase(sku, answered); }))
        dispatchEventWith(StoreEvent::PURCHASE_FAILED);
}

void StoreFacebook::onPurchaseResult(const Value& result) {
    if (result.has("error") || !result.has("productID"))
        return dispatchEventWith(StoreEvent::PURCHASE_FAILED, result);
    onPaid(Value(result).set("productIdentifier", result["productID"]));
}

void StoreFacebook::consume(const Value& product) {
    const auto answered = guarded([this, product](const Value& result) {
        if (!result.has("error")) onConsumed(product);
    });
    tryNative([&] { inAppPurchases().consumePurchase(product["purchaseToken"].text(), answered); });
}

}  // namespace game
