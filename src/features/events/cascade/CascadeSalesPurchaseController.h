// How a step of the cascade sale is taken
//
// A gift and the step down are one change of the player's state, and so reach the disk together. A step for
// money is a payment like any other (features/store/Payments.h). Whenever it arrives, in this popup or after
// a restart, the goods of the saved order come with its sticker packs and the step, in one save again.
//
// What was given is shown by this object and not by the popup, which may have closed by then.
#pragma once
#include "features/events/cascade/CascadeSalesRowObjectVO.h"
#include "features/store/StoreManager.h"

namespace game {

struct CurrencyStoreObject;

class CascadeSalesPurchaseController : public rt::Object {
public:
    static constexpr rt::Name NAME = "CascadeSalesPurchaseController";
    static constexpr std::string_view SENDER =
        StoreManager::CASCADE_SALE;  // also the source of what it sells

    // One at a time. `onComplete` runs once the player has looked at the rewards, `onFail` if it is not paid.
    void buyCascadeSalesObject(const CascadeSalesRowObjectVO&, rt::Action onComplete, rt::Action onFail);
    void processPendingPurchase(std::string_view sku);  // moves on if `sku` is the pending purchase

private:
    void build() override;
    void settle(const CurrencyStoreObject&);
    static void advance();
    void showRewards(const Rewards&);

    rt::Action _onComplete, _onFail;
    rt::Scope _thanking{*this};
};

}  // namespace game
