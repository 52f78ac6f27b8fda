#include "features/events/cascade/CascadeSalesPurchaseController.h"

#include "features/events/cascade/CascadeSalesPersistence.h"
#include "features/events/cascade/CascadeSalesTracking.h"
#include "features/rewards/Rewards.h"
#include "features/rewards/RewardsPopup.h"
#include "features/store/StoreManager.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/gs/GS.h"

namespace game {

void CascadeSalesPurchaseController::build() {
    Object::build();
    on(bus(), NotificationType::PURCHASE_SUCCESS, [this](const GrantedPurchase& sale) {
        _thanking.end();  // stops waiting for an earlier purchase's popup
        if (sale.storeObject["source"] == SENDER)
            settle(rt::readRecord<CurrencyStoreObject>(sale.storeObject));
    });
}

void CascadeSalesPurchaseController::buyCascadeSalesObject(const CascadeSalesRowObjectVO& object,
                                                           rt::Action onComplete, rt::Action onFail) {
    _onComplete = std::move(onComplete);
    _onFail = std::move(onFail);
    Singleton::gs().saveSoon();
    if (!object.isPriced()) {
        CascadeSalesTracking::trackPurchase();
        advance();
        return showRewards(
            Singleton::rewardGeneralSystem().claimRewardsWithStickerPack(object.rewards, SENDER));
    }

    auto& progress = CascadeSalesPersistence::getInstance();
    const std::string earlier = progress.getPendingPurchase();  // restored if this purchase fails
    progress.setPendingPurchase(object.sku);
    object.item.requestPayment(guarded([this, earlier](PaymentOutcome outcome) {
        if (outcome == PaymentOutcome::Paid) return;
        if (outcome != PaymentOutcome::Unknown)
            CascadeSalesPersistence::getInstance().setPendingPurchase(earlier);
        if (const rt::Action failed = std::exchange(_onFail, nullptr)) failed();
    }));
}

void CascadeSalesPurchaseController::settle(const CurrencyStoreObject& item) {
    processPendingPurchase(item.sku);
    Rewards goods;
    for (const auto& content : item.objects) goods.push_back(rewardNamed(content.name, content.amount));
    goods = Singleton::rewardGeneralSystem().claimStickerRewardsOnly(goods, SENDER);
    _thanking.once(bus(), NotificationType::PURCHASE_SUCCESS_POPUP_CLOSE,
                   [this, goods] { showRewards(goods); });
}

void CascadeSalesPurchaseController::processPendingPurchase(std::string_view sku) {
    if (sku.empty() || CascadeSalesPersistence::getInstance().getPendingPurchase() != sku) return;
    CascadeSalesTracking::trackPurchase();
    advance();
}

void CascadeSalesPurchaseController::advance() {
    auto& progress = CascadeSalesPersistence::getInstance();
    progress.setPendingPurchase({});
    const CascadeSalesInstanceVO* instance = CascadeSalesInstances::find(progress.getEventId());
    if (!instance || instance->sales.empty()) return;

    const int next = (progress.getCurrentSale() + 1) % int(instance->sales.size());
    progress.setCurrentSale(next);
    if (next == 0) progress.setCurrentCycle(progress.getCurrentCycle() + 1);
    CascadeSalesTracking(*instance).trackUpdate();
}

void CascadeSalesPurchaseController::showRewards(const Rewards& rewards) {
    Rewards given = rewards;
    std::erase_if(given, [](const RewardDef& reward) { return reward.empty(); });
    rt::Action seen = std::exchange(_onComplete, nullptr);
    if (!given.empty()) return rt::make<RewardsPopup>(given, std::move(seen))->displayPopUp();
    if (seen) seen();
}

}  // namespace game
