#include "features/events/race/RaceEventRewardsController.h"

#include "features/rewards/Rewards.h"

namespace game {

Rewards RaceEventRewardsController::getRewards(int streak, int place) const {
    const auto entry = std::ranges::find_if(_rewards, [streak](const RaceEventStreakRewardsVO& rewards) {
        return rewards.minStreak <= streak && (rewards.maxStreak == -1 || streak <= rewards.maxStreak);
    });
    if (entry == _rewards.end()) return {};
    const auto written = entry->byPositions.find(std::to_string(place + 1));
    if (written == entry->byPositions.end()) return {};

    Rewards valid;
    for (const rt::Value& reward : written->second.elements())
        if (auto prize = Singleton::rewardGeneralSystem().validateRewardFromObject(reward, RACE_EVENT_SENDER))
            valid.push_back(prize->convertToFull());
    return valid;
}

Rewards RaceEventRewardsController::claimRewards(const Rewards& rewards) {
    Rewards granted = Singleton::rewardGeneralSystem().claimRewardsWithStickerPack(rewards, RACE_EVENT_SENDER,
                                                                                   Tracking::Off);
    std::erase_if(granted, &RewardDef::empty);
    return granted;
}

}  // namespace game
