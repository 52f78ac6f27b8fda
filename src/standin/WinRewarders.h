// Features that will pay for wins, or speak up round a level. So far none of them is on.
#pragma once
#include "data/Value.h"
#include "runtime/core/Object.h"

#include <algorithm>
#include <vector>

namespace game {

struct EventDef;

class UnlimitedBoosterManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "UnlimitedBoosterManager";
    bool isActive(std::string_view boosterName) const { return std::ranges::count(running, boosterName) > 0; }

    std::vector<std::string> running;  // for a test
};

class EventRewardManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "EventRewardManager";
    void showReward(const EventDef&) {}
    std::vector<rt::Value> awardUnclaimedMilestonesRewards(std::string_view /*eventId*/) { return {}; }
    void showDelayedRewardsPopup(std::string_view /*eventId*/, const rt::Value& /*milestone*/) {}
};

class CriteriaManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "CriteriaManager";
    // The extra data of the rule that passes; absent if none does.
    rt::Value isValidCriteria(std::string_view /*objectType*/, std::string_view /*key*/) const { return {}; }
};

}  // namespace game
