#pragma once
#include "features/events/race/RaceConfig.h"
#include "features/rewards/RewardDef.h"

namespace game {

// The prizes of a race. They depend on the place, and on the number of races won in a row before it.
class RaceEventRewardsController {
public:
    static constexpr std::string_view PRIZE = "race/prize";  // key in UnseenPrizes until the prize is shown
    static constexpr std::string_view RACE_EVENT_SENDER = "RACE_EVENT";

    explicit RaceEventRewardsController(
        std::vector<RaceEventStreakRewardsVO> rewards = RaceEventRewardsConfigVO::get()->rewards)
        : _rewards(std::move(rewards)) {}

    Rewards getRewards(int streak, int place) const;  // place 0 is the winner's
    // Pays the prize for the current race. The caller must end that race in the same frame, so that both are
    // saved together. Then the prize can neither be lost nor paid twice.
    void payRace(int place) const;

private:
    std::vector<RaceEventStreakRewardsVO> _rewards;
};

}  // namespace game
