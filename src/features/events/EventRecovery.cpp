// Live events, when two copies of a player become one.
#include "features/events/UserEventProgressVO.h"
#include "services/player/StateRecovery.h"

#include <tuple>

namespace game {
namespace {

using rt::Value;

auto placeOf(const Value& event) {
    return std::tuple(
        event["completed"].toBool(), event["currentRoundIndex"].toInt(), event["totalResets"].toInt(),
        event["currentProgress"].toDouble(), event["claimedGoals"].size(), event["count"].toDouble(),
        event["collectionScore"].toDouble(), event["tvtScore"].toDouble(), event["pvpScore"].toDouble());
}

// What either copy has noted, and neither has paid.
Value owedIn(const StateRecovery::Copies& copies, const Value& claimedGoals) {
    Value owed = copies.offered["prizes"].isObject() ? copies.offered["prizes"] : Value::object();
    for (const auto& [goal, prize] : copies.own["prizes"].members()) owed.set(goal, prize);
    for (const Value& goal : claimedGoals.elements()) owed.remove(goal.text());
    return owed;
}

// The record that is further, and of the other one all goals that it has reached or been paid for.
Value furtherOf(const StateRecovery::Copies& copies) {
    const auto& [own, offered, common] = copies;
    const Value all = StateRecovery::further(copies);
    Value merged = placeOf(own) > placeOf(offered) ? own : offered;
    for (const char* member : {"claimedGoals", "noRepetableClaimedGoals", "shownPopups", "newEvent",
                               "eventShowed", "collectionScore", "pvpScore", "tvtScore"})
        merged.set(member, all[member]);
    if (!merged["completedGoals"].empty() && merged["completedGoals"][0].isText())
        merged.set("completedGoals", all["completedGoals"]);  // else it counts wins
    if (own.has("prizes") || offered.has("prizes"))
        merged.set("prizes", owedIn(copies, merged["claimedGoals"]));
    return merged.set("keys", StateRecovery::earned(copies["keys"]))
        .set("levelIdPlayed", own["levelIdPlayed"]);  // a level may be open
}

Value merge(const StateRecovery::Copies& copies) {
    Value merged = copies.offered.isObject() ? copies.offered : Value::object();
    for (const auto& [id, own] : copies.own.members())
        merged.set(id, merged.has(id) ? furtherOf(copies[id]) : own);
    return merged;
}

const StateRecovery::Rule EVENTS{"events", merge};

}  // namespace
}  // namespace game
