#include "features/quests/daily/DailyLoginMissADayPopup.h"

#include "features/promotions/adverts/IronSourceManager.h"
#include "features/quests/DailyLoginManager.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "services/bus/QuestNotifications.h"
#include "services/player/LocalPersist.h"
#include "ui/popups/PopupClasses.h"

namespace game {
namespace {

constexpr std::string_view DECISION = "DailyLoginMissADayPopup";

const PopupClasses::Entry ENTRY{DailyLoginMissADayPopup::NAME,
                                [](const PopupContext&) { return rt::make<DailyLoginMissADayPopup>(); }};

AbstractStoreObject streakFor(int coins) {
    AbstractStoreObject item;
    item.type = StoreManager::DAILY_QUEST_EXTEND_EXPIRED;
    item.costOverride = item.amount = coins;
    item.fromAd = coins == 0;
    return item;
}

void forgetDecision() {
    Singleton::localPersist().edit([](LocalData& data) { data.adChances.remove(DECISION); });
}

}  // namespace

void DailyLoginMissADayPopup::bind(rt::Binder& b) {
    UIBuilderPopup::bind(b);
    b.need("skipButton", _skipButton);
    b.need("purchaseButton", _purchaseButton);
    b.need("adButton", _adButton);
    b.need("currencyText", _currencyText);
    b.need("commentText", _commentText);
}

void DailyLoginMissADayPopup::init() {
    UIBuilderPopup::init();
    const bool forAVideo = offersVideo();
    _item = streakFor(
        forAVideo ? 0 : rt::Value(DailyLoginManager::getDailyLoginCalendarConfig()->amountForLost).toInt());
    _adButton->setVisible(forAVideo);
    _purchaseButton->setVisible(!forAVideo);
    _currencyText->setText(std::to_string(_item.amount));
    _commentText->setText(localized(forAVideo ? "daily_rewards_miss_ad" : "daily_rewards_miss_coin"));
    tap(_purchaseButton, [this] { onPurchase(); });
    tap(_adButton, [this] { onWatchVideo(); });
    tap(_skipButton, [this] { onSkip(); });
}

// The random decision is saved, so that opening the popup again does not make a video more likely.
bool DailyLoginMissADayPopup::offersVideo() {
    IronSourceManager& ads = Singleton::adVideoManager();
    const bool hasVideo = ads.setUpAdOpportunity(VIDEO_ZONE);
    LocalPersist& device = Singleton::localPersist();
    if (!device.localData().adChances.has(DECISION))
        device.edit([&](LocalData& data) { data.adChances.set(DECISION, ads.getChance(VIDEO_ZONE)); });
    return hasVideo && device.localData().adChances[DECISION].toBool();
}

void DailyLoginMissADayPopup::onPurchase() {
    if (std::exchange(_buying, true)) return;
    onButtonClick("DailyLoginPurchase");
    Singleton::purchaseFlowManager().buy(_item, guarded([this](bool bought) {
                                             _buying = bought;
                                             if (!bought) return;
                                             forgetDecision();
                                             closePopUp();
                                         }));
}

// Watching the video keeps the streak, even if this popup was closed meanwhile.
void DailyLoginMissADayPopup::onWatchVideo() {
    onButtonClick("DailyLoginLost");
    Singleton::adVideoManager().playVideo(
        [item = _item, close = guarded([this] { closePopUp(); })]() mutable {
            forgetDecision();
            if (item.buy()) close();
        },
        VIDEO_ZONE, "", 1, NAME.text());
}

void DailyLoginMissADayPopup::onSkip() {
    Singleton::dailyLoginManager().resetDailyLogin();
    bus().send(NotificationType::DAILY_LOGIN_SKIP_EXPIRATION);
    closePopUp();
}

}  // namespace game
