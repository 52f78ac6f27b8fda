#include "services/gs/state/StateManager.h"

#include "services/gs/core/APIError.h"

namespace game::gs {

using rt::Value;

[[noreturn]] static void unsupported(std::string_view operation) {
    throw APIError("Unsupported API: %s", operation);
}

void StateManager::edit(Value::Path, Value) {
    unsupported("update()");
}

void StateManager::update() {
    unsupported("update()");
}

void StateManager::setSocialId(std::string) {
    unsupported("set socialId()");
}

const Value& StateManager::state() const {
    unsupported("get state()");
}

std::string StateManager::socialNetwork() const {
    unsupported("get socialNetwork()");
}

std::string StateManager::socialNetworkId() const {
    unsupported("get socialNetworkId()");
}

void StateManager::syncOp(const std::string&, const Value&) {
    unsupported("syncOp()");
}

void StateManager::asyncOp(const std::string&, const Value&, Answer) {
    unsupported("asyncOp()");
}

Value StateManager::firstState(const Value& state0) {
    if (!state0.isNothing() && !state0.isObject()) throw APIError("Invalid state0");
    return state0.isObject() ? state0 : Value::object();
}

}  // namespace game::gs
