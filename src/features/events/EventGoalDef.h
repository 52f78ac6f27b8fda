#pragma once
#include "data/Record.h"
#include "features/rewards/Rewards.h"

namespace game {

// A node, a step, a milestone or a day of a live event, with what reaching it pays.
struct EventGoalDef {
    std::string id;
    int amount = -1;  // in the event's own measure
    int level = 0;
    int currencyAmount = 1;  // the keys that one play costs
    double startTime = -1, endTime = -1;
    std::vector<RewardDef> rewards, cachedRewards;
    std::vector<RewardDef> written;  // before `rewards` were fitted to what the player can be given

    // Each "pool_item" among its rewards takes the pool's first entry; the last one is never used up.
    static EventGoalDef from(const rt::Value& entry, std::vector<rt::Value>* lootPool = nullptr);
};

void fromValue(const rt::Value& entry, EventGoalDef&);
rt::Value toValue(const EventGoalDef&);

// A player who may not have unlimited boosters yet gets a few of the plain one instead.
RewardDef withoutLockedUnlimitedBooster(RewardDef);
void replaceLockedUnlimitedBoosters(std::vector<EventGoalDef>&);

}  // namespace game
