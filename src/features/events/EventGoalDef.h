#pragma once
#include "data/Record.h"
#include "features/rewards/Rewards.h"

namespace game {

// A node, a step, a milestone or a day of a live event, with its rewards.
struct EventGoalDef {
    std::string id;
    int amount = -1;  // in the event's own unit
    int level = 0;
    int currencyAmount = 1;  // the number of keys for one play
    double startTime = -1, endTime = -1;
    std::vector<RewardDef> rewards, cachedRewards;
    std::vector<RewardDef> written;  // unlike `rewards`, not adjusted to the player

    // Each "pool_item" among its rewards takes the pool's first entry; the last one is never used up.
    static EventGoalDef from(const rt::Value& entry, std::vector<rt::Value>* lootPool = nullptr);
};

void fromValue(const rt::Value& entry, EventGoalDef&);
rt::Value toValue(const EventGoalDef&);

// If the player cannot have unlimited boosters yet, returns a few of the plain booster instead.
RewardDef withoutLockedUnlimitedBooster(RewardDef);
void replaceLockedUnlimitedBoosters(std::vector<EventGoalDef>&);

}  // namespace game
