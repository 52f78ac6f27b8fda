// How far friends have come: the players who own the ids that are asked for, and ten of the townsfolk, who
// rest at their levels.
#include "data/formats/Md5.h"
#include "server/services/Copies.h"
#include "server/services/Profiles.h"

namespace server {
namespace {

struct Progress {
    int level = 0;
    bool subscribes = false;
    Value scores = Value::object();
};

// The townsfolk play as well as most: between one star and a little over three.
int scoreOf(const std::string& friendId, int level) {
    constexpr int LOWEST = 4000, STEP = 50, STEPS = 340;
    const std::string digits = rt::md5(friendId + ":" + std::to_string(level)).substr(0, 8);
    return LOWEST + int(std::stoul(digits, nullptr, 16) % STEPS) * STEP;
}

std::optional<Progress> progressOf(Call& call, const std::string& friendId) {
    const Value& townsfolk = call.content.document("townsfolk")["friends"];
    for (const Value& one : townsfolk.elements()) {
        if (one["id"] != friendId) continue;
        Progress progress{.level = one["level"].toInt()};
        for (int level = 1; level < progress.level; ++level)
            progress.scores.set(std::to_string(level), scoreOf(friendId, level));
        return progress;
    }
    const std::string player = call.playerKnownAs(std::string(NETWORK) + friendId);
    if (player.empty()) return {};
    const Value state = call[STATES].get(player);
    const Value end = call[PROFILES].get(player)["d"]["subscriptionEndTime"];
    Progress progress{.level = std::max(1, state["maxLevel"].toInt()),
                      .subscribes = end.toInt64() > call.now};
    for (const auto& [level, record] : state["levels"].members())
        if (record["score"].toInt() > 0) progress.scores.set(level, record["score"].toInt());
    return progress;
}

const Operation MAP_DATA("GetFriendsMapDataOp", [](Call& call) {
    Value found = Value::array();
    for (const Value& id : call.list("friends"))
        if (const auto progress = progressOf(call, id.toString()))
            found.add(Value::object(
                {{"i", id}, {"s", progress->scores}, {"l", progress->level}, {"vip", progress->subscribes}}));
    return Value().set("f", found);
});

const Operation LEVEL_DATA("GetFriendsLevelDataOp", [](Call& call) {
    Value found = Value::array();
    const std::string level = call.text("level");
    for (const Value& id : call.list("friends"))
        if (const auto progress = progressOf(call, id.toString()); progress && progress->scores.has(level))
            found.add(Value::object({{"id", id}, {"score", progress->scores[level]}}));
    return Value().set("friends", found);
});

}  // namespace
}  // namespace server
