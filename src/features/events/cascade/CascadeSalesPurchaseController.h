// How the player takes a step of the cascade sale
//
// A gift and the step to the next offer are saved together. A step for money is a payment like any other
// (features/store/Payments.h). When the payment arrives, in this popup or after a restart, the ordered goods,
// their sticker packs and the step are again saved together.
//
// The rewards are shown by this object, not by the popup, which may have closed by then.
#pragma once
#include "features/events/cascade/CascadeSalesRowObjectVO.h"
#include "features/store/StoreManager.h"

namespace game {

struct CurrencyStoreObject;

class CascadeSalesPurchaseController : public rt::Object {
public:
    static constexpr rt::Name NAME = "CascadeSalesPurchaseController";
    static constexpr std::string_view SENDER =
        StoreManager::CASCADE_SALE;  // also the source of the goods that are sold here

    // One purchase at a time. `onComplete` is called after the player has seen the rewards, `onFail` if the
    // payment fails.
    void buyCascadeSalesObject(const CascadeSalesRowObjectVO&, rt::Action onComplete, rt::Action onFail);
    void processPendingPurchase(std::string_view sku);  // takes the step if `sku` is the pending purchase

private:
    void build() override;
    void settle(const CurrencyStoreObject&);
    static void advance();
    void showRewards(const Rewards&);

    rt::Action _onComplete, _onFail;
    rt::Scope _thanking{*this};
};

}  // namespace game
