// The phone's billing
//
// Each request is one native call, whose outcome comes later as a StoreKitEvent. A request that cannot be
// made sends "OnError" at once. The phone keeps a purchase until it is consumed, and reports it again at
// every start until then, so the code that grants the goods must consume it afterwards. Without the extension
// a StoreKitFake replies instead, at once and through the same decoder.
#pragma once
#include "services/device/billing/StoreKitFake.h"
#include "services/device/billing/StoreKitRecords.h"
#include "services/device/bridge/NativeLibrary.h"

namespace game {

class StoreKit : public NativeLibrary {
public:
    static constexpr rt::Name NAME = "StoreKit";
    using Text = std::string_view;
    static constexpr Text EXTENSION_ID = "com.tollgarth.storekit";
    static constexpr Text PURCHASE_STATUS_UNSPECIFIED = "0", PURCHASE_STATUS_PURCHASED = "1",
                          PURCHASE_STATUS_PENDING = "2";

    StoreKit() : NativeLibrary(EXTENSION_ID, "StoreKit") {}
    static StoreKit& instance();  // listen to it for StoreKitEvents

    // These throw a NativeError if the native call fails.
    struct AutoConsume {
        bool purchases, pendingPurchases;
    };
    static void init(const std::vector<StoreKitProduct>&, AutoConsume = {true, true});
    static void purchase(Text productIdentifier);
    static void consume(const rt::Value& product);
    static void openStore(Text appId);
    static void restore();
    static void checkSubscription(const rt::Value& product);
    static void refreshPurchases();

    static bool initialized() { return instance()._initialized; }
    static rt::Value products();      // by identifier; absent until the billing is initialised
    static rt::Value transactions();  // absent until the billing is initialised
    static bool isSubscriptionActive(const rt::Value& product);

    void onEventReceived(Text envelope);

private:
    Methods nativeMethods() override;

    bool ensureInitialized(Text operation);
    bool ensureContext();
    bool ensureFakeInitialized(Text operation);

    void decode(const rt::Value& envelope);
    void onInitialized(StoreKitEvent, const rt::Value& payload);
    void onPurchased(StoreKitEvent&);
    void processPendingPurchase(const rt::Value& product);
    void remember(const rt::Value& product);
    void dispatchEvent(const StoreKitEvent&);
    void dispatchError(std::string text, Text code = StoreKitEvent::ERROR_CD_UNKNOWN);

    rt::Value _products = rt::Value::object();
    bool _initialized = false;
    AutoConsume _autoConsume{true, true};
    std::shared_ptr<StoreKitFake> _fake;
};

}  // namespace game
