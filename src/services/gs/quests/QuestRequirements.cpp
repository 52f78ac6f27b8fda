// Evaluates a quest's expressions for a player: its requirements, its variables and its progress.
#include "services/gs/core/Logger.h"
#include "services/gs/expr/Coercions.h"
#include "services/gs/expr/ExpressionEvaluator.h"
#include "services/gs/quests/QuestManager.h"
#include "services/gs/recurrence/Recurrence.h"

#include <algorithm>

namespace game::gs {
namespace {

using rt::Value;
using namespace recurrence;

constexpr Logger LOG = getLogger("com.vantor.gs.quests.DefaultQuestManager");
// A requirement of a cross-promotion quest may be this text in place of an expression. The requirement is met
// if the player has a state in the other game.
constexpr std::string_view INSTALLED = "installed";

bool hasOwn(const Value& container, const Value& name) {
    if (!container.isArray()) return container.has(name.toString());
    const Value index = name.toDouble(-1);
    return Coercions::isInteger(index) && !container[index.toInt()].isAbsent();
}

bool EvalReqs(const Value& requirement, std::optional<ExpressionEvaluator>& expression,
              const Value& globalData, const Value& localData) {
    if (!expression) {
        const auto pairs = requirement["contains"].members();
        return !pairs.empty() && std::ranges::all_of(pairs, [&](const Value::Member& pair) {
            return hasOwn(globalData[pair.key], pair.value);
        });
    }
    const Value result = expression->evaluate(globalData, localData);
    if (result.isBool()) return result.toBool();
    const Value& target = requirement["target"];
    return Coercions::toNumber(result) >= (target.toBool() ? Coercions::toNumber(target) : 1);
}

}  // namespace

bool DefaultQuestManager::unlessFaulty(Id id, const std::function<void()>& work) {
    try {
        work();
        return true;
    } catch (const APIError& error) {
        LOG.warn("Quest %s is passed over: %s", id, error.what());
        return false;
    }
}

bool DefaultQuestManager::ParseAndEvalReq(const Value& requirement, const Value& globalData,
                                          Value& localData) const {
    const Value& text = requirement["eval"];
    if (text == INSTALLED) return !globalData.isNothing();
    std::optional<ExpressionEvaluator> expression;
    if (text.toBool()) expression.emplace(_parser.parse(text.toString()));

    localData.set("ts", _system.epochMilliseconds());
    if (!SessionStore.isNothing()) localData.set("session", SessionStore);
    const bool holds = EvalReqs(requirement, expression, globalData, localData);
    localData.set("session", nullptr);
    return holds;
}

// ParseAndEvalReq adds the time of the check to the quest's variables, so they are saved again.
bool DefaultQuestManager::holdsWithVariables(Id id, std::string_view variables, const Value& requirement,
                                             const Value& globalData) {
    Value localData = quests()[id][variables];
    const bool areKept = localData.isObject();
    const bool holds = ParseAndEvalReq(requirement, globalData, localData);
    if (areKept) write({id, variables}, localData);
    return holds;
}

bool DefaultQuestManager::checkUnlockedRequirements(Id id, const Value& globalData) {
    const Value definition = getQuestConfig(id);
    const Value &unlock = definition["unlock"], &rule = definition["recurrence"];
    if (Value localData; unlock.toBool() && !ParseAndEvalReq(unlock, globalData, localData)) return false;
    return rule.toBool() ? isInWindow(id, rule) : unlock.toBool();
}

// Each date of the rule opens a window that lasts for the rule's duration. Without a duration, none opens.
bool DefaultQuestManager::isInWindow(Id id, const Value& rule) {
    if (!_questRecurrenceCache.has(id)) {
        const RecurrencePattern pattern(rule);
        Value instants = Value::array();
        for (const Date date : Recurrence::getDates(pattern)) instants.add(date.instant());
        const Value duration = pattern.getDuration() ? Value(pattern.getDuration()->toString()) : nullptr;
        _questRecurrenceCache.set(id, Value::object({{"dates", instants}, {"duration", duration}}));
        _persistence.persist(*this);
    }
    const Value& cached = _questRecurrenceCache[id];
    if (!cached["duration"].isText()) return false;
    std::vector<Date> dates;
    for (const Value& instant : cached["dates"].elements()) dates.emplace_back(instant.toInt64());
    return Recurrence::inRecurrence(Date(_system.epochMilliseconds()), dates, TIMEZONE,
                                    Duration(cached["duration"].text()));
}

Value DefaultQuestManager::getCompletionUState(Id id) const {
    const std::string gameId = otherGameOf(id);
    return gameId.empty() ? _state.userState() : _xPromoUserStates[gameId];
}

bool DefaultQuestManager::checkCompletionRequirements(Id id, const Value& globalData) {
    const Value completion = getQuestConfig(id)["completion"];
    if (!completion.isObject() || globalData.isNothing() || !stateOf(id)) return false;
    const std::string_view variables = quests()[id].has("xPromoVars") ? "xPromoVars" : "vars";
    return std::ranges::all_of(completion.members(), [&](const Value::Member& requirement) {
        return holdsWithVariables(id, variables, requirement.value, globalData);
    });
}

void DefaultQuestManager::evalLocals(Id id, std::string_view variables, Value globalData,
                                     OldValues oldValues) {
    const Value definitions = getQuestConfig(id)["vars"], old = quests()[id][variables];
    if (!definitions.isObject() || !stateOf(id)) return;
    const Value localData = Value::object({{"ts", _system.epochMilliseconds()}});
    Value values = Value::object();
    for (const auto& [name, variable] : definitions.members()) {
        ExpressionEvaluator expression(_parser.parse(variable["value"].toString()));
        const bool stays =
            oldValues == OldValues::Stay && old.has(name) && !variable["forceReconfig"].toBool();
        const Value value = stays ? old[name] : expression.evaluate(globalData, localData);
        if (!value.isNothing()) values.set(name, value);
    }
    write({id, variables}, values);
}

Value DefaultQuestManager::getProgress(Id id) const {
    const Value definition = getQuestConfig(id);
    if (definition.isNull() || (definition["completion"].isObject() && !stateOf(id))) return nullptr;
    Value entries = Value::object();
    for (const auto& [key, requirement] : definition["completion"].members()) {
        const std::optional<double> progress = progressOf(id, requirement);
        if (!progress) continue;
        const std::string label =
            rt::numberToText(*progress).append(requirement.has("label") ? "" : "% done.");
        entries.set(key, Value::object({{"progress", *progress}, {"label", label}}));
    }
    return entries;
}

std::optional<double> DefaultQuestManager::progressOf(Id id, const Value& requirement) const {
    if (isCompleted(id)) return 100;
    if (stateOf(id) != QuestState::IN_PROGRESS && stateOf(id) != QuestState::ABLE_TO_COMPLETE) return 0;
    const Value& text = requirement[requirement["progress"].toBool() ? "progress" : "eval"];
    if (!text.toBool()) return {};
    const bool isXPromo = !otherGameOf(id).empty();
    const Value globalData = getCompletionUState(id);
    if (text == INSTALLED) return isXPromo && !globalData.isNothing() ? 100 : 0;
    try {
        const Value result = ExpressionEvaluator(_parser.parse(text.toString()))
                                 .evaluate(globalData, quests()[id][isXPromo ? "xPromoVars" : "vars"]);
        const int target = requirement["target"].toInt();
        const double share = Coercions::toNumber(result) / (target == 0 ? 1 : target);
        return share > 0 ? std::min(share, 1.0) * 100 : 0;
    } catch (const ExpressionError& error) {
        LOG.warn("Error in parsing expression: {0}", error);
        return {};
    }
}

}  // namespace game::gs
