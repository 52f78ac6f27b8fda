// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

// Sells boosters for the coins that the player has; there is no way to buy more coins.
class PurchaseFlowManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "PurchaseFlowManager";
    static constexpr rt::Message<rt::Value> PURCHASE_ITEM{"purchase_item"};     // a store item
    static constexpr rt::Message<bool> PURCHASE_COMPLETE{"purchase_complete"};  // whether it was bought

private:
    void build() override;
};

}  // namespace game
