#include "services/gs/contests/PVPEventManager.h"

namespace game::gs {

using rt::Value;

static const Injectable<AsyncOpPVPEventManager, AsyncOpManager, SystemServices, Backend, StateManager,
                        Configuration, Parser, DeviceOnly>
    CLASS{"com.vantor.gs.pvp.AsyncOpPVPEventManager"};

void PVPEventManager::build() {
    ContestClient::build();
    _handle = _persistence.registerObject(*this);
    removeExpiredEvents();
}

AsyncOpHelper PVPEventManager::helper(Success success, Failure failure) {
    static constexpr NamedError ERRORS[] = {
        {"UnknownError", "Unknown error"},
        {"EventNotOverError", "Event not over"},
        {"EventOverError", "Event is over"},
        {"ExceededMaxGroupSizeError", "Exceeded max group size"},
        {"GroupAssignmentOverError", "Group assignment time over"},
        {"InvalidEventError", "Invalid event"},
        {"MaxRetriesReachedError", "Max retries reached"},
        {"RewardAlreadyCalculatedError", "Reward already calculated"},
        {"RewardTimeNotReachedError", "Reward time not reached"},
        {"UserAlreadyInGroupError", "User already in group"},
        {"UserNotInGroupError", "User not in group"},
        {"FinalRewardNotCalculatedError", "Final reward has not been calculated"},
        {"FinalRewardAlreadyAckedError", "Final reward has already been acked"},
        {"UserNotQualifiedError", "User not qualified for this event"},
        {"EventNotStartedError", "Event not started"}};
    return {_operations, std::move(success), std::move(failure), _system,
            [](const AsyncOpError& refusal) { return errorAmong(ERRORS, refusal); }};
}

// ---- saved data ----

std::string PVPEventManager::userId() {
    const std::string id = currentUserId();
    if (id.empty() || id == _lastUserId || std::exchange(_lastUserId, id).empty()) return id;
    _cachedResponses = Value::object();
    send(PvpEvent::USER_ID_CHANGED);
    _persistence.persist(*this);
    return id;
}

Value PVPEventManager::getCachedInfo(Id eventId) {
    userId();
    return Value(_cachedResponses[eventId]).set("eventId", eventId);
}

void PVPEventManager::setCachedResponse(Id eventId, const Value& answer) {
    Value entry = Value::object().set("group", answer["group"]);
    if (!answer["opponents"].isNothing()) entry.set("opponents", answer["opponents"]);
    _cachedResponses.set(eventId, entry);
    _persistence.persist(*this);
}

void PVPEventManager::removeExpiredEvents() {
    const Value before = _cachedResponses;
    for (const auto& [id, entry] : before.members()) {
        const Value& config = _configs[id];
        const double expiry = config["expiresAt"].toBool()
                                  ? config["expiresAt"].toDouble()
                                  : config["endTime"].toDouble(INFINITY) + DEFAULT_EXPIRES_AT_LENGTH;
        if (config.isAbsent() || expiry < double(_system.epochMilliseconds())) _cachedResponses.remove(id);
    }
    if (_cachedResponses.size() != before.size()) _persistence.persist(*this);
}

void PVPEventManager::recover(std::string_view, int storedVersion, const Value& blob) {
    _configs = blob["c"].isObject() ? blob["c"] : Value::object();
    _lastUserId = blob["u"].toString();
    _lastConfigRefresh = blob["l"].toInt64();
    _cachedResponses = Value::object();
    for (const auto& [id, entry] : blob["e"].members())
        _cachedResponses.set(id, storedVersion == 1 ? Value::object({{"group", entry}}) : entry);
}

Value PVPEventManager::persist(std::string_view) {
    Value blob = Value::object();
    if (!_configs.empty()) blob.set("c", _configs);
    if (!_cachedResponses.empty()) blob.set("e", _cachedResponses);
    if (!_lastUserId.empty()) blob.set("u", _lastUserId);
    if (_lastConfigRefresh > 0) blob.set("l", _lastConfigRefresh);
    return blob;
}

// ---- operations ----

Value PVPEventManager::getEvents(Success success, Failure failure) {
    fetchList(helper(std::move(success), std::move(failure)), "pvp.getEvents", "events");
    return Value::object({{"events", _configs}});
}

// The score is also written into the saved group, so that it is visible before the server has replied.
Value PVPEventManager::getParams(Id eventId, double levelId) {
    const std::string player = userId();
    Value params = Value::object({{"eventId", eventId}});
    if (levelId != -1) params.set("levelId", levelId);
    const Value score = _cachedResponses[eventId]["group"].isObject() ? scoreOf("event", eventId) : Value();
    if (!score.isAbsent()) _cachedResponses.set({eventId, "group", "users", player, "currentVal"}, score);
    return params.set("clientScore", score);
}

Value PVPEventManager::ask(const std::string& operation, const Value& params, Success success,
                           Failure failure) {
    const std::string eventId = params["eventId"].toString();
    const bool onlyReads = operation == "pvp.getGroup", joins = onlyReads && !params.has("join");
    helper(std::move(success), std::move(failure))
        .asyncOp(operation, params, [this, eventId, onlyReads, joins](const Value& answer) {
            if (onlyReads && answer["group"].empty()) return joins ? getCachedInfo(eventId) : answer;
            userId();
            setCachedResponse(eventId, answer);
            return answer;
        });
    return getCachedInfo(eventId);
}

Value PVPEventManager::getGroup(Id eventId, Success success, Failure failure) {
    return ask("pvp.getGroup", Value::object({{"eventId", eventId}}), success, failure);
}

Value PVPEventManager::fetchGroupInfo(Id eventId, Success success, Failure failure) {
    return ask("pvp.getGroup", Value::object({{"eventId", eventId}, {"join", false}}), success, failure);
}

Value PVPEventManager::updateScore(Id eventId, Success success, Failure failure) {
    return updateLevelScore(eventId, -1, success, failure);
}

Value PVPEventManager::updateLevelScore(Id eventId, double levelId, Success success, Failure failure) {
    return ask("pvp.updateScore", getParams(eventId, levelId), success, failure);
}

Value PVPEventManager::claimReward(Id eventId, Success success, Failure failure) {
    return ask("pvp.claimReward", getParams(eventId), success, failure);
}

Value PVPEventManager::calculateReward(Id eventId, Success success, Failure failure) {
    return ask("pvp.claimReward", getParams(eventId).set("ack", false), success, failure);
}

Value PVPEventManager::ackReward(Id eventId, Success success, Failure failure) {
    return ask("pvp.ackReward", Value::object({{"eventId", eventId}}), success, failure);
}

}  // namespace game::gs
