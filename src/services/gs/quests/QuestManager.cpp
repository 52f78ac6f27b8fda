#include "services/gs/quests/QuestManager.h"

#include "data/DataUtils.h"
#include "data/formats/Json.h"
#include "services/gs/core/Logger.h"

#include <ranges>

namespace game::gs {
namespace {

using rt::Value;
using namespace QuestState;

struct Registry {
    using Service = Persistence;
    static constexpr std::string_view SERVICE = "com.vantor.gs.persist.Persistence";
};

constexpr Logger LOG = getLogger("com.vantor.gs.quests.DefaultQuestManager");
const Injectable<DefaultQuestManager, SystemServices, Configuration, StateManager, Parser, AsyncOpManager,
                 Environment, Registry>
    CLASS{LOG.name()};

Value orNull(const Value& value) {
    return value.isAbsent() ? nullptr : value;
}

bool isManual(const Value& definition) {
    return definition["manualcomplete"] == "true" || definition["manualcomplete"] == "True";
}

bool mayFollow(int state, int next) {
    switch (next) {
    case IN_PROGRESS: return state == AVAILABLE || state == ABLE_TO_COMPLETE;
    case COMPLETED: return state == IN_PROGRESS || state == ABLE_TO_COMPLETE;
    case REWARDS_GRANTED: return state == COMPLETED;
    default: return state != next;
    }
}

// Visits a quest and all quests below it, depth first. Where `visit` returns false, it goes no deeper.
void descend(const Value definitions, const std::string& first,
             const std::function<bool(const std::string&)>& visit) {
    for (std::vector<std::string> waiting{first}; !waiting.empty();) {
        const std::string id = std::move(waiting.back());
        waiting.pop_back();
        if (!visit(id)) continue;
        for (const Value& below : std::views::reverse(definitions[id]["subquests"].elements()))
            waiting.push_back(below.toString());
    }
}

// The definition's "source" is a path in the player's state. A reward that the game has saved there replaces
// the defined one. If it still has "value" in place of "amount", this member is renamed, also in the state.
Value rewardOf(const Value& definition, Value& userState) {
    if (definition.isNothing()) throw APIError("A reward is null");
    const std::string source = definition["source"].toString();
    Value kept = source.empty() ? Value() : rt::DataUtils::getProperty(userState, source);
    if (kept.toBool()) {
        if (!kept.has("value")) return kept;
        LOG.warn("Old format in custom reward source was detected: %s", rt::toJson(kept));
        kept.set("amount", kept["value"]).remove("value");
        rt::DataUtils::setProperty(userState, source, kept);
        return kept;
    }
    if (definition.has("value")) LOG.warn("Old format in reward was detected: ");
    return Value::object()
        .set("type", definition["type"])
        .set("amount", definition[definition.has("value") ? "value" : "amount"])
        .set("data", definition["data"].toBool() ? definition["data"] : nullptr);
}

}  // namespace

DefaultQuestManager::DefaultQuestManager(SystemServices& system, Configuration& configuration,
                                         StateManager& state, Parser& parser, AsyncOpManager& operations,
                                         Environment& environment, Persistence& persistence)
    : _system(system), _configuration(configuration), _state(state), _parser(parser), _operations(operations),
      _persistence(persistence), _version(environment.startupInfo()["version"].toInt()) {}

void DefaultQuestManager::build() {
    EventDispatcher::build();
    copyConfiguration();
    on(_system, GSEvent::MAP_READY, [this] { updateXpromoUserStates(); });
    on(_system, GSEvent::PLAY_SCREEN, [this] { updateXpromoUserStates(); });
    _handle = _persistence.registerObject(*this);
}

void DefaultQuestManager::onStartup() {
    const auto copyQuests = [this] {
        if (_version == 1) _quests = _state.userState()["quests"];
    };
    copyQuests();
    copyConfiguration();
    for (const Value definitions = _questConfig; const auto& [id, definition] : definitions.members())
        if (!stateOf(id)) admit(id);
    update();
    on(_configuration, rt::CHANGE, [this] { reconfigureQuests(); });
    on(_state, GSStateEvent::CHANGE, copyQuests);
}

void DefaultQuestManager::recover(std::string_view, int, const Value& blob) {
    _questRecurrenceCache =
        blob["questRecurrenceCache"].isObject() ? blob["questRecurrenceCache"] : Value::object();
}

Value DefaultQuestManager::persist(std::string_view) {
    return Value::object({{"questRecurrenceCache", _questRecurrenceCache}});
}

void DefaultQuestManager::removeRecurrenceCacheEntry(Id id) {
    if (_questRecurrenceCache.remove(id)) _persistence.persist(*this);
}

// ---- the records ----

const Value& DefaultQuestManager::quests() const {
    return _version == 1 ? _quests : _state.userState()["quests"];
}

void DefaultQuestManager::write(Value::Keys belowQuests, Value value) {
    Value changed = quests().isObject() ? quests() : Value::object();
    changed.set(belowQuests, std::move(value));
    if (_version == 1)
        _quests = std::move(changed);
    else
        _state.edit(Value::Keys{"quests"}, std::move(changed));
}

void DefaultQuestManager::update() {
    if (!std::exchange(isDirty, false)) return;
    if (_version == 1) return _state.syncOp("UpdateQuestsOp", _quests);
    if (_version != 2) throw APIError("Unknown version: %s", _version);
    _state.update();
}

std::optional<int> DefaultQuestManager::stateOf(Id id) const {
    const Value& record = quests()[id];
    return record.isObject() ? std::optional(record[STATE_STR].toInt()) : std::nullopt;
}

bool DefaultQuestManager::changeState(Id id, int state, Force force) {
    const std::optional<int> before = stateOf(id);
    if (!before || (force == Force::No && !mayFollow(*before, state))) return false;
    write({id, STATE_STR}, state);
    isDirty = true;
    send(QuestEvent::QUEST_STATE_CHANGED);
    return true;
}

Value DefaultQuestManager::getQuestConfig(Id id) const {
    if (_questConfig.isNothing())
        LOG.warn("Error in reading quest config data - quest data possibly changed for quest: %s", id);
    return orNull(_questConfig[id]);
}

Value DefaultQuestManager::getQuestState(Id id) const {
    return orNull(quests()[id]);
}

Value DefaultQuestManager::getQuestStates(int state) const {
    Value found = Value::object();
    for (const auto& [id, record] : quests().members())
        if (stateOf(id) == state) found.set(id, record);
    return found;
}

bool DefaultQuestManager::isCompleted(Id id) const {
    return stateOf(id) == COMPLETED || stateOf(id) == REWARDS_GRANTED;
}

double DefaultQuestManager::getTimeToExpiration(Id id) const {
    const Value& expiresAt = quests()[id]["vars"]["expiresAt"];
    return expiresAt.toBool() ? expiresAt.toDouble() - double(_system.epochMilliseconds()) : -1;
}

// ---- checks ----

// Listeners may change any quest meanwhile, so the state of each quest is read only when its turn comes.
void DefaultQuestManager::check(int state, const std::function<void(Id)>& visit) {
    for (const Value records = quests(); const Value::Member& quest : records.members())
        if (stateOf(quest.key) == state) unlessFaulty(quest.key, [&] { visit(quest.key); });
    update();
}

void DefaultQuestManager::runChecks() {
    runCompletionRequirementsCheck();
    runExpireRequirementsCheck();
    runUnlockRequirementsCheck();
    runRevertCompletionCheck();
}

void DefaultQuestManager::runUnlockRequirementsCheck() {
    check(LOCKED, [this](Id id) {
        if (checkUnlockedRequirements(id, _state.userState())) changeState(id, AVAILABLE);
    });
}

void DefaultQuestManager::runCompletionRequirementsCheck() {
    check(IN_PROGRESS, [this](Id id) {
        if (checkCompletionRequirements(id, getCompletionUState(id)))
            changeState(id, isManual(_questConfig[id]) ? ABLE_TO_COMPLETE : COMPLETED);
    });
}

void DefaultQuestManager::runExpireRequirementsCheck() {
    check(IN_PROGRESS, [this](Id id) {
        const Value expiration = getQuestConfig(id)["expiration"];
        if (expiration.toBool() && holdsWithVariables(id, "vars", expiration, quests())) expire(id);
    });
}

void DefaultQuestManager::runRevertCompletionCheck() {
    check(ABLE_TO_COMPLETE, [this](Id id) {
        if (isManual(getQuestConfig(id)) && !checkCompletionRequirements(id, getCompletionUState(id)))
            changeState(id, IN_PROGRESS);
    });
}

void DefaultQuestManager::expire(Id first) {
    descend(_questConfig, first, [this](Id id) {
        return stateOf(id).value_or(EXPIRED) <= IN_PROGRESS && changeState(id, EXPIRED);
    });
}

// ---- calls by the game ----

bool DefaultQuestManager::activateQuest(Id id) {
    if (stateOf(id) != AVAILABLE && stateOf(id) != ABLE_TO_COMPLETE) return false;
    if (!unlessFaulty(id, [&] { evalLocals(id, "vars", _state.userState()); })) return false;
    const std::string gameId = otherGameOf(id);
    if (gameId.empty()) {
        changeState(id, IN_PROGRESS);
        update();
        return true;
    }
    xPromoUserStateOp(gameId, [this, id, gameId](bool) {
        if (!mayFollow(stateOf(id).value_or(LOCKED), IN_PROGRESS)) return;  // its state has changed meanwhile
        if (unlessFaulty(id, [&] { evalLocals(id, "xPromoVars", _xPromoUserStates[gameId]); }))
            changeState(id, IN_PROGRESS);
        update();
    });
    return true;
}

bool DefaultQuestManager::completeManualQuest(Id id) {
    bool completed = false;
    unlessFaulty(id, [&] {
        completed = isManual(getQuestConfig(id)) &&
                    checkCompletionRequirements(id, getCompletionUState(id)) && changeState(id, COMPLETED);
    });
    update();
    return completed;
}

bool DefaultQuestManager::forceComplete(Id id) {
    const bool completed = changeState(id, COMPLETED, Force::Yes);
    update();
    return completed;
}

// The rewards are built before the quest is marked as rewarded. So if one cannot be built, the player can
// still claim it later.
Value DefaultQuestManager::getReward(Id id) {
    const Value definition = getQuestConfig(id);
    if (definition.isNull() || stateOf(id) != COMPLETED) return nullptr;
    Value rewards = Value::object(), userState = _state.userState();
    try {
        for (const auto& [key, reward] : definition["rewards"].members())
            rewards.set(key, rewardOf(reward, userState));
    } catch (const rt::LoadError&) {
        LOG.warn("rewards and/or rewardsVersion have not been defined in quest config for quest %s.", id);
        return nullptr;
    }
    if (_version == 2) _state.edit({}, std::move(userState));
    write({id, "rewardsVersion"}, definition["rewardsVersion"]);
    changeState(id, REWARDS_GRANTED);
    update();
    return rewards;
}

void DefaultQuestManager::resetQuest(Id id) {
    resetQuestInternal(id);
    update();
}

void DefaultQuestManager::resetQuestInternal(Id first) {
    descend(_questConfig, first, [this](Id id) {
        if (getQuestConfig(id).isNull() || !changeState(id, LOCKED)) return false;
        unlessFaulty(id, [&] {
            evalLocals(id, "vars", _state.userState());
            if (!otherGameOf(id).empty()) evalLocals(id, "xPromoVars", getCompletionUState(id));
        });
        isDirty = true;
        return true;
    });
}

// ---- the configuration ----

// A quest that names a missing sub-quest gets no record, and so never begins.
void DefaultQuestManager::admit(Id id) {
    unlessFaulty(id, [&] {
        for (const Value& below : _questConfig[id]["subquests"].elements())
            if (_questConfig[below.toString()].isNothing())
                throw APIError("Error. Subquest %s was not defined in the quest config.", below);
        if (stateOf(id)) return;
        write({id}, Value::object().set(STATE_STR, int(LOCKED)));
        isDirty = true;
    });
}

void DefaultQuestManager::reconfigureQuests() {
    copyConfiguration();
    removeUnconfiguredQuests();
    Value reopened = Value::array();
    for (const Value definitions = _questConfig; const auto& [id, definition] : definitions.members()) {
        const bool hasNewRewards =
            orNull(quests()[id]["rewardsVersion"]) != orNull(definition["rewardsVersion"]);
        if (stateOf(id) == REWARDS_GRANTED && hasNewRewards) {
            changeState(id, COMPLETED, Force::Yes);
            reopened.add(id);
            continue;
        }
        if (stateOf(id) == IN_PROGRESS) reconfigureQuestInProgress(id);
        admit(id);
    }
    if (!reopened.empty()) send(QuestEvent::REWARDS_CONFIG_CHANGE, {reopened});
    if (_questConfig.isNothing() && _version == 2) _state.edit(Value::Keys{"quests"}, Value());
    isDirty = true;
    update();
}

void DefaultQuestManager::removeUnconfiguredQuests() {
    const Value records = quests();
    for (const auto& [id, record] : records.members())
        if (!_questConfig.has(id))
            send(QuestEvent::QUEST_REMOVED, {Value::object({{"id", id}, {"quest", record}})});
    for (const auto& [id, record] : records.members())
        if (!_questConfig.has(id)) write({id}, Value());
}

void DefaultQuestManager::reconfigureQuestInProgress(Id id) {
    if (const std::string gameId = otherGameOf(id); !gameId.empty()) {
        changeState(id, AVAILABLE);
        xPromoUserStateOp(gameId, [this, id](bool success) {
            if (success) reconfigureXpromoQuest(id);
        });
    }
    unlessFaulty(id, [&] { evalLocals(id, "vars", _state.userState(), OldValues::Stay); });
}

void DefaultQuestManager::reconfigureXpromoQuest(Id id) {
    if (unlessFaulty(id, [&] { evalLocals(id, "xPromoVars", getCompletionUState(id), OldValues::Stay); }))
        changeState(id, IN_PROGRESS);
    update();
}

// ---- other games ----

std::string DefaultQuestManager::otherGameOf(Id id) const {
    const Value& gameId = _questConfig[id]["xPromoGameId"];
    return gameId.toBool() ? gameId.toString() : "";
}

void DefaultQuestManager::xPromoUserStateOp(const std::string& gameId, std::function<void(bool)> callback) {
    if (gameId.empty() || !callback) return;
    _operations.asyncOp("quests.userState", Value::object({{"gid", gameId}}),
                        guarded([this, gameId, callback](const Value& answer) {
                            const bool success = !answer.has("_error");
                            if (success) _xPromoUserStates.set(gameId, answer["r"]["userState"]);
                            callback(success);
                        }));
}

void DefaultQuestManager::updateXpromoUserStates() {
    if (_questConfig.isNothing()) return;
    try {
        std::set<std::string> wanted;
        for (const auto& [id, record] : quests().members())
            if (stateOf(id) == IN_PROGRESS) wanted.insert(otherGameOf(id));
        const Value known = std::exchange(_xPromoUserStates, Value::object());
        for (const std::string& gameId : wanted) {
            _xPromoUserStates.set(gameId, known[gameId]);
            xPromoUserStateOp(gameId, [](bool) {});
        }
        LOG.info("Successful xpromo user state update");
    } catch (const APIError& error) {
        LOG.warn("Error ocurred on xpromo user state update: %s", error);
    }
}

}  // namespace game::gs
