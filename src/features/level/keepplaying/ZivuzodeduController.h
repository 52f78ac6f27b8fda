#pragma once
#include "features/store/BundlePurchase.h"
#include "features/store/OfferConditionsManager.h"

namespace game {

// The helicopter's offer: a bundle for real money, with which playing on is free. Each one that is made while
// the offer is valid moves its ladder of prices a step.
class ZivuzodeduController : public rt::Object {
public:
    static constexpr double FAKE_PRICE_MULTIPLIER = 1.1;

    explicit ZivuzodeduController(std::function<void()> bought) : _bought(std::move(bought)) {}

    bool isValid() const { return bool(_purchase); }  // the rest is only for a valid one
    const OfferConditionsManager& offerConditionManager() const { return *_offerConditionManager; }
    const CurrencyStoreObject& currencyStoreObject() const { return _purchase->bundle(); }
    Rewards goods() const { return _purchase->goods(); }
    static double getFakePriceMultiplier() { return FAKE_PRICE_MULTIPLIER; }
    void zivuzodeduPurchase() { _purchase->request(); }

    void dispose();  // a payment that comes later brings its goods, but no moves

private:
    void build() override;

    std::function<void()> _bought;
    std::optional<OfferConditionsManager> _offerConditionManager;
    rt::Ref<BundlePurchase> _purchase;
};

}  // namespace game
