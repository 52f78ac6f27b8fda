#pragma once
#include "features/events/race/RaceConfig.h"
#include "features/rewards/RewardDef.h"

namespace game {

// The prizes of a race, by its place and the races won in a row before it.
class RaceEventRewardsController {
public:
    static constexpr std::string_view PRIZE =
        "race/prize";  // among the unseen ones, until a popup has shown it
    static constexpr std::string_view RACE_EVENT_SENDER = "RACE_EVENT";

    explicit RaceEventRewardsController(
        std::vector<RaceEventStreakRewardsVO> rewards = RaceEventRewardsConfigVO::get()->rewards)
        : _rewards(std::move(rewards)) {}

    Rewards getRewards(int streak, int place) const;  // 0 is first; as this player would get them now
    // Pays the race that the player is in. Whoever calls it ends that race in the same turn: one save holds
    // both, so neither comes without the other, or twice.
    void payRace(int place) const;

private:
    std::vector<RaceEventStreakRewardsVO> _rewards;
};

}  // namespace game
