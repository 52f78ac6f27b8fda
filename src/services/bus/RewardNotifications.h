#pragma once
#include "services/bus/NotificationType.h"

namespace game {
class RewardElement;
struct AboutEvent;
struct ExtraRewardOffer;
}  // namespace game

namespace game::NotificationType {

constexpr rt::Message<rt::Weak<RewardElement>> CLAIM_REWARD{"claimReward"};
constexpr rt::Message<AboutEvent> REWARD_CALCULATED{"rewardsCalculated"};
constexpr rt::Message<ExtraRewardOffer> CALCULATE_PURCHASABLE_EXTRA_REWARD{"calculatePurchasableExtraReward"};
constexpr rt::Message<ExtraRewardOffer> CALCULATE_ADVERTISEMENT_EXTRA_REWARD{
    "calculateAdvertisementExtraReward"};
constexpr rt::Message<> START_BOUNCE_REWARDS{"startBounceRewards"};
constexpr rt::Message<> REWARDS_BOUNCE_FINISH{"rewardsBounceFinish"};
constexpr rt::Message<> REWARD_ANIMATION_FINISHED{"rewardAnimationFinished"};
constexpr rt::Message<> CLOSE_REWARD_POPUP{"closeRewardPopup"};

}  // namespace game::NotificationType
