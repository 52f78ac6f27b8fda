// Quests that the server defines
//
// The definitions are under "__gs.quests" in the configuration, with requirements in the expression language
// and times as recurrence rules. The records are under "quests" in the player's state. Nothing happens by
// itself: the game runs the checks, activates available quests, and pays out what `getReward` returns.
//
//     LOCKED -> AVAILABLE -> IN_PROGRESS -> (ABLE_TO_COMPLETE ->) COMPLETED -> REWARDS_GRANTED
//                                        -> EXPIRED
//
// Only `resetQuest` restarts a quest. A cross-promotion quest depends on the player's state in another game,
// which the server fetches. A quest whose definition is faulty is logged and skipped.
//
// The game's own quest log is also saved under "quests" in the player's state, and this service would delete
// it. So the two cannot share one player's state. The service is built only on request, by
// `GS::questManager()`.
#pragma once
#include "services/gs/core/SystemServices.h"
#include "services/gs/expr/EngineParser.h"
#include "services/gs/live/Configuration.h"
#include "services/gs/net/AsyncOpManager.h"
#include "services/gs/state/StateManager.h"

namespace game::gs {

namespace QuestState {
constexpr std::string_view STATE_STR = "state";
enum : int { LOCKED, AVAILABLE, IN_PROGRESS, ABLE_TO_COMPLETE, COMPLETED, REWARDS_GRANTED, EXPIRED };
}  // namespace QuestState

struct QuestEvent {
    static constexpr rt::Message<QuestEvent> QUEST_STATE_CHANGED{"QuestStateChanged"};
    // Sent with the ids of the quests whose rewards may be claimed again.
    static constexpr rt::Message<QuestEvent> REWARDS_CONFIG_CHANGE{"RewardsConfigChange"};
    static constexpr rt::Message<QuestEvent> QUEST_REMOVED{"QuestRemoved"};  // {id, quest}

    rt::Value result;
};

class DefaultQuestManager : public rt::EventDispatcher, public Lifecycle, private Persistable {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.quests.QuestManager";
    static constexpr std::string_view TIMEZONE = "America/Los_Angeles";  // the zone of the times in all rules
    using Id = const std::string&;

    DefaultQuestManager(SystemServices&, Configuration&, StateManager&, Parser&, AsyncOpManager&,
                        Environment&, Persistence&);

    bool activateQuest(Id);  // a cross-promotion quest begins after the server's response

    void runChecks();
    void runUnlockRequirementsCheck();
    void runCompletionRequirementsCheck();
    void runExpireRequirementsCheck();
    void runRevertCompletionCheck();

    // These return null if there is no such quest.
    rt::Value getQuestConfig(Id) const;
    rt::Value getQuestState(Id) const;
    rt::Value getQuestStates(int state) const;  // id -> record
    rt::Value getReward(Id);                    // key -> {type, amount, data}; works only once
    rt::Value getProgress(Id) const;            // requirement -> {progress from 0 to 100, label}

    void resetQuest(Id);
    bool completeManualQuest(Id);
    bool forceComplete(Id);
    bool isCompleted(Id) const;
    double getTimeToExpiration(Id) const;  // in ms; -1 if the quest has no variable "expiresAt"
    void removeRecurrenceCacheEntry(Id);   // call it when the quest's rule has changed

    void onStartup() override;
    void update();  // sends the records if they have changed

    bool isDirty = false;
    rt::Value SessionStore = nullptr;  // set by the game; requirements can read it as "session"

protected:
    void build() override;

private:
    using Value = rt::Value;
    enum class Force { No, Yes };
    enum class OldValues { Go, Stay };

    std::string_view defaultKey() const override { return "com.vantor.gs.quests.DefaultQuestManager"; }
    int persistableVersion() const override { return 1; }
    void recover(std::string_view, int storedVersion, const Value& blob) override;
    Value persist(std::string_view) override;

    const Value& quests() const;
    void write(Value::Keys belowQuests, Value);
    std::optional<int> stateOf(Id) const;
    bool changeState(Id, int state, Force = Force::No);
    void check(int state, const std::function<void(Id)>& visit);
    void expire(Id);
    void resetQuestInternal(Id);

    // ---- QuestRequirements.cpp ----
    static bool unlessFaulty(Id, const std::function<void()>& work);
    bool checkUnlockedRequirements(Id, const Value& globalData);
    bool isInWindow(Id, const Value& rule);
    bool checkCompletionRequirements(Id, const Value& globalData);
    Value getCompletionUState(Id) const;
    bool holdsWithVariables(Id, std::string_view variables, const Value& requirement,
                            const Value& globalData);
    bool ParseAndEvalReq(const Value& requirement, const Value& globalData, Value& localData) const;
    void evalLocals(Id, std::string_view variables, Value globalData, OldValues = OldValues::Go);
    std::optional<double> progressOf(Id, const Value& requirement) const;

    // ---- the configuration ----
    void copyConfiguration() { _questConfig = _configuration.data()["__gs"]["quests"]; }
    void admit(Id);
    void reconfigureQuests();
    void removeUnconfiguredQuests();
    void reconfigureQuestInProgress(Id);
    void reconfigureXpromoQuest(Id);

    // ---- other games ----
    std::string otherGameOf(Id) const;  // empty for a quest of this game
    void xPromoUserStateOp(const std::string& gameId, std::function<void(bool success)>);
    void updateXpromoUserStates();

    SystemServices& _system;
    Configuration& _configuration;
    StateManager& _state;
    Parser& _parser;
    AsyncOpManager& _operations;
    Persistence& _persistence;
    const int _version;  // the version of the state's protocol

    Value _questConfig;
    Value _quests;  // only in protocol 1: the records, which `update` sends as a whole
    Value _xPromoUserStates = Value::object();
    Value _questRecurrenceCache = Value::object();  // id -> {dates in ms, duration as text}
    PersistenceHandle _handle;
};
using QuestManager = DefaultQuestManager;

}  // namespace game::gs
