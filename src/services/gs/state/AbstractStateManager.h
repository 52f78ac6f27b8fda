// How the player's state reaches the backend
//
// The device's state is the valid one, and the backend keeps a copy. The manager remembers the contents of
// this copy (the base), and the copy's version. Half a second after the first of several changes, the manager
// sends the difference between the state and the base. Only one request runs at a time. The difference is
// saved, and sent again unchanged until there is a response. If the response has no version, the backend
// could not apply the difference, and the manager sends the whole state. So it does no harm if a request is
// lost, or arrives twice.
//
// A new device first asks whether the backend has a state for it ("srcv"), and offers that to the game. A
// device that returns from another server does the same, because the copy may have changed meanwhile. Nothing
// is sent before that, or a fresh start would overwrite the copy.
#pragma once
#include "services/gs/core/Bootstrap.h"
#include "services/gs/net/ExponentialBackOff.h"
#include "services/gs/state/StateManager.h"
#include "services/gs/state/StateRecords.h"

namespace game::gs {

class AbstractStateManager : public StateManager, public Lifecycle, private Persistable {
public:
    static constexpr rt::Milliseconds AT_ONCE = -1;

    AbstractStateManager(Environment&, Connection&, SystemServices&, DeviceOnlyPersistence&);

    const rt::Value& userState() const override;
    bool isSocialConnected() const override { return !_local.socialId.empty(); }
    std::string socialId() const override { return _local.socialId; }
    bool isRecoveryCompleted() const override { return _recoveryCompleted; }

    void edit(rt::Value::Path, rt::Value) override;
    void update() override;
    void setSocialId(std::string) override;  // to change an id, clear it and wait for SOCIAL_DISCONNECT

    void scheduleRequest(rt::Milliseconds delay);  // does not postpone a request that is due earlier
    void persistenceFlush();
    void onStartup() override;

protected:
    void build() override;

    virtual std::string getProtocolName() const = 0;
    virtual rt::Value createReqParams() const;
    virtual void initState();
    virtual void scheduleStateUpdateIfNecessary() { scheduleRequest(AT_ONCE); }
    virtual bool shouldResendStateUpdate() const { return false; }
    virtual void dispatchStateChangeEvent(const rt::Message<GSStateEvent>& message, bool isSocialConnected) {
        send(message, {isSocialConnected});
    }

    Environment& _environment;
    LocalState _local;
    BaseState _base;
    ServerUpdateState _sending;
    bool _migrating = false, _recoveryCompleted = false;
    bool _hasUnsentChanges = false;

private:
    std::string_view defaultKey() const override;
    int persistableVersion() const override { return 3; }
    void recover(std::string_view, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override;

    void scheduleServerRequestIfNecessary();
    void scheduleStateRecoveryIfNecessary();
    void onRecoveryAnswer(const RequestResult&);
    void sendRequest();
    void onResult(const RequestResult&);
    void applyAnswer(const rt::Value& answer);
    bool applyServerUpdate(const rt::Value& update);
    bool applySocialFlag(const rt::Value& flag);
    void retryLater(std::string_view why, rt::Action);

    Connection& _connection;
    SystemServices& _system;
    DeviceOnlyPersistence& _persistence;
    std::vector<PersistenceHandle> _handles;
    ExponentialBackOff _backOff;
    rt::Milliseconds _updateDelay = 500;
    bool _processing = false;  // a request is running, or waits to be repeated
    rt::Handle _timer;
    rt::Milliseconds _due = 0;
};

class DeviceStateManager : public AbstractStateManager {
public:
    using AbstractStateManager::AbstractStateManager;
    void DisableStateRecovery() { _recoveryCompleted = true; }

protected:
    std::string getProtocolName() const override { return "dsu"; }
    rt::Value createReqParams() const override;
    void initState() override;
    void scheduleStateUpdateIfNecessary() override;
    bool shouldResendStateUpdate() const override { return isSocialConnected() && _local.isSocialIdDirty; }
};

// For a web page, which saves nothing: the server sends the state when the client starts.
class WebStateManager : public AbstractStateManager, public Bootstrappable {
public:
    using AbstractStateManager::AbstractStateManager;

    std::string_view bootstrapKey() const override { return "s2"; }
    rt::Value bootstrapRequest() override {
        return rt::Value::object({{"s", socialId()}, {"0", userState()}});
    }
    void bootstrap(const rt::Value& response) override;

protected:
    void build() override;
    std::string getProtocolName() const override { return "wsu"; }
    rt::Value createReqParams() const override {
        return AbstractStateManager::createReqParams().set("a", _agentId);
    }
    void dispatchStateChangeEvent(const rt::Message<GSStateEvent>& message, bool) override {
        send(message, {true});
    }

private:
    rt::Value _agentId;
};

}  // namespace game::gs
