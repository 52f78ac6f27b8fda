#include "services/gs/state/AbstractStateManager.h"

#include "data/DataUtils.h"
#include "data/formats/Json.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/Utils.h"

namespace game::gs {
namespace {

using rt::Value;
using rt::DataUtils::applyDelta, rt::DataUtils::getDelta;

constexpr Logger LOG = getLogger("com.vantor.gs.state.AbstractStateManager");
const Injectable<DeviceStateManager, Environment, Connection, SystemServices, DeviceOnly> ON_A_DEVICE{
    "com.vantor.gs.state.DeviceStateManager"};
const Injectable<WebStateManager, Environment, Connection, SystemServices, DeviceOnly> ON_THE_WEB{
    "com.vantor.gs.state.WebStateManager"};

constexpr rt::Milliseconds REQUEST_TIMEOUT = 5000;
// While the game starts, the system may send it to the background and back. This causes no request.
constexpr rt::Milliseconds SETTLING_TIME = 5000;

// True if the backend's copy is what this device has sent last, whether or not the response arrived.
bool isAsSent(const Value& copy, const Value& base, const Value& sending) {
    try {
        return copy == base || copy == (sending.isArray() ? applyDelta(base, sending) : sending);
    } catch (const rt::DataError&) {
        return false;
    }
}

std::string describe(const Value& update) {
    if (update.isObject()) return "full";
    return update.size() < 3 ? rt::toJson(update) : sprintf("delta(%s)", update.size());
}

}  // namespace

AbstractStateManager::AbstractStateManager(Environment& environment, Connection& connection,
                                           SystemServices& system, DeviceOnlyPersistence& persistence)
    : _environment(environment), _connection(connection), _system(system), _persistence(persistence),
      _backOff(system) {
    if (const int delay = rt::DataUtils::getProperty(environment.startupInfo(), "sm.update").toInt();
        delay > 0)
        _updateDelay = delay;
}

void AbstractStateManager::build() {
    StateManager::build();
    for (Persistable* record : std::initializer_list<Persistable*>{&_base, &_local, &_sending, this})
        _handles.push_back(_persistence.registerObject(*record));
    _hasUnsentChanges = _local.state.isObject() && _local.state != _base.state;
    if (!_local.state.isObject()) initState();
    if (_local.state == _base.state) _base.state = _local.state;  // sharing makes comparisons fast
    persistenceFlush();

    on(_system, SystemEvent::ACTIVATE, [this] { _backOff.reset(); });
    for (const auto& leaving : {SystemEvent::DEACTIVATE, SystemEvent::EXITING})
        on(_system, leaving, [this] {
            if (_system.runtimeInMilliseconds() >= SETTLING_TIME) scheduleRequest(AT_ONCE);
        });
}

void AbstractStateManager::initState() {
    const Value& descriptor = _environment.startupInfo();
    _local.state = firstState(descriptor[descriptor["state0_v2"].isNothing() ? "state0" : "state0_v2"]);
}

void AbstractStateManager::onStartup() {
    afterMs(1, [this] { scheduleServerRequestIfNecessary(); });
}

// ---- calls by the game ----

const Value& AbstractStateManager::userState() const {
    if (_local.state.isAbsent()) throw APIError("state object has not been created yet");
    return _local.state;
}

void AbstractStateManager::edit(Value::Path path, Value value) {
    if (path.empty() && !value.isObject()) value = Value::object();
    if (_local.state.at(path) == value) return;
    _local.state.set(path, std::move(value));
    update();
}

void AbstractStateManager::update() {
    _hasUnsentChanges = true;
    scheduleRequest(_updateDelay);
}

void AbstractStateManager::setSocialId(std::string id) {
    if (id == _local.socialId) return;
    if (_base.serverIsSocialConnected && !isSocialConnected())
        throw APIError("Cannot change social id without a successful disconnect from server new=%s", id);
    if (isSocialConnected() && !id.empty())
        throw APIError("Cannot change social id without disconnecting first old=%s new=%s", _local.socialId,
                       id);
    if (!id.empty() && !SocialUtils::isValidSocialId(id)) throw APIError("Invalid socialId '%s'", id);
    _local.socialId = std::move(id);
    _local.isSocialIdDirty = true;
    update();
}

// ---- saving ----

std::string_view AbstractStateManager::defaultKey() const {
    return _environment.startupInfo()["version"] == 2 ? "com.vantor.gs.state.DefaultStateManager"
                                                      : "com.vantor.gs.state.DeviceStateManager";
}

// In versions 0 and 1, everything was in this one record.
void AbstractStateManager::recover(std::string_view key, int storedVersion, const Value& blob) {
    _migrating = blob["mig"].toBool();
    _recoveryCompleted =
        storedVersion == 3 ? blob["srcv"].toBool() : storedVersion == 1 || storedVersion == 2;
    if (storedVersion == 1)
        for (Persistable* record : std::initializer_list<Persistable*>{&_base, &_local, &_sending})
            record->recover(key, 0, blob);
    if (storedVersion != 0) return;
    const std::string socialId =
        SocialUtils::getSocialId(SocialUtils::FACEBOOKID, blob["social"]["networkId"].toString());
    _local.recover(key, 0, Value().set("s", blob["s"]["u"]).set("sid", socialId));
    _base.recover(key, 0, Value().set("bs", blob["bs"]["u"]));
    _sending.sendFullUpdate = _migrating = true;
}

Value AbstractStateManager::persist(std::string_view) {
    return Value::object({{"mig", true}, {"srcv", _recoveryCompleted}});
}

void AbstractStateManager::persistenceFlush() {
    for (const PersistenceHandle& handle : _handles) _persistence.persist(handle.key());
}

// ---- preparing a request ----

void AbstractStateManager::scheduleRequest(rt::Milliseconds delay) {
    persistenceFlush();
    if (!_recoveryCompleted) return LOG.debug("STATE: the update waits for the recovery request");
    if (_processing) return;
    if (delay < 0) return sendRequest();

    const rt::Milliseconds due = _system.runtimeInMilliseconds() + delay;
    if (_timer.active() && due >= _due) return;
    _timer.cancel();
    _due = due;
    _timer = afterMs(delay, [this] { sendRequest(); });
}

void AbstractStateManager::scheduleServerRequestIfNecessary() {
    if (_processing) return;
    if (!_local.stateVersion.empty()) _recoveryCompleted = true;
    _recoveryCompleted ? scheduleStateUpdateIfNecessary() : scheduleStateRecoveryIfNecessary();
}

void AbstractStateManager::scheduleStateRecoveryIfNecessary() {
    _processing = true;
    _connection.post("srcv", Value::object(),
                     guarded([this](const RequestResult& result) { onRecoveryAnswer(result); }));
}

void AbstractStateManager::onRecoveryAnswer(const RequestResult& result) {
    const Value& answer = result.params;
    if (result.success && !answer["s"].isNothing() && !answer.has("e")) {
        _processing = false;
        _backOff.reset();
        const Value& copy = answer["u"];
        const bool isNews =
            _sending.sendFullUpdate || !isAsSent(copy, _base.state, _sending.stateDataSending);
        if (copy.isObject()) {
            if (isNews && copy != _local.state) send(GSStateEvent::RECOVERED, {.recoveredState = copy});
            _base.state = copy;
        }
        // A request that was never answered was for an earlier version of the copy.
        if (!std::exchange(_sending.stateDataSending, nullptr).isNull()) _hasUnsentChanges = true;
        _recoveryCompleted = true;
        persistenceFlush();
        scheduleServerRequestIfNecessary();
    } else {
        retryLater(result.error, [this] { scheduleServerRequestIfNecessary(); });
    }
    send(GSStateEvent::RECOVERED_INTERNAL, {_base.serverIsSocialConnected});
}

void AbstractStateManager::retryLater(std::string_view why, rt::Action retry) {
    const int delay = _backOff.nextBackOff();
    LOG.debug("<- Error, retry in %sms: %s", delay, why);
    afterMs(delay, [this, retry = std::move(retry)] {
        _processing = false;
        retry();
    });
}

// ---- sending a request ----

Value AbstractStateManager::createReqParams() const {
    const Value& update = _sending.stateDataSending;
    Value params = Value::object();
    if (isSocialConnected()) params.set("s", _local.socialId);
    if (!_local.stateVersion.empty()) params.set("v", _local.stateVersion);
    if (update.isObject() || !update.empty()) params.set("u", update);
    return params;
}

void AbstractStateManager::sendRequest() {
    _timer.cancel();
    _processing = true;
    if (_sending.stateDataSending.isNull()) {
        _sending.stateDataSending =
            _sending.sendFullUpdate ? _local.state : getDelta(_base.state, _local.state);
        _sending.sendFullUpdate = _hasUnsentChanges = false;
    }
    const Value params = createReqParams();
    ++_sending.requestCounter;
    _local.isSocialIdDirty = false;
    persistenceFlush();
    // After a kill, and a return from another server, the game must know what it has sent. Else it would take
    // that for changes of another device, and spend or earn the same coins again.
    if (params.has("u")) _persistence.commitSoon();

    if (LOG.isDebugEnabled()) LOG.debug("-> v=%s s=%s u=%s", params["v"], params["s"], describe(params["u"]));
    _connection.post(getProtocolName(), params,
                     guarded([this](const RequestResult& result) { onResult(result); }),
                     {.timeout = REQUEST_TIMEOUT});
}

void AbstractStateManager::onResult(const RequestResult& result) {
    if (!result.success || !result.params["s"].toBool())
        return retryLater(result.params["error"]["m"].toString(result.error),
                          [this] { scheduleRequest(_updateDelay); });

    _backOff.reset();
    applyAnswer(result.params);
    if (!shouldResendStateUpdate()) return;
    LOG.debug("Resending update");
    _local.isSocialIdDirty = false;
    scheduleRequest(_updateDelay);
}

void AbstractStateManager::applyAnswer(const Value& answer) {
    _processing = _migrating = false;
    const Value sent = std::exchange(_sending.stateDataSending, nullptr);
    std::string version = answer["v"].isText() || answer["v"].isNumber() ? answer["v"].toString() : "";
    bool changed = false;
    try {
        _base.state = sent.isObject() ? sent : applyDelta(_base.state, sent);
        changed = applyServerUpdate(answer["u"]);
    } catch (const rt::DataError& error) {
        LOG.error("An update of the state does not apply: %s", error.what());
        version.clear();
    }
    if (_base.state == _local.state) _base.state = _local.state;
    const bool isNewVersion = version != _local.stateVersion;
    if (LOG.isDebugEnabled())
        LOG.debug("<%s v=%s%s sc=%s u=%s", changed ? "=" : "-", version, isNewVersion ? "*" : "",
                  answer["sc"], describe(answer["u"]));

    if (version.empty())
        _sending.sendFullUpdate = true;
    else
        _local.stateVersion = version;
    const bool followsUp = _sending.sendFullUpdate || isNewVersion || _hasUnsentChanges;
    if (followsUp) scheduleRequest(_updateDelay);

    changed |= applySocialFlag(answer["sc"]);
    persistenceFlush();
    if (changed) dispatchStateChangeEvent(GSStateEvent::CHANGE, answer["sc"].toBool());
    if (!followsUp) dispatchStateChangeEvent(GSStateEvent::SYNCED, answer["sc"].toBool());
}

// An empty object is not a real state, and must not delete the player's.
bool AbstractStateManager::applyServerUpdate(const Value& update) {
    if (update.empty()) return false;
    const Value base = update.isObject() ? update : applyDelta(_base.state, update);
    _local.state = update.isObject() ? update : applyDelta(_local.state, update);
    _base.state = base;
    return true;
}

// The flag is set before the message is sent, because a listener may set another id on disconnection.
bool AbstractStateManager::applySocialFlag(const Value& flag) {
    const bool before = std::exchange(_base.serverIsSocialConnected, flag.toBool());
    if (flag.isNothing() || flag.toBool() == before) return false;
    send(before ? GSEvent::SOCIAL_DISCONNECT : GSEvent::SOCIAL_CONNECT);
    return true;
}

// ---- DeviceStateManager ----

// Called at the first start, or if the state's file was lost. The game then gets the backend's copy, if any.
void DeviceStateManager::initState() {
    AbstractStateManager::initState();
    _local.stateVersion.clear();
    _recoveryCompleted = false;
    _sending.sendFullUpdate = true;
    _sending.stateDataSending = nullptr;
}

Value DeviceStateManager::createReqParams() const {
    Value params = AbstractStateManager::createReqParams();
    if (!params.has("v") && !params.has("u"))
        LOG.error(
            "User state error, version and update is null. state=%s... baseState=%s... sendFullUpdate=%d",
            rt::toJson(_local.state).substr(0, 20), rt::toJson(_base.state).substr(0, 20),
            _sending.sendFullUpdate);
    return _migrating ? params.set("m", 1) : params;
}

void DeviceStateManager::scheduleStateUpdateIfNecessary() {
    if (_local.stateVersion.empty() && _sending.stateDataSending.isNull()) _sending.sendFullUpdate = true;
    const bool socialIsOpen = isSocialConnected() || _base.serverIsSocialConnected;
    if (_hasUnsentChanges || !_sending.stateDataSending.isNull() || socialIsOpen) update();
}

// ---- WebStateManager ----

void WebStateManager::build() {
    AbstractStateManager::build();
    _local.socialId = _environment.startupInfo()["socialId"].toString();
    if (_local.socialId.empty()) throw APIError("wrong social id");
    _recoveryCompleted = true;
}

void WebStateManager::bootstrap(const Value& response) {
    if (!response["u"].isObject()) throw APIError("The bootstrap brought no state");
    _agentId = response["a"];
    _local.stateVersion = response["v"].toString();
    _base.state = _local.state = response["u"];
}

}  // namespace game::gs
