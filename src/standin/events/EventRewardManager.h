#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

#include <vector>

namespace game {

struct EventDef;

// No event has a prize.
class EventRewardManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EventRewardManager";
    void showReward(const EventDef&) {}
    std::vector<rt::Value> awardUnclaimedMilestonesRewards(std::string_view /*eventId*/) { return {}; }
    void showDelayedRewardsPopup(std::string_view /*eventId*/, const rt::Value& /*milestone*/) {}
};

}  // namespace game
