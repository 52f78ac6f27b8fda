// Protocol 1 of the state: used if the descriptor that GS::init gets has "version": 1
//
// The state changes only by named SyncOps, each of which creates a new version. The backend gets the number
// of unconfirmed operations, and the difference that they have made. One asynchronous operation at a time may
// be sent with them; its result is a delta. The game itself needs protocol 2 (AbstractStateManager.h).
#pragma once
#include "services/gs/core/Bootstrap.h"
#include "services/gs/net/ClassFactory.h"
#include "services/gs/net/ExponentialBackOff.h"
#include "services/gs/state/Persistence.h"
#include "services/gs/state/StateManager.h"

namespace game::gs {

class DefaultStateManager : public StateManager, public Lifecycle, private Persistable {
public:
    DefaultStateManager(Environment&, Connection&, SystemServices&, DeviceOnlyPersistence&);

    const rt::Value& state() const override { return _state; }  // "u" is the player's state
    const rt::Value& userState() const override;
    bool isSocialConnected() const override { return _state["social"]["connected"].toBool(); }
    std::string socialNetwork() const override { return _state["social"]["network"].toString(); }
    std::string socialNetworkId() const override { return _state["social"]["networkId"].toString(); }
    std::string socialId() const override;
    bool isRecoveryCompleted() const override { return _recoveryCompleted || _baseVersion > 0; }

    // If the operation throws, nothing changes.
    void syncOp(const std::string& name, const rt::Value& params = {}) override;
    void asyncOp(const std::string& name, const rt::Value& params = {}, Answer = {}) override;

    void onStartup() override { scheduleServerRequestIfNecessary(); }
    ClassFactory<SyncOp>& opFactory() { return _opFactory; }
    std::string toString() const;

protected:
    void build() override;
    void internalInit(int version, rt::Value state);

private:
    struct Riding {
        std::string name;
        rt::Value params;
        Answer callback;
        bool sent = false;
    };

    std::string_view defaultKey() const override { return "com.vantor.gs.state.DefaultStateManager"; }
    int persistableVersion() const override { return 1; }
    void recover(std::string_view, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override;

    int pendingCount() const { return _version - _baseVersion; }
    void refuseReentry() const;
    bool scheduleServerRequestIfNecessary();
    void sendRecoveryCheck();
    void sendUpdate();
    void onUpdateResult(const RequestResult&, int sentCount, const rt::Value& sentState);
    bool takeAnswer(const rt::Value& answer, int sentCount, const rt::Value& sentState);
    void finishAsyncOp(const Riding&, bool success);
    void backOff() { _nextAllowedRetry = _system.runtimeInMilliseconds() + _backOff.nextBackOff(); }

    Environment& _environment;
    Connection& _connection;
    SystemServices& _system;
    DeviceOnlyPersistence& _persistence;
    PersistenceHandle _handle;
    ClassFactory<SyncOp> _opFactory;
    ExponentialBackOff _backOff;

    // `_baseState` is the state without the unconfirmed operations, or null if there are none.
    rt::Value _state, _baseState = nullptr;
    int _version = 0, _baseVersion = 0;
    std::optional<Riding> _asyncOp;
    rt::Handle _timer;
    rt::Milliseconds _nextAllowedRetry = 0;
    bool _waiting = false, _executing = false, _sendFullState = false, _recoveryCompleted = false;
};

class WebLegacyStateManager : public DefaultStateManager, public Bootstrappable {
public:
    using DefaultStateManager::DefaultStateManager;

    std::string_view bootstrapKey() const override { return "s1"; }
    rt::Value bootstrapRequest() override { return rt::Value::object({{"0", state()}}); }
    void bootstrap(const rt::Value& response) override;
};

}  // namespace game::gs
