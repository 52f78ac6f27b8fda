// Merges the records of live events when two copies of a player's state are merged.
#include "features/events/UserEventProgressVO.h"
#include "services/player/SavedMembers.h"
#include "services/player/StateRecovery.h"

#include <tuple>

namespace game {
namespace {

using rt::Value;
using Progress = UserEventProgressVO;

auto placeOf(const Progress& it) {
    return std::tuple(it.completed, it.currentRoundIndex, it.totalResets, it.currentProgress,
                      it.claimedGoals.size(), it.count, it.collectionScore, it.tvtScore, it.pvpScore);
}

// Takes the copy with more progress, and adds the goals that are reached or paid only in the other copy.
Progress furtherOf(const StateRecovery::Copies& copies) {
    const Progress own = Progress::from(copies.own), offered = Progress::from(copies.offered);
    const Progress all = Progress::from(StateRecovery::further(copies));
    Progress merged = placeOf(own) > placeOf(offered) ? own : offered;
    merged.claimedGoals = all.claimedGoals;
    merged.noRepetableClaimedGoals = all.noRepetableClaimedGoals;
    merged.shownPopups = all.shownPopups;
    merged.newEvent = all.newEvent;
    merged.eventShowed = all.eventShowed;
    merged.collectionScore = all.collectionScore;
    merged.pvpScore = all.pvpScore;
    merged.tvtScore = all.tvtScore;
    // Merges the lists if they contain ids. In a streak, they contain an empty object for each win instead.
    if (!merged.completedGoals.empty() && merged.completedGoals[0].isText())
        merged.completedGoals = all.completedGoals;
    merged.keys = Progress::from(StateRecovery::earned(copies)).keys;
    merged.levelIdPlayed = own.levelIdPlayed;  // that level may still be open on this device

    // The prizes of both copies, except those that one of them has already paid.
    merged.prizes = offered.prizes;
    for (const auto& [goal, prize] : own.prizes) merged.prizes[goal] = prize;
    for (const std::string& goal : merged.claimedGoals) merged.prizes.erase(goal);
    return merged;
}

Value merge(const StateRecovery::Copies& copies) {
    Value merged = copies.offered.isObject() ? copies.offered : Value::object();
    for (const auto& [id, own] : copies.own.members())
        merged.set(id, merged.has(id) ? furtherOf(copies[id]).toJSONObject() : own);
    return merged;
}

const StateRecovery::Rule EVENTS{"events", merge};
const SavedMembers MEMBERS{"events",
                           {{"*", Take::ByRule},
                            {"*.territoryTime", Take::ByRule, When::Noted},
                            {"*.questBoostEndTime", Take::ByRule, When::Noted},
                            {"*.pvpUpdatedFakeUsers", Take::ByRule, When::Noted}}};
const SavedMembers BESIDE_THEM{"", {{"eventQuests", Take::Further}, {"lootPool_progress_*", Take::Further}}};

}  // namespace
}  // namespace game
