// A reward's popup offers one more reward, for a video or for coins.
#include "features/promotions/adverts/IronSourceManager.h"
#include "features/rewards/ExtraRewardManager.h"
#include "features/rewards/RewardPopup.h"
#include "features/tutorial/TutorialManager.h"
#include "services/bus/RewardNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"

namespace game {

static constexpr std::string_view VIDEO_ZONE = IronSourceManager::QUEST_REWARD_BOOST;

void RewardPopup::offerExtraReward(const rt::Value& loot) {
    if (Singleton::tutorialManager().active()) return;
    IronSourceManager& ads = Singleton::adVideoManager();
    const auto features = BootstrapConfig::getFeaturesConfig();
    const bool forAVideo = ads.setUpAdOpportunity(VIDEO_ZONE) && ads.canShowAd(VIDEO_ZONE);
    if (!forAVideo && !features->purchasableExtraRewards) return;

    _playButton->setVisible(false);
    _extraRewardsContainer->setVisible(true);
    part(*_yesButton, "icon_adsense_small").setVisible(forAVideo);
    part(*_yesButton, "hud_coin_icon").setVisible(!forAVideo);
    auto& price = part<rt::TextField>(*_yesButton, "coinAmount");
    price.setVisible(!forAVideo);
    price.setText(std::to_string(features->extraRewardsCost));

    // A video that was watched pays even if this popup has closed.
    const ExtraRewardOffer offer{loot, guarded([this] { closePopUp(); })};
    tap(_noButton, [this] { closePopUp(); });
    tap(_yesButton, [offer, forAVideo] {
        if (!forAVideo) return bus().send(NotificationType::CALCULATE_PURCHASABLE_EXTRA_REWARD, offer);
        Singleton::adVideoManager().playVideo(
            [offer] { bus().send(NotificationType::CALCULATE_ADVERTISEMENT_EXTRA_REWARD, offer); },
            VIDEO_ZONE, "", 1);
    });
}

}  // namespace game
