#include "services/gs/state/DefaultStateManager.h"

#include "services/gs/core/Logger.h"
#include "services/gs/core/Utils.h"

namespace game::gs {
namespace {

using rt::Value;

constexpr Logger LOG = getLogger("com.vantor.gs.state.DefaultStateManager");
const Injectable<DefaultStateManager, Environment, Connection, SystemServices, DeviceOnly> ON_A_DEVICE{
    LOG.name()};
const Injectable<WebLegacyStateManager, Environment, Connection, SystemServices, DeviceOnly> ON_THE_WEB{
    "com.vantor.gs.state.WebLegacyStateManager"};

constexpr rt::Milliseconds SHORTEST_WAIT = 5;  // operations that follow each other quickly are sent together

struct UpdateQuestsOp : SyncOp {
    void execute(Value& state, const Value& params, SyncOpServices&) override { state.set("quests", params); }
};
const OpClasses<SyncOp>::Entry UPDATE_QUESTS{"com.vantor.gs.quests.UpdateQuestsOp",
                                             [] { return std::make_unique<UpdateQuestsOp>(); }};

constexpr std::pair<const char*, const char*> BUILT_IN_OPERATIONS[] = {
    {"UpdateCurrencyOp", "com.vantor.gs.currency.UpdateCurrencyOp"},
    {"UpdateQuestsOp", "com.vantor.gs.quests.UpdateQuestsOp"}};

}  // namespace

DefaultStateManager::DefaultStateManager(Environment& environment, Connection& connection,
                                         SystemServices& system, DeviceOnlyPersistence& persistence)
    : _environment(environment), _connection(connection), _system(system), _persistence(persistence),
      _opFactory("syncOp", environment), _backOff(system) {}

void DefaultStateManager::build() {
    StateManager::build();
    for (const auto& [name, className] : BUILT_IN_OPERATIONS)
        _opFactory.addFactory(name, Value::object({{"class", className}}));
    _handle = _persistence.registerObject(*this);
    if (!_state.isObject()) {
        _state.set("u", firstState(_environment.startupInfo()["state0"]));
        _persistence.persist(*this);
    }
    on(_system, SystemEvent::ACTIVATE, [this] { _backOff.reset(); });
}

void DefaultStateManager::internalInit(int version, Value state) {
    _version = _baseVersion = version;
    _state = std::move(state);
    _baseState = nullptr;
    send(GSStateEvent::CHANGE, {isSocialConnected()});
}

void DefaultStateManager::recover(std::string_view, int storedVersion, const Value& blob) {
    if (!blob["s"].isObject()) return;
    _state = blob["s"];
    if (!_state["u"].isObject()) _state.set("u", Value::object());
    _version = std::max(blob["v"].toInt(), 0);
    _baseVersion = std::clamp(blob["bv"].toInt(), 0, _version);
    const int unconfirmed = storedVersion == 0 ? int(blob["oj"].size()) : blob["oc"].toInt();
    if (pendingCount() != unconfirmed || !blob["bs"].isObject()) _baseVersion = _version;
    _baseState = pendingCount() > 0 ? blob["bs"] : nullptr;
    _recoveryCompleted = blob["srcv"].toBool();
}

Value DefaultStateManager::persist(std::string_view) {
    return Value::object({{"bv", _baseVersion},
                          {"bs", _baseState},
                          {"v", _version},
                          {"s", _state},
                          {"oc", pendingCount()},
                          {"srcv", _recoveryCompleted}});
}

std::string DefaultStateManager::toString() const {
    return sprintf("v=%s s=%s bv=%s bs=%s pending=%s asyncOp=%s timer=%s waiting=%s executing=%s", _version,
                   redacted(_state), _baseVersion, redacted(_baseState), pendingCount(),
                   _asyncOp ? _asyncOp->name : "", _timer.active(), _waiting, _executing);
}

// ---- operations ----

void DefaultStateManager::refuseReentry() const {
    if (_executing) throw APIError("GS API is not reentrant");
}

const Value& DefaultStateManager::userState() const {
    refuseReentry();
    return _state["u"];
}

std::string DefaultStateManager::socialId() const {
    return isSocialConnected() ? SocialUtils::getSocialId(socialNetwork(), socialNetworkId()) : "";
}

void DefaultStateManager::syncOp(const std::string& name, const Value& params) {
    Value changed = userState();
    const std::unique_ptr<SyncOp> operation = _opFactory.instantiate(name);
    try {
        SyncOpServices services;
        _executing = true;
        operation->execute(changed, params.isNothing() ? Value::object() : params, services);
        _executing = false;
    } catch (const std::exception& error) {
        _executing = false;
        LOG.error("Executing syncOp %s: p=%s", name, redacted(params), error);
        throw;
    }
    if (pendingCount() == 0) _baseState = _state;
    _state.set("u", std::move(changed));
    ++_version;
    _persistence.persist(*this);
    scheduleServerRequestIfNecessary();
}

void DefaultStateManager::asyncOp(const std::string& name, const Value& params, Answer callback) {
    refuseReentry();
    if (_asyncOp)
        throw APIError("AsyncOp(%s) called while waiting for previous AsyncOp(%s)", name, _asyncOp->name);
    _asyncOp = {name, params.isNothing() ? Value() : params, std::move(callback)};
    scheduleServerRequestIfNecessary();
}

// ---- requests ----

bool DefaultStateManager::scheduleServerRequestIfNecessary() {
    if (_waiting || (isRecoveryCompleted() && pendingCount() == 0 && !_asyncOp)) return false;
    _timer.cancel();
    _timer = afterMs(std::max(_nextAllowedRetry - _system.runtimeInMilliseconds(), SHORTEST_WAIT), [this] {
        _waiting = true;
        isRecoveryCompleted() ? sendUpdate() : sendRecoveryCheck();
    });
    return true;
}

void DefaultStateManager::sendRecoveryCheck() {
    _connection.post("srcv", Value::object(), guarded([this](const RequestResult& result) {
                         _waiting = false;
                         result.success ? _backOff.reset() : backOff();
                         if (result.params["u"].isObject())
                             send(GSStateEvent::RECOVERED, {isSocialConnected(), result.params["u"]});
                         _recoveryCompleted = result.success;
                         _persistence.persist(*this);
                         scheduleServerRequestIfNecessary();
                     }));
}

void DefaultStateManager::sendUpdate() {
    const int count = pendingCount();
    Value request = Value::object({{"v", _baseVersion}});
    if (_baseVersion == 0) request.set("s", count > 0 ? _baseState : _state);
    if (count > 0 && std::exchange(_sendFullState, false))
        request.set("s", _state).set("sn", count);
    else if (count > 0)
        request.set("sd", rt::DataUtils::getDelta(_baseState, _state)).set("sn", count);
    if (_asyncOp) {
        request.set("an", _asyncOp->name).set("ap", _asyncOp->params);
        _asyncOp->sent = true;
    }
    _connection.post("stu", request, guarded([this, count, state = _state](const RequestResult& result) {
                         onUpdateResult(result, count, state);
                     }));
}

void DefaultStateManager::onUpdateResult(const RequestResult& result, int sentCount, const Value& sentState) {
    _waiting = false;
    bool asyncOpSucceeded = false;
    if (result.success && result.params["s"].toBool()) {
        _backOff.reset();
        asyncOpSucceeded = takeAnswer(result.params, sentCount, sentState);
    } else {
        if (result.success) LOG.error("Server error p=%s, this=%s", redacted(result.params), toString());
        backOff();
    }

    const auto finished = _asyncOp && _asyncOp->sent ? std::exchange(_asyncOp, std::nullopt) : std::nullopt;
    const bool followsUp = scheduleServerRequestIfNecessary();
    if (finished) finishAsyncOp(*finished, asyncOpSucceeded);
    if (!followsUp) send(GSStateEvent::SYNCED, {isSocialConnected()});
}

// Returns whether an asynchronous operation has succeeded.
bool DefaultStateManager::takeAnswer(const Value& answer, int sentCount, const Value& sentState) {
    _baseVersion += sentCount;
    if (sentCount > 0) _baseState = pendingCount() > 0 ? sentState : nullptr;
    if (answer["cmd"] == "get") _sendFullState = true;
    _persistence.persist(*this);
    if (!_asyncOp || !_asyncOp->sent || !answer.has("ad")) return false;
    try {
        _state = rt::DataUtils::applyDelta(_state, answer["ad"]);
    } catch (const rt::DataError& error) {
        LOG.error("Exception while handling response %s: %s", redacted(answer), error);
        return false;
    }
    ++_version;
    ++_baseVersion;
    _persistence.persist(*this);
    if (!answer["ad"].empty()) send(GSStateEvent::CHANGE, {isSocialConnected()});
    return true;
}

void DefaultStateManager::finishAsyncOp(const Riding& operation, bool success) {
    if (success && operation.name == "_sc") send(GSEvent::SOCIAL_CONNECT);
    if (success && operation.name == "_sd") send(GSEvent::SOCIAL_DISCONNECT);
    try {
        if (operation.callback) operation.callback(success);
    } catch (const std::exception& error) {
        LOG.error("AsyncOp callback exception: op=%s", operation.name, error);
    }
}

void WebLegacyStateManager::bootstrap(const Value& response) {
    if (!response["d"]["u"].isObject()) throw APIError("The bootstrap brought no state");
    const int version = response["v"].toInt();
    internalInit(response["v"] == version && version > 0 ? version : 0, response["d"]);
}

}  // namespace game::gs
