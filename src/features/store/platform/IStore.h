// The game's interface to a platform's billing.
#pragma once
#include "data/Value.h"
#include "runtime/core/EventDispatcher.h"

namespace game {

struct StoreProduct {
    static constexpr std::string_view CONSUMABLE = "0", NON_CONSUMABLE = "1", SUBSCRIPTION = "2";
    std::string sku, type;
};

struct StoreEvent {
    using Type = rt::Message<StoreEvent>;
    static constexpr Type INIT_SUCCESS{"initSuccess"}, INIT_FAIL{"initFail"};
    static constexpr Type PURCHASE_REQUESTED{"purchaseRequested"};
    // The purchase is paid. The sku is in the product's "productIdentifier".
    static constexpr Type PURCHASE_FULFILLED{"purchaseFulfilled"};
    static constexpr Type PURCHASE_DEFERRED{"purchaseDeferred"};  // it may be paid later, or never
    static constexpr Type PURCHASE_FAILED{"purchaseFailed"};
    static constexpr Type RESTORE_SUCCESS{"restoreSuccess"}, RESTORE_FAIL{"restoreFail"};

    rt::Value product = rt::Value::object();
    bool cancelled = false;       // PURCHASE_FAILED: the player cancelled the purchase
    bool alreadyOrdered = false;  // PURCHASE_FAILED: an earlier purchase of the same item is not finished
    const rt::Value& transaction() const { return product["transaction"]; }
};

class StoreEventDispatcher : public rt::EventDispatcher {
public:
    void dispatchEventWith(const StoreEvent::Type& type, const rt::Value& product = {}) {
        send(type, product.isNothing() ? StoreEvent() : StoreEvent{product});
    }
};

// Listen with `on(store, StoreEvent::PURCHASE_FAILED, ...)`.
class IStore : public StoreEventDispatcher {
public:
    virtual void init() = 0;
    virtual void purchase(std::string_view sku) = 0;
    virtual void executePendingPurchases() = 0;  // purchases that were unfinished at the start
    virtual void restore() = 0;
    virtual rt::Value nativeProducts() const { return {}; }  // with local prices; empty until they are known
};

// The transactions whose goods have been given, until the platform has consumed them.
class IStorePersistence {
public:
    static constexpr std::string_view ID = "_transactionIdentifier";

    virtual void save(const rt::Value& transaction) = 0;
    virtual void remove(std::string_view transactionId) = 0;
    virtual bool exists(std::string_view transactionId) const = 0;
    virtual void whenWritten(std::function<void()>) = 0;  // runs it after a successful save of the goods

    // The unique id of a payment; empty for a payment of the fake store.
    static std::string idOf(const rt::Value& product);

protected:
    ~IStorePersistence() = default;
};

}  // namespace game
