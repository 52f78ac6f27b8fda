#include "features/events/race/RaceEventRewardsController.h"

#include "features/events/race/RaceEventPersistence.h"
#include "features/events/race/RaceEventTracking.h"
#include "features/rewards/Rewards.h"
#include "features/rewards/UnseenPrizes.h"

namespace game {
namespace {

constexpr std::string_view CLAIM = "race/";  // followed by the race's start time
constexpr double CLAIMS_KEPT = 90.0 * 86'400'000;

// Keeps the list of claims short, as there are several races a day.
void forgetOldRaces() {
    Singleton::rewardGeneralSystem().forgetClaims([](std::string_view key) {
        return key.starts_with(CLAIM) &&
               rt::Value(key.substr(CLAIM.size())).toDouble() < double(rt::now()) - CLAIMS_KEPT;
    });
}

}  // namespace

Rewards RaceEventRewardsController::getRewards(int streak, int place) const {
    const auto entry = std::ranges::find_if(_rewards, [streak](const RaceEventStreakRewardsVO& rewards) {
        return rewards.minStreak <= streak && (rewards.maxStreak == -1 || streak <= rewards.maxStreak);
    });
    if (entry == _rewards.end()) return {};
    const auto written = entry->byPositions.find(std::to_string(place + 1));
    if (written == entry->byPositions.end()) return {};

    Rewards valid;
    for (const rt::Value& reward : written->second.elements())
        if (const auto prize = Singleton::rewardGeneralSystem().validateRewardFromRewardDef(
                RewardDef::fromJSONObject(reward).convertToFull(), RACE_EVENT_SENDER))
            valid.push_back(*prize);
    return valid;
}

void RaceEventRewardsController::payRace(int place) const {
    const RaceEventPersistence& race = RaceEventPersistence::getInstance();
    if (!race.isRoundActive()) return;
    forgetOldRaces();
    const auto start = std::int64_t(race.getRaceRoundInfo().startTime);
    const auto granted = Singleton::rewardGeneralSystem().claim(std::string(CLAIM) + std::to_string(start),
                                                                getRewards(race.getUserWinStreak(), place),
                                                                RACE_EVENT_SENDER, Tracking::Off);
    if (!granted) return;
    RaceEventTracking().trackRewards(*granted, place);
    UnseenPrizes::add({std::string(PRIZE), "race_event_title", "", *granted});
}

}  // namespace game
