// The game-services client
//
// The client keeps the player's state and the game's other records on the device, keeps a copy of the state
// on the server, fetches the server's configuration and runs operations there. The game never waits for it:
// everything is read from the device, and changes that the server has missed are sent when it can be reached
// again.
//
//     core/    the client's own container of services, its log, its access to the device
//     net/     the queue of requests, their format, the data added to every request, operations
//     state/   the store, the synchronisation of the state, the wallet
//     live/    configuration, the remote log, cached and downloaded files
//     social/  accounts, profiles, clans, chat, gifts
//
// This class starts the client, and is the only part of it that most of the game uses: `Singleton::gs()`.
#pragma once
#include "services/gs/core/GSEvent.h"
#include "services/gs/net/AsyncOpHandler.h"
#include "services/gs/state/Persistence.h"

namespace game {

class ExternalAnalytics;

namespace gs {
class AsyncOpClanManager;
class AsyncOpDisplayManager;
class AsyncOpIdMapper;
class AsyncOpIdentityManager;
class AsyncOpLeaderboardManager;
class AsyncOpPVPEventManager;
class DefaultAchievements;
class DefaultCCPAService;
class DefaultChatManager;
class DefaultConfiguration;
class DefaultCustomerRelationshipManager;
class DefaultDLC;
class DefaultGifting;
class DefaultInbox;
class DefaultInjector;
class DefaultQuestManager;
class DefaultRating;
class DefaultTrading;
class DefaultWatchDog;
class LocalCacheManager;
class LogManager;
class PersistableWallet;
class StateManager;
}  // namespace gs

class GS : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "GS";
    // All our URLs begin with this. rt::Http::route redirects them to the server that is used now.
    static constexpr std::string_view HOME = "https://hollowmere.example/";
    static constexpr std::string_view FRESH_START_MARKER = "reset.data";

    // The client also sends the GSStateEvents SYNCED and RECOVERED, the social GSEvents and the
    // ConnectionStatusEvent.
    static constexpr rt::Message<> CONFIG_CHANGE = GSEvent::CONFIG_CHANGE;
    static constexpr rt::Message<GSStateEvent> STATE_CHANGE = GSStateEvent::CHANGE;
    static constexpr rt::Message<> STORAGE_LOW = GSEvent::STORAGE_LOW;
    static constexpr rt::Message<> STORAGE_FAILURE = GSEvent::STORAGE_FAILURE;
    static constexpr rt::Message<> STORAGE_DAMAGED{"gsStorageDamaged"};

    // ---- starting ----

    // Throws an APIError if the descriptor is incomplete. `ready` is never called before this returns. With
    // an identifier, this starts an additional client with a store of its own.
    void init(const rt::Value& descriptor, rt::Function<void(bool started)> ready,
              const std::string& identifier = {});
    GS* getAPI(const std::string& identifier);
    void reset(const std::string& identifier = {});  // if empty, resets all clients

    // Until this is true, state, configuration and records are only in memory, and the services below throw.
    bool isInitialized() const { return bool(_injector); }
    gs::DefaultInjector& services() const;  // `services().get<gs::Connection>()`

    // ---- the player's state ----

    const rt::Value& state() const;
    void edit(rt::Value::Path, rt::Value);
    void edit(rt::Value::Keys path, rt::Value value) { edit(rt::Value::Path(path), std::move(value)); }
    void update();    // contacts the server, even if nothing has changed
    void saveSoon();  // saves all changes together, usually in the next frame
    gs::PersistableWallet& wallet() const;

    // Records that stay on this device. An object registers with `persistence()`, and saves and recovers its
    // own data. Other data are saved under a key by `persist`, and read by `recover`.
    Persistence& persistence() { return *_persistence; }
    const rt::Value& recover(std::string_view key) const;
    void persist(std::string_view key, int version, rt::Value data);

    // Returns the damage to saved data that was found since the last call. Most damage is found before
    // anything listens for it. `Lost` means that the player's state could not be recovered.
    std::optional<StorageDamage> takeStorageDamage() { return std::exchange(_damage, std::nullopt); }
    const std::string& storageError() const { return _store->lastError(); }  // of the last write that failed

    // ---- what the server sends ----

    const rt::Value& config() const;  // document name -> the server's changes to that document
    void setConfig(rt::Value);        // replaces the server's changes to the named documents, for this run
    std::vector<std::string> configLabels() const;
    std::string clientId() const;  // the player's secret; empty until the server has sent it
    rt::Value cohort() const;
    rt::EventDispatcher& serverEvents() const;

    // The response is {r: result}, or has a member "_error". If the callback captures `this`, wrap it in
    // `guarded`.
    gs::AsyncOpHandler asyncOp(const std::string& name, rt::Value params = {},
                               rt::Function<void(const rt::Value& answer)> = {});

    // ---- the player's identity ----

    const rt::Value& getIdentifier(std::string_view name) const;
    void setIdentifier(std::string_view name, rt::Value);
    void setGameLocale(std::string);
    std::string socialId() const;
    void setSocialId(std::string);
    bool isSocialConnected() const;

    gs::AsyncOpDisplayManager& displayManager() const;
    gs::AsyncOpIdentityManager& identityManager() const;
    gs::AsyncOpIdMapper& idMapper() const;

    // ---- the server's services for games; each is created on first use ----

    gs::DefaultInbox& inbox() const;
    gs::DefaultCustomerRelationshipManager& crm() const;
    gs::AsyncOpPVPEventManager& pvp() const;
    gs::AsyncOpLeaderboardManager& leaderboard() const;
    gs::DefaultQuestManager& questManager() const;
    gs::DefaultAchievements& achievements() const;
    gs::AsyncOpClanManager& clanManager() const;
    gs::DefaultChatManager& chatManager() const;
    gs::DefaultGifting& gifting() const;
    gs::DefaultTrading& trading() const;
    gs::DefaultRating& rating() const;
    gs::DefaultCCPAService& ccpaService() const;
    ExternalAnalytics& analytics() const;

    // ---- only for protocol 1; this game uses protocol 2 ----

    void syncOp(const std::string& name, const rt::Value& params = {});
    void socialConnect(std::string_view network, std::string_view networkId, std::function<void(bool)>);
    void socialSync(std::function<void(bool)>);
    void socialDisconnect(std::function<void(bool)>);
    std::string socialNetwork() const;
    std::string socialNetworkId() const;

    // ---- other functions ----

    gs::StateManager& stateV1() const;
    gs::StateManager& stateV2() const;
    gs::LocalCacheManager& cache() const;
    gs::DefaultDLC& dlc() const;
    gs::DefaultWatchDog& watchdog() const;

    void gauge(std::string_view name, double value);
    void counter(std::string_view name, int increment);
    void startBenchmark(std::string_view name);
    int endBenchmark(std::string_view name);

    void registerGameEvent(std::string_view eventId, rt::Action);  // runs it each time the event is fired
    void fireGameEvent(std::string_view eventId);
    rt::Value debug(std::string_view flag, rt::Value value = true) { return _debug->setDebug(flag, value); }

protected:
    void build() override;
    void ending() override;

private:
    void prepare();
    void start(const rt::Value& descriptor);
    void openStore(const rt::Value& descriptor);
    void passOnEvents();
    void onBootstrapped(bool success, const rt::Function<void(bool)>& ready);
    void finishFreshStart();
    void stop();
    gs::StateManager& stateManager() const;

    rt::Ref<Debug> _debug = rt::make<Debug>();
    rt::Ref<gs::LogManager> _console;
    rt::Ref<AbstractStore> _store;
    rt::Ref<Persistence> _persistence;
    rt::Ref<gs::DefaultInjector> _injector;
    // Two services that are needed too often to look them up each time.
    gs::StateManager* _stateManager = nullptr;
    gs::DefaultConfiguration* _configuration = nullptr;
    rt::Scope _running{*this};

    rt::Value _beforeInit;
    std::optional<StorageDamage> _damage;
    std::map<std::string, rt::Ref<GS>> _furtherClients;
    bool _isFurtherClient = false;
};
using Client = GS;

}  // namespace game
