// STAND-IN
#pragma once
#include "features/store/StoreManager.h"
#include "services/Singleton.h"

namespace game {

// No offer has a ladder of prices: it is always the smallest bundle.
class OfferConditionsManager {
public:
    explicit OfferConditionsManager(std::string_view /*offer*/) {}
    void initData(const rt::Value& /*offerState*/) {}
    void calculateNextState() {}
    std::optional<CurrencyStoreObject> getStoreObjectBasedOnData() const {
        return Singleton::storeManager().getStoreObject("com.vantor.hollowmere.bundle_tiny");
    }
    std::optional<AbstractStoreObject> getStoreObjectBasedOnData(const rt::Value& /*offerState*/) const {
        return {};
    }
};

}  // namespace game
