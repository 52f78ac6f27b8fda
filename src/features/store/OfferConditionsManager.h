// STAND-IN
#pragma once
#include "features/store/AbstractStoreObject.h"

namespace game {

// No offer has a ladder of prices.
class OfferConditionsManager {
public:
    explicit OfferConditionsManager(std::string_view /*offer*/) {}
    std::optional<AbstractStoreObject> getStoreObjectBasedOnData(const rt::Value& /*offerState*/) const {
        return {};
    }
};

}  // namespace game
