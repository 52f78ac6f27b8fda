// The progress of friends: the players who own the requested ids, and ten of the townsfolk, who stay at their
// levels.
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

// From 4000 to 20,950 points in every level. In a typical one, that is from about one star to three.
int scoreOf(const std::string& friendId, int level) {
    constexpr int LOWEST = 4000, STEP = 50, STEPS = 340;
    const std::string digits = rt::md5(friendId + ":" + std::to_string(level)).substr(0, 8);
    return LOWEST + int(std::stoul(digits, nullptr, 16) % STEPS) * STEP;
}

// The friends' progress for one request. It is read from the copies of their states. Players could make those
// large on purpose, so one request reads at most MOST_READ bytes.
class Asked {
public:
    explicit Asked(Call& call) : _call(call) {}
    std::optional<Progress> progressOf(const std::string& friendId);

private:
    static constexpr std::size_t MOST_READ = 4 * LARGEST_BODY;

    Call& _call;
    std::size_t _read = 0;
};

std::optional<Progress> Asked::progressOf(const std::string& friendId) {
    const Value& townsfolk = _call.content.document("townsfolk")["friends"];
    for (const Value& one : townsfolk.elements()) {
        if (one["id"] != friendId) continue;
        Progress progress{.level = one["level"].toInt()};
        for (int level = 1; level < progress.level; ++level)
            progress.scores.set(std::to_string(level), scoreOf(friendId, level));
        return progress;
    }
    const std::string player = _call.playerKnownAs(std::string(NETWORK) + friendId);
    const std::size_t size = _call[STATES].sizeOf(player);
    if (player.empty() || _read + size > MOST_READ) return {};
    _read += size;
    const Value state = _call[STATES].get(player);
    const Value end = _call[PROFILES].get(player)["d"]["subscriptionEndTime"];
    Progress progress{.level = std::max(1, state["maxLevel"].toInt()),
                      .subscribes = end.toInt64() > _call.now};
    for (const auto& [level, record] : state["levels"].members())
        if (record["score"].toInt() > 0) progress.scores.set(level, record["score"].toInt());
    return progress;
}

const Operation MAP_DATA("GetFriendsMapDataOp", [](Call& call) {
    Value found = Value::array();
    Asked asked(call);
    for (const Value& id : call.list("friends"))
        if (const auto progress = asked.progressOf(id.toString()))
            found.add(Value::object(
                {{"i", id}, {"s", progress->scores}, {"l", progress->level}, {"vip", progress->subscribes}}));
    return Value().set("f", found);
});

const Operation LEVEL_DATA("GetFriendsLevelDataOp", [](Call& call) {
    Value found = Value::array();
    const std::string level = call.text("level");
    Asked asked(call);
    for (const Value& id : call.list("friends"))
        if (const auto progress = asked.progressOf(id.toString()); progress && progress->scores.has(level))
            found.add(Value::object({{"id", id}, {"score", progress->scores[level]}}));
    return Value().set("friends", found);
});

}  // namespace
}  // namespace server
