// The rewarder's part in the goals of live events.
#include "features/events/EventDef.h"
#include "features/rewards/RewardGeneralSystem.h"
#include "features/rewards/RewardPopupClasses.h"
#include "features/rewards/RewardScreenEffect.h"
#include "features/rewards/Rewarder.h"

namespace game::Rewarder {

void calculateEventRewards(const EventDef& event, const EventGoalDef& goal, GoalShow show,
                           Tracking tracking) {
    constexpr double SECONDS_A_REVEAL = 6;
    const Rewards rewards = goal.rewards;  // a grant may set the events up anew
    RewardOccasion occasion{event.id, goal.id};
    Rewards accepted;
    for (std::size_t i = 0; i < rewards.size(); ++i) {
        if (!event.rewardConditionMet(rewards[i])) continue;
        if (show == GoalShow::Chest && accepted.empty())
            RewardScreenEffect::startRewardAfter(SECONDS_A_REVEAL * double(i), event, goal);
        accepted.push_back(rewards[i]);
    }
    for (const RewardDef& reward : accepted) {
        if (show == GoalShow::Popups && !canBeShown(reward)) continue;
        const bool isPack = reward.type == REWARD_STICKER_PACK;
        if (isPack)
            occasion.rolledStickers =
                Singleton::rewardGeneralSystem().claimRewards({reward}, occasion.eventId, tracking);
        const RewardDef granted = isPack ? reward : claimReward(reward, occasion.eventId, tracking);
        if (show != GoalShow::Popups || granted.empty()) continue;
        if (const auto popup = makeRewardPopup(granted, occasion)) popup->pushToQueue();
    }
}

void showDelayedRewardsPopup(const EventDef& event, const EventGoalDef& goal) {
    RewardScreenEffect::startReward(event, goal.id, &goal);
}

}  // namespace game::Rewarder
