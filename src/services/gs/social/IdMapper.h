#pragma once
#include "services/gs/net/AsyncOpHelper.h"
#include "services/gs/state/StateManager.h"

namespace game::gs {

// Reads and changes which other identities are linked to a social id on the backend.
class AsyncOpIdMapper : public rt::Object {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.idmapper.IdMapper";

    AsyncOpIdMapper(AsyncOpManager& operations, SystemServices& system, StateManager& state)
        : _operations(operations), _system(system), _state(state) {}

    void getIdentities(const std::vector<std::string>& ids, Success, Failure);

    // These functions are about this player, and fail if the player has no social id.
    void getIdentity(Success, Failure);
    void addMapping(std::string_view id, Success, Failure);
    void deleteMapping(std::string_view id, Success, Failure);

private:
    AsyncOpHelper helperForThePlayer(Success, Failure);

    AsyncOpManager& _operations;
    SystemServices& _system;
    StateManager& _state;
};
using IdMapper = AsyncOpIdMapper;

}  // namespace game::gs
