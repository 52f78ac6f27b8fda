#include "features/level/popups/shared/BonusVideo.h"

#include "features/events/EventManager.h"
#include "features/level/config/LevelFlowConfigs.h"
#include "features/promotions/adverts/IronSourceManager.h"

namespace game {

std::optional<RewardDef> BonusVideo::drawReward() {
    const EventDef* flow = Singleton::eventManager().flowEvent();
    return PostGameVideoAdConfigVO::get()->getReward(flow ? flow->defaultConfigId : "common");
}

void BonusVideo::play(const RewardDef& reward, rt::Action watched, rt::Action rewardSeen) {
    auto paid = [reward, watched = std::move(watched), rewardSeen = std::move(rewardSeen)]() mutable {
        watched();
        RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
        rewards.showPopup(rewards.claimRewards({reward}, ZONE, Tracking::Off),  // playVideo reports it
                          {.onClose = std::move(rewardSeen)});
    };
    Singleton::adVideoManager().playVideo(std::move(paid), ZONE, reward.name, int(reward.amount));
}

}  // namespace game
