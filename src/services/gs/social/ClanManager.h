#pragma once
#include "services/gs/net/ServerEvents.h"
#include "services/gs/social/Clan.h"

namespace game::gs {

struct ClanManagerEvent {
    static constexpr rt::Message<ClanManagerEvent> CONNECT{"connect"};  // clan
    // Sent with the clanId of the clan that the player has left.
    static constexpr rt::Message<ClanManagerEvent> DISCONNECT{"disconnect"};
    static constexpr rt::Message<ClanManagerEvent> USER_ID_CHANGE{"user_id_change"};  // userId
    static constexpr rt::Message<> SYNC_START{"sync_start"};
    static constexpr rt::Message<> SYNC_FAIL{"sync_fail"};
    static constexpr rt::Message<> SYNC_SUCCESS{"sync_success"};

    rt::Ref<Clan> clan;
    std::string clanId, userId;
};

// Knows the player's clan, and creates and finds clans. Its data are saved on the device. The server's events
// and a "user sync" keep them up to date.
class AsyncOpClanManager : public rt::EventDispatcher, public Lifecycle, private Persistable {
public:
    static constexpr std::string_view SERVICE = "com.vantor.gs.clan.ClanManager";
    static constexpr int MAX_USER_SYNC_RETRIES = 10;
    using Value = rt::Value;
    using Created = std::function<void(const rt::Ref<Clan>&)>;
    using Found = std::function<void(const std::vector<rt::Ref<Clan>>&)>;

    AsyncOpClanManager(Backend& backend, ServerEvents& serverEvents, AsyncOpManager& operations,
                       MandatoryPersistence& persistence, SystemServices& system)
        : _backend(backend), _serverEvents(serverEvents), _operations(operations), _persistence(persistence),
          _system(system) {}

    bool syncing() const { return _syncing; }
    std::string userId() const { return _userId.empty() ? _backend.clientId() : _userId; }
    const Value& bans() const { return _bans; }  // bans, invites and requests have clan ids as keys
    const Value& invites() const { return _invites; }
    const Value& requests() const { return _requests; }
    rt::Ref<Clan> currentClan() const { return _syncing ? nullptr : _clan; }

    void create(const std::string& name, Created created, Failure failure) {
        createWithData(name, Value::object(), std::move(created), std::move(failure));
    }
    void createWithData(const std::string& name, Value data, Created, Failure);  // may call Failure at once
    void search(const Value& filters, const Value& ordering, double limit, double offset, Found, Failure);
    void syncUser();

    // ---- called by its clans ----
    APIError mapErrorCode(const AsyncOpError&);
    void flush() { _persistence.persist(*this); }

    void onStartup() override;

protected:
    void build() override;

private:
    std::string_view defaultKey() const override { return "com.vantor.gs.clan.AsyncOpClanManager"; }
    int persistableVersion() const override { return 1; }
    void recover(std::string_view, int storedVersion, const Value& blob) override;
    Value persist(std::string_view) override;

    void sendUserSync(int attempt);
    void takeUser(const Value& user);
    void enter(const std::string& clanId, const Value& record);
    void leave();
    void ask(const std::string& operation, Value params, std::function<void(const Value& result)>, Failure);
    rt::Ref<Clan> makeClan(const std::string& id, const Value& record);

    void onClanConnect(const Value& data);
    void onClanDisconnect(const Value& data);
    void onClanChange(const Value& data);

    Backend& _backend;
    ServerEvents& _serverEvents;
    AsyncOpManager& _operations;
    MandatoryPersistence& _persistence;
    SystemServices& _system;
    PersistenceHandle _handle;

    std::string _userId, _clanId;
    rt::Ref<Clan> _clan;
    Value _bans = Value::object(), _invites = Value::object(), _requests = Value::object();
    bool _syncing = false;
    std::optional<ExponentialBackOff> _backOff;
};
using ClanManager = AsyncOpClanManager;

}  // namespace game::gs
