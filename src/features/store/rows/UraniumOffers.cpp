#include "features/store/rows/UraniumOffers.h"

#include "features/promotions/adverts/AdvertisementConfig.h"
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/rewards/RewardElement.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/store/popups/PurchaseResultPopups.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "ui/popups/NetworkUnavailablePopup.h"

namespace game::UraniumOffers {
namespace {

using namespace NotificationType;

constexpr std::string_view ZONE = IronSourceManager::URANIUM_ZONE_KEY;
constexpr rt::Logger VIDEO_LOG = rt::getLogger("adops.video");

std::string text(std::string_view key) {
    return Singleton::textManager().getText(key);
}

void watchVideo(int gems) {
    if (!Singleton::networkAvailable()) return rt::make<NetworkUnavailablePopup>()->displayPopUp();
    IronSourceManager& ads = Singleton::adVideoManager();
    if (!ads.setUpAdOpportunity(ZONE))
        return rt::make<GenericImagePopup>("icon_video", text("store_no_video_title"),
                                           text("store_no_video_body"))
            ->displayPopUp();

    VIDEO_LOG.debug("Video Requested: AdColony Video request");
    const auto paid = [gems] {
        VIDEO_LOG.debug("Video Success");
        StoreManager::iapAuditLogger.info("AdColony bonus awarded");
        Singleton::user().addCurrency(gems, StoreManager::URANIUM, User::Source::Earned);
        bus().send(URANIUM_PURCHASED);
        Singleton::rewardGeneralSystem().showPopup({rewardNamed(StoreManager::URANIUM, gems)},
                                                   {.mode = RewardShow::AtOnce});
    };
    ads.playVideo(paid, ZONE, StoreManager::URANIUM, gems);
}

void buyPack(const AbstractStoreObject& pack) {
    Singleton::purchaseFlowManager().buy(pack, [picture = pack.asset](bool bought) {
        if (!bought) return;
        rt::make<PurchaseCompletePopup>(picture)->displayPopUp();
        bus().send(STORE_TIMED_ITEM_STATE_CHANGE);
        bus().send(URANIUM_PURCHASED);
    });
}

}  // namespace

std::optional<AbstractStoreObject> videoEntry() {
    IronSourceManager& ads = Singleton::adVideoManager();
    if (!ads.canShowAd(ZONE)) return std::nullopt;
    return AbstractStoreObject{.name = std::string(StoreManager::URANIUM_AD),
                               .display_name = "store_gems",
                               .currency_type = "",
                               .amount = ads.getAdPropertyConfig(ZONE, AdPropertyType::STORE_REWARD).toInt(),
                               .asset = "uranium",
                               .costOverride = -1};
}

void show(const AbstractStoreObject& item, const RowParts& parts) {
    const bool isKey = Singleton::textManager().hasKey(item.display_name);
    RewardElement::showIcon(*parts.picture, item.asset);
    RewardElement::showIcon(*parts.priceIcon, isVideo(item) ? "icon_adsense_small" : "hud_coin_icon");
    parts.amount->setText(std::to_string(item.amount) + " " +
                          (isKey ? text(item.display_name) : item.display_name));
    parts.price->setText(isVideo(item) ? Singleton::textManager().getText("free", "")
                                       : std::to_string(item.price()));
}

void take(const AbstractStoreObject& item) {
    isVideo(item) ? watchVideo(item.amount) : buyPack(item);
}

}  // namespace game::UraniumOffers
