// How the player gets an offer of the cascade sale
//
// A gift and the move to the next offer are saved together. An offer for money is paid like any other
// purchase (features/store/Payments.h). When the payment arrives, perhaps only after a restart, the goods and
// the move to the next offer are also saved together.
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
    static constexpr std::string_view SENDER = StoreManager::CASCADE_SALE;  // "source" of the sale's offers

    // One purchase at a time. `onComplete` is called after the player has seen the rewards, `onFail` if the
    // payment fails.
    void buyCascadeSalesObject(const CascadeSalesRowObjectVO&, rt::Action onComplete, rt::Action onFail);
    void processPendingPurchase(std::string_view sku);  // moves to the next offer if `sku` is pending

private:
    void build() override;
    void settle(const CurrencyStoreObject&);
    static void advance();
    void showRewards(const Rewards&);

    rt::Action _onComplete, _onFail;
    rt::Scope _thanking{*this};
};

}  // namespace game
