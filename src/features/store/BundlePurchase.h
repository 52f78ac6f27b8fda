#pragma once
#include "features/rewards/RewardDef.h"
#include "features/store/AbstractStoreObject.h"
#include "runtime/core/Object.h"

namespace game {

// Every button for real money calls this first. Without a network it tells the player so, and returns false.
[[nodiscard]] bool reportPurchaseTap(const CurrencyStoreObject&);

Rewards goodsOf(const CurrencyStoreObject&);  // the coins come last

// The button of an offer for real money. It listens only for its own bundle, so a cancelled purchase leaves
// no listener behind that another purchase could trigger.
class BundlePurchase : public rt::Object {
public:
    BundlePurchase(CurrencyStoreObject bundle, std::function<void()> bought)
        : _bundle(std::move(bundle)), _bought(std::move(bought)) {}

    const CurrencyStoreObject& bundle() const { return _bundle; }
    Rewards goods() const { return goodsOf(_bundle); }
    void request();  // without a network the player is told instead
    void cancel() { _waiting.end(); }

private:
    CurrencyStoreObject _bundle;
    std::function<void()> _bought;
    rt::Scope _waiting{*this};
};

}  // namespace game
