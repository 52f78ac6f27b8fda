// A tree of tasks under "achievements" of the configuration. A task is available once its parent is
// collected; it is then unlocked, and collected for a key, and five keys open a charged chest.
//
// Every change is the journaled operation "_ua", so protocol 2 can only read, and throws an APIError for the
// rest. A descriptor of protocol 1 says what the operation does; for our rules it has
//
//     "syncOps": {"_ua": {"class": "com.vantor.gs.achievements.UpdateAchievementsOp"}}
#pragma once
#include "services/gs/live/Configuration.h"
#include "services/gs/net/AsyncOpManager.h"
#include "services/gs/state/StateManager.h"

namespace game::gs {

class DefaultAchievements : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.achievements.Achievements";
    static constexpr int KEYS_FOR_A_CHEST = 5, LOCKED_TASKS_SHOWN = 5;
    enum class Chest { Uncharged, Charged };

    DefaultAchievements(AsyncOpManager& operations, StateManager& state, Configuration& configuration)
        : _operations(operations), _state(state), _configuration(configuration) {}

    rt::Value fetchAchievements() const;  // {locked: [task], unlocked: [task]}

    // These return the task or the reward, or null, without any change, if it is not available yet.
    rt::Value unlockAchievement(std::string_view id);
    rt::Value collectAchievement(std::string_view id);
    rt::Value openChest(Chest);

    void clearAchievements();
    int keys() const;

    // Unlocks what the server finds done in other games. The callback gets its list of {id, completed}.
    void checkCrossPromoAchievements(std::function<void(const rt::Value&)> callback);

private:
    enum class Status { Locked, Unlocked, Collected };

    const rt::Value& tasks() const { return _configuration.data()["achievements"]["tasks"]; }
    const rt::Value& record() const { return _state.userState()["achievements"]; }
    Status statusOf(std::string_view id) const;
    bool isAvailable(std::string_view id, Status) const;
    rt::Value advance(std::string_view id, Status from, std::string_view action);
    void syncOp(const rt::Value& params);

    AsyncOpManager& _operations;
    StateManager& _state;
    Configuration& _configuration;
};
using Achievements = DefaultAchievements;

}  // namespace game::gs
