// STAND-IN
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

namespace game {

// No campaign ever arrives.
class CRMManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "CRMManager";

    void init() {}
    bool hasPopup() const { return campaignShowing; }
    bool hasMapBadge() const { return false; }
    void forceClose() { campaignShowing = false; }
    void endOfContent() {}
    void clientUpdate() {}
    void outOfLives() {}
    void afterRequestLives() {}
    bool outOfCurrency(rt::Action /*afterItsCampaign*/) { return false; }  // whether a campaign answers
    bool gameLaunch() { return false; }                                    // whether a campaign was displayed
    void hideCRM() {}
    void showCRM() {}
    bool isThereAnActiveSale() const { return campaignShowing && saleExpireAt > 0; }
    void promoCode() {}

    // The timed sale
    bool isSaleBadgeAvailable() const { return saleExpireAt > 0; }
    double expireAt() const { return saleExpireAt; }  // milliseconds since 1970
    void onSaleBadgeClick() {}
    void popupClickHandler() {}
    rt::Value saleTimer() const { return sale; }  // {package: its sku, type: [{id, amount}], price}
    int currentTimedSaleCoins() const { return sale["coins"].toInt(); }
    void coinsStoreClosed() {}

    // For a test.
    bool campaignShowing = false;
    double saleExpireAt = 0;
    rt::Value sale;
};

}  // namespace game
