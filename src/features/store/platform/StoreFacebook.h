#pragma once
#include "features/store/platform/ConsumingStore.h"

namespace game {

// The store of the social network's cloud games.
class StoreFacebook : public ConsumingStore {
public:
    explicit StoreFacebook(IStorePersistence* transactions) : ConsumingStore(transactions) {}

    void init() override;
    void purchase(std::string_view sku) override;
    void restore() override { dispatchEventWith(StoreEvent::RESTORE_FAIL); }  // nothing it sells is permanent

private:
    void onReady(const rt::Value& result);
    void onPurchaseResult(const rt::Value& result);
    void consume(const rt::Value& product) override;

    bool _enabled = false;
};

}  // namespace game
