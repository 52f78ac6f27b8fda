#pragma once
#include "services/gs/contests/ContestClient.h"

namespace game::gs {

namespace PvpEvent {
constexpr rt::Message<> USER_ID_CHANGED{"vantorUserIdChanged"};
}

// The server's versus events and the player's group in each. The functions that take callbacks return the
// last known data at once, and pass the server's response to a callback later. `getEvents` returns {events},
// and the others return {eventId, group, opponents}.
class AsyncOpPVPEventManager : public ContestClient, private Persistable {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.pvp.PVPEventManager";
    static constexpr rt::Milliseconds DEFAULT_EXPIRES_AT_LENGTH = 1'209'600'000;
    using Id = const std::string&;

    AsyncOpPVPEventManager(AsyncOpManager& operations, SystemServices& system, Backend& backend,
                           StateManager& state, Configuration& configuration, Parser& parser,
                           DeviceOnlyPersistence& persistence)
        : ContestClient(operations, system, backend, state, configuration, parser),
          _persistence(persistence) {}

    std::string userId();
    rt::Value getEvents(Success, Failure);
    rt::Value getCachedInfo(Id eventId);
    rt::Value getGroup(Id eventId, Success, Failure);        // joins a group if necessary
    rt::Value fetchGroupInfo(Id eventId, Success, Failure);  // never joins a group
    rt::Value updateScore(Id eventId, Success, Failure);
    rt::Value updateLevelScore(Id eventId, double levelId, Success, Failure);
    rt::Value claimReward(Id eventId, Success, Failure);
    rt::Value calculateReward(Id eventId, Success, Failure);  // does not claim the reward
    rt::Value ackReward(Id eventId, Success, Failure);

private:
    void build() override;
    std::string_view defaultKey() const override { return "com.vantor.gs.pvp.AsyncOpPVPEventManager"; }
    int persistableVersion() const override { return 2; }
    void recover(std::string_view, int storedVersion, const rt::Value& blob) override;
    rt::Value persist(std::string_view) override;
    void onListFetched() override { _persistence.persist(*this); }

    AsyncOpHelper helper(Success, Failure);
    rt::Value getParams(Id eventId, double levelId = -1);
    rt::Value ask(const std::string& operation, const rt::Value& params, Success, Failure);
    void setCachedResponse(Id eventId, const rt::Value& answer);
    void removeExpiredEvents();

    DeviceOnlyPersistence& _persistence;
    PersistenceHandle _handle;
    rt::Value _cachedResponses = rt::Value::object();
    std::string _lastUserId;  // the player to whom the cached responses belong
};
using PVPEventManager = AsyncOpPVPEventManager;

}  // namespace game::gs
