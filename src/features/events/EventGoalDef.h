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
    std::vector<RewardDef> written;  // as configured; `rewards` has what this player can receive

    // Replaces each "pool_item" by the pool's first entry. That entry is then removed, unless it is the only
    // one left.
    static EventGoalDef from(const rt::Value& entry, std::vector<rt::Value>* lootPool = nullptr);
};

void fromValue(const rt::Value& entry, EventGoalDef&);
rt::Value toValue(const EventGoalDef&);

// If the player cannot have unlimited boosters yet, returns a few of the plain booster instead.
RewardDef withoutLockedUnlimitedBooster(RewardDef);
void replaceLockedUnlimitedBoosters(std::vector<EventGoalDef>&);

}  // namespace game
