#pragma once
#include "features/store/platform/ConsumingStore.h"

namespace game {

// The store of the three phone platforms. Unfinished purchases wait until the player is at home.
class StoreMobile : public ConsumingStore {
public:
    StoreMobile(std::vector<StoreProduct> products, IStorePersistence* transactions)
        : ConsumingStore(transactions), _products(std::move(products)) {}

    void init() override;
    void purchase(std::string_view sku) override;
    void restore() override;
    rt::Value nativeProducts() const override { return _nativeProducts; }

private:
    void build() override;
    void consume(const rt::Value& product) override;

    std::vector<StoreProduct> _products;
    bool _enabled = false;
    rt::Value _nativeProducts;
};

}  // namespace game
