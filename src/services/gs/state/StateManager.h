#pragma once
#include "runtime/core/EventDispatcher.h"
#include "services/gs/core/GSEvent.h"

namespace game::gs {

// Keeps the player's state on the device, and synchronises it with the backend by one of two protocols. The
// functions of the other protocol throw an APIError. Sends GSStateEvents, and the GSEvents SOCIAL_CONNECT
// and SOCIAL_DISCONNECT.
class StateManager : public rt::EventDispatcher {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.state.StateManager";

    virtual const rt::Value& userState() const = 0;
    virtual bool isSocialConnected() const = 0;
    virtual std::string socialId() const = 0;      // empty if there is none
    virtual bool isRecoveryCompleted() const = 0;  // true once the backend has said whether it has a copy

    // ---- protocol 2: the game changes the state directly ----
    virtual void edit(rt::Value::Path, rt::Value);
    virtual void update();
    virtual void setSocialId(std::string);

    // ---- protocol 1: only named operations change the state ----
    using Answer = std::function<void(bool success)>;
    virtual const rt::Value& state() const;
    virtual std::string socialNetwork() const;
    virtual std::string socialNetworkId() const;
    virtual void syncOp(const std::string& name, const rt::Value& params = {});
    virtual void asyncOp(const std::string& name, const rt::Value& params = {}, Answer = {});

protected:
    static rt::Value firstState(const rt::Value& state0);  // throws an APIError if `state0` is not an object
};

struct StateManagerV1 {
    using Service = StateManager;
    static constexpr std::string_view SERVICE = "com.vantor.gs.stateV1.StateManagerV1";
};
struct StateManagerV2 {
    using Service = StateManager;
    static constexpr std::string_view SERVICE = "com.vantor.gs.stateV2.StateManagerV2";
};

}  // namespace game::gs
