#pragma once
#include "services/gs/expr/EngineParser.h"
#include "services/gs/live/Configuration.h"
#include "services/gs/net/AsyncOpHelper.h"
#include "services/gs/state/StateManager.h"

namespace game::gs {

// The base of the clients for versus events and leaderboards. It keeps their list for ten minutes, or until
// the configuration changes. The "clientExpr" of each entry calculates the player's score from their state.
class ContestClient : public rt::EventDispatcher {
public:
    static constexpr rt::Milliseconds MIN_MILLIS_BETWEEN_CONFIG_REFRESH = 600'000;

    ContestClient(AsyncOpManager& operations, SystemServices& system, Backend& backend, StateManager& state,
                  Configuration& configuration, Parser& parser)
        : _operations(operations), _system(system), _backend(backend), _state(state),
          _configuration(configuration), _parser(parser) {}

protected:
    struct NamedError {
        std::string_view name;
        const char* message;
    };
    static APIError errorAmong(std::span<const NamedError> byCode, const AsyncOpError&);

    void build() override;
    std::string currentUserId() const;
    void fetchList(const AsyncOpHelper&, const std::string& operation, const char* member);
    virtual void onListFetched() {}
    // Absent if this event or leaderboard has no "clientExpr", or if the expression fails.
    rt::Value scoreOf(std::string_view kind, std::string_view id) const;

    AsyncOpManager& _operations;
    SystemServices& _system;
    rt::Value _configs = rt::Value::object();
    rt::Milliseconds _lastConfigRefresh = 0;

private:
    Backend& _backend;
    StateManager& _state;
    Configuration& _configuration;
    Parser& _parser;
    bool _configChanged = true;
    std::vector<AsyncOpHelper> _waiting;  // calls that wait for the list
};

}  // namespace game::gs
