#pragma once
#include "features/store/platform/IStore.h"

namespace game {

// The store of a desktop: everything is paid at once, and nothing counts as revenue.
class StoreFake : public IStore {
public:
    void init() override { dispatchEventWith(StoreEvent::INIT_SUCCESS); }
    void purchase(std::string_view sku) override;
    void executePendingPurchases() override {}
    void restore() override { dispatchEventWith(StoreEvent::RESTORE_SUCCESS); }
};

}  // namespace game
