#pragma once
#include "features/store/BundlePurchase.h"
#include "features/store/OfferConditionsManager.h"

namespace game {

// The helicopter's offer: a bundle for real money, which also gives the moves to play on. Each time a player
// gets the offer again, OfferConditionsManager chooses the next price or discount.
class ZivuzodeduController : public rt::Object {
public:
    static constexpr double FAKE_PRICE_MULTIPLIER = 1.1;

    explicit ZivuzodeduController(std::function<void()> bought) : _bought(std::move(bought)) {}

    bool isValid() const { return bool(_purchase); }  // if false, only `dispose` may be called
    const OfferConditionsManager& offerConditionManager() const { return *_offerConditionManager; }
    const CurrencyStoreObject& currencyStoreObject() const { return _purchase->bundle(); }
    Rewards goods() const { return _purchase->goods(); }
    static double getFakePriceMultiplier() { return FAKE_PRICE_MULTIPLIER; }
    void zivuzodeduPurchase() { _purchase->request(); }

    void dispose();  // a payment that completes later still gives the goods, but no moves

private:
    void build() override;

    std::function<void()> _bought;
    std::optional<OfferConditionsManager> _offerConditionManager;
    rt::Ref<BundlePurchase> _purchase;
};

}  // namespace game
