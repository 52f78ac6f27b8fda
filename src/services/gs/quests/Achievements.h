// A tree of tasks, defined under "achievements" in the configuration. When the player has completed a task,
// the game calls `unlockAchievement`. The player can then collect the task, which gives a key and makes the
// tasks below it available. Five keys open a charged chest.
//
// Every change is an operation "_ua", which is sent to the backend. Only protocol 1 has such operations, so
// under protocol 2 the tasks can only be read, and every change throws an APIError. Under protocol 1,
// the descriptor that is passed to GS::init must name the class that carries out the operation:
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

    // These return the task or the reward. If it is not available yet, they return null and change nothing.
    rt::Value unlockAchievement(std::string_view id);
    rt::Value collectAchievement(std::string_view id);
    rt::Value openChest(Chest);

    void clearAchievements();
    int keys() const;

    // Unlocks the tasks that the player has completed in other games, as the server reports. The callback
    // gets the server's list of {id, completed}.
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
