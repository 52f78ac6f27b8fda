#pragma once
#include "features/lives/LivesPopups.h"

namespace game {

// For a player who still has hearts: a refill, asking friends or sending them some, and, if
// "HeartRebalanceConfig" is on, bundles of unlimited hearts.
class MoreLivesPopup : public LivesShopPopup {
public:
    static constexpr rt::Name NAME = "MoreLivesPopup";
    explicit MoreLivesPopup(bool fullLives);

    void onBuy();
    void onSend();
    void onAsk();

private:
    void init() override;
    void postInit() override;
    void onDisplayPopUpTweenComplete(rt::Action shown) override;
    void showMissing();
    void offerBundles();
    void onBuyBundle(const AbstractStoreObject&);
    void onPurchased(int hearts);

    bool _fullLives;
    rt::Container* _containerButton = nullptr;  // the whole layout, or its part for 2 or 4 bundles
};

}  // namespace game
