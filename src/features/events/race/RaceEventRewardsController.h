#pragma once
#include "features/events/race/RaceConfig.h"
#include "features/rewards/RewardDef.h"

namespace game {

// The prizes of a race, by its place and the races won in a row before it.
class RaceEventRewardsController {
public:
    static constexpr std::string_view PRIZE =
        "race/prize";  // its key among the UnseenPrizes until it is shown
    static constexpr std::string_view RACE_EVENT_SENDER = "RACE_EVENT";

    explicit RaceEventRewardsController(
        std::vector<RaceEventStreakRewardsVO> rewards = RaceEventRewardsConfigVO::get()->rewards)
        : _rewards(std::move(rewards)) {}

    Rewards getRewards(int streak, int place) const;  // 0 is first; as this player would get them now
    // Pays the race that the player is in. The caller must end that race in the same frame: then one save
    // holds both, and the prize can be neither lost nor paid twice.
    void payRace(int place) const;

private:
    std::vector<RaceEventStreakRewardsVO> _rewards;
};

}  // namespace game
