#include "services/gs/quests/Achievements.h"

#include "data/formats/Json.h"
#include "services/gs/core/Logger.h"

#include <algorithm>
#include <cmath>

namespace game::gs {
namespace {

using rt::Value;

constexpr Logger LOG = getLogger("com.vantor.gs.achievements.DefaultAchievements");
const Injectable<DefaultAchievements, AsyncOpManager, StateManager, Configuration> CLASS{LOG.name()};

struct UpdateAchievementsOp : SyncOp {
    void execute(Value& state, const Value& params, SyncOpServices&) override {
        Value record = state["achievements"];
        const auto raise = [&](std::string_view key, std::int64_t by) {
            record.set(key, record[key].toInt() + by);
        };
        const auto note = [&](std::string_view list) {
            const Value& id = params["achievement"]["id"];
            if (id.isNothing()) throw APIError("An achievement has no id");
            record.set(list, Value(record[list]).add(id.toString()));
        };

        const Value& action = params["action"];
        if (action == "unlock") {
            note("unlocked");
        } else if (action == "collect") {
            note("collected");
            raise("keysEarned", 1);
        } else if (action == "openChest") {
            raise("chestIndex", 1);
            if (params["charged"].toBool()) raise("keysUsed", Achievements::KEYS_FOR_A_CHEST);
        } else if (action == "clear") {
            record = Value();
        } else {
            throw APIError("Unknown action: %s", action);
        }
        state.set("achievements", record);
    }
};
const OpClasses<SyncOp>::Entry UPDATE_ACHIEVEMENTS{"com.vantor.gs.achievements.UpdateAchievementsOp",
                                                   [] { return std::make_unique<UpdateAchievementsOp>(); }};

double placeOf(const Value& task) {
    const double place = task["sortingId"].toDouble();
    return std::isnan(place) ? 0 : place;
}

}  // namespace

DefaultAchievements::Status DefaultAchievements::statusOf(std::string_view id) const {
    const auto isAmong = [&](std::string_view list) {
        return std::ranges::count(record()[list].elements(), Value(id)) > 0;
    };
    return isAmong("collected") ? Status::Collected : isAmong("unlocked") ? Status::Unlocked : Status::Locked;
}

bool DefaultAchievements::isAvailable(std::string_view id, Status status) const {
    const Value& parent = tasks()[id]["parentId"];
    if (parent.isNothing() || statusOf(id) != status) return false;
    return parent == "none" || statusOf(parent.toString()) == Status::Collected;
}

Value DefaultAchievements::fetchAchievements() const {
    Value unlocked = Value::array(), locked = Value::array();
    for (const Value& entry : record()["unlocked"].elements()) {
        const std::string id = entry.toString();
        if (statusOf(id) != Status::Collected) unlocked.add(tasks().has(id) ? tasks()[id] : nullptr);
    }
    std::multimap<double, Value> byPlace;
    for (const auto& [id, task] : tasks().members())
        if (isAvailable(id, Status::Locked)) byPlace.emplace(placeOf(task), task);
    for (const auto& [place, task] : byPlace) locked.add(task);
    if (locked.size() > LOCKED_TASKS_SHOWN) locked.truncate(LOCKED_TASKS_SHOWN);
    return Value::object({{"locked", locked}, {"unlocked", unlocked}});
}

Value DefaultAchievements::unlockAchievement(std::string_view id) {
    return advance(id, Status::Locked, "unlock");
}

Value DefaultAchievements::collectAchievement(std::string_view id) {
    return advance(id, Status::Unlocked, "collect");
}

Value DefaultAchievements::advance(std::string_view id, Status from, std::string_view action) {
    if (!isAvailable(id, from)) return nullptr;
    const Value task = tasks()[id];
    syncOp(Value::object({{"action", action}, {"achievement", task}}));
    return task;
}

Value DefaultAchievements::openChest(Chest chest) {
    const Value rewards = _configuration.data()["achievements"]["rewards"];
    const int count = int(rewards.elements().size());
    const bool charged = chest == Chest::Charged;
    if (count == 0 || (charged && keys() < KEYS_FOR_A_CHEST)) return nullptr;
    const Value& reward = rewards[std::clamp(record()["chestIndex"].toInt(), 0, count - 1)];
    syncOp(Value::object(
        {{"action", "openChest"}, {"reward", reward}, {"charged", charged}, {"numRewards", count}}));
    return reward;
}

void DefaultAchievements::clearAchievements() {
    syncOp(Value::object({{"action", "clear"}}));
}

int DefaultAchievements::keys() const {
    return int(std::int64_t(record()["keysEarned"].toInt()) - record()["keysUsed"].toInt());
}

void DefaultAchievements::syncOp(const Value& params) {
    LOG.debug("syncOp(%s, %s)", "_ua", rt::toJson(params));
    _state.syncOp("_ua", params);
}

void DefaultAchievements::checkCrossPromoAchievements(std::function<void(const Value&)> callback) {
    Value candidates = Value::array();
    for (const auto& [id, task] : tasks().members())
        if (task["type"] == "xpromo" && isAvailable(id, Status::Locked)) candidates.add(task);
    const Value params = Value::object({{"achievements", candidates}});
    LOG.debug("asyncOp(%s, %s)", "_xa", rt::toJson(params));
    _operations.asyncOp("_xa", params, guarded([this, callback](const Value& answer) {
                            const Value& verdicts = answer["r"]["achievements"];
                            for (const Value& verdict : verdicts.elements())
                                if (verdict["completed"].toBool())
                                    unlockAchievement(verdict["id"].toString());
                            if (callback) callback(verdicts.isArray() ? verdicts : Value::array());
                        }));
}

}  // namespace game::gs
