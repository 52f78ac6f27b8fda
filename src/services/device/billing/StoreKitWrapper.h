#pragma once
#include "services/device/billing/StoreKit.h"

namespace game {

// The form in which NEXManager offers the billing: only for listening, and for asking about a subscription.
// Purchases are made by StoreMobile (features/store/platform), so the other functions do nothing.
class StoreKitWrapper : public rt::Object {
public:
    static constexpr rt::Name NAME = "StoreKitWrapper";
    using Text = std::string_view;

    StoreKit& instance() const { return StoreKit::instance(); }  // listen with `on(wrapper.instance(), ...)`
    bool isSubscriptionActive(const rt::Value& product) const {
        return StoreKit::isSubscriptionActive(product);
    }

    rt::Value products() const { return rt::Value::object(); }
    rt::Value transactions() const { return rt::Value::array(); }
    std::optional<NEXInfo> getNEXInfo() const { return std::nullopt; }
    bool ensureContext() const { return true; }
    bool ensureInitialized() const { return true; }
    bool ensureFakeInitialized() const { return true; }

    void init(const std::vector<StoreKitProduct>&, StoreKit::AutoConsume = {}) {}
    void purchase(Text /*productIdentifier*/, Text /*developerPayload*/ = {}) {}
    void consume(const rt::Value& /*product*/) {}
    void openStore(Text /*appId*/) {}
    void restore() {}
    void checkSubscription(const rt::Value& /*product*/) {}
    void refreshPurchases() {}
    void onEventReceived(Text) {}
    void dispatchError(Text) {}
    void dispatchPendingPurchaseEvent(const rt::Value& /*product*/) {}
};

}  // namespace game
