// STAND-IN
// No platform takes money: each store fails to start, and so does every payment.
#pragma once
#include "features/store/platform/IStore.h"

namespace game {

class ClosedStore : public IStore {
public:
    explicit ClosedStore(const std::vector<StoreProduct>&, IStorePersistence* = nullptr) {}

    void init() override { dispatchEventWith(StoreEvent::INIT_FAIL); }
    void purchase(std::string_view) override { dispatchEventWith(StoreEvent::PURCHASE_FAILED); }
    void executePendingPurchases() override {
        for (const rt::Value& product : std::exchange(unfinished, {}))
            dispatchEventWith(StoreEvent::PURCHASE_FULFILLED, product);
    }
    void restore() override { dispatchEventWith(StoreEvent::RESTORE_FAIL); }

    std::vector<rt::Value> unfinished;  // for a test
};

class MobileStore : public ClosedStore {
    using ClosedStore::ClosedStore;
};

class WebStore : public ClosedStore {
    using ClosedStore::ClosedStore;
};

class FakeStore : public ClosedStore {
    using ClosedStore::ClosedStore;
};

}  // namespace game
