// Rewards.
#pragma once
#include "services/bus/NotificationType.h"

namespace game {
class RewardElement;
struct ExtraRewardOffer;
}  // namespace game

namespace game::NotificationType {

constexpr rt::Message<rt::Weak<RewardElement>> CLAIM_REWARD{"claimReward"};
constexpr rt::Message<rt::Value> REWARD_CALCULATED{"rewardsCalculated"};
constexpr rt::Message<ExtraRewardOffer> CALCULATE_PURCHASABLE_EXTRA_REWARD{"calculatePurchasableExtraReward"};
constexpr rt::Message<ExtraRewardOffer> CALCULATE_ADVERTISEMENT_EXTRA_REWARD{
    "calculateAdvertisementExtraReward"};
constexpr rt::Message<rt::Value> START_BOUNCE_REWARDS{"startBounceRewards"};
constexpr rt::Message<rt::Value> REWARDS_BOUNCE_FINISH{"rewardsBounceFinish"};
constexpr rt::Message<rt::Value> REWARD_ANIMATION_FINISHED{"rewardAnimationFinished"};
constexpr rt::Message<rt::Value> CLOSE_REWARD_POPUP{"closeRewardPopup"};

}  // namespace game::NotificationType
