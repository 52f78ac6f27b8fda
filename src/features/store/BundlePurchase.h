#pragma once
#include "features/rewards/RewardDef.h"
#include "features/store/AbstractStoreObject.h"
#include "runtime/core/Object.h"

namespace game {

// Notes a tap on a buy button for the analytics. Without a network, tells the player so and returns false.
[[nodiscard]] bool reportPurchaseTap(const CurrencyStoreObject&);

Rewards goodsOf(const CurrencyStoreObject&);  // the coins come last

// Sells a bundle for real money. `bought` is called once the bundle is paid. If the payment stays pending and
// is made later, the goods are given, but `bought` is not called.
class BundlePurchase : public rt::Object {
public:
    BundlePurchase(CurrencyStoreObject bundle, std::function<void()> bought)
        : _bundle(std::move(bundle)), _bought(std::move(bought)) {}

    const CurrencyStoreObject& bundle() const { return _bundle; }
    Rewards goods() const { return goodsOf(_bundle); }
    void request();                    // opens the payment, or tells the player that there is no network
    void cancel() { _waiting.end(); }  // the payment goes on, but `bought` is not called

private:
    CurrencyStoreObject _bundle;
    std::function<void()> _bought;
    rt::Scope _waiting{*this};
};

}  // namespace game
