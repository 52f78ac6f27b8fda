// STAND-IN
#pragma once
#include "data/Value.h"
#include "features/rewards/Rewards.h"
#include "runtime/core/Object.h"
#include "services/Singleton.h"

#include <map>
#include <vector>

namespace game {

struct EventDef;

// No event has a prize.
class EventRewardManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EventRewardManager";
    void showReward(const EventDef&) {}
    std::vector<rt::Value> awardUnclaimedMilestonesRewards(std::string_view eventId) {
        return std::exchange(unclaimed[std::string(eventId)], {});
    }
    void showDelayedRewardsPopup(std::string_view /*eventId*/, const rt::Value& milestone) {
        Singleton::rewardGeneralSystem().showPopup({parseGSReward(milestone)});
    }

    struct FinalResult {
        Rewards rewards;
        int rank = 0, score = 0;  // the winner's rank is 0
    };
    std::optional<FinalResult> finalResultOf(std::string_view /*eventId*/) const { return finalResult; }
    // The one key under which an event's final prize is claimed, by whoever offers it.
    static std::string finalClaimOf(const std::string& eventId) { return "event/" + eventId + "/final"; }

    std::optional<FinalResult> finalResult;                   // for a test
    std::map<std::string, std::vector<rt::Value>> unclaimed;  // by event; for a test
};

}  // namespace game
