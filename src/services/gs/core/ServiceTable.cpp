// The class for each service name. The names in the tables lack their prefix, "com.vantor.gs.".
#include "services/gs/core/APIError.h"
#include "services/gs/core/Injector.h"
#include "services/gs/state/FileStore.h"
#include "services/gs/state/StorePersistence.h"

namespace game::gs {
namespace {

using rt::Value;

const std::string PACKAGE = "com.vantor.gs.";

const Injectable<FileStore, Debug> FILE_STORE{"com.vantor.gs.store.FileStore"};
const Injectable<StorePersistence, AbstractStore> DIRECT{"com.vantor.gs.persist.StorePersistence"};
const Injectable<DelayedStorePersistence, AbstractStore> DELAYED{
    "com.vantor.gs.persist.DelayedStorePersistence"};
const Injectable<NullPersistence> FORGETFUL{"com.vantor.gs.persist.NullPersistence"};

constexpr std::pair<const char*, const char*> ON_A_DEVICE[] = {
    {"async.AsyncOpManager", "async.DefaultAsyncOpManager"},
    {"environment.Environment", "environment.DefaultEnvironment"},
    {"configuration.Configuration", "configuration.DefaultConfiguration"},
    {"persist.Persistence", "persist.DelayedStorePersistence"},
    {"persist.DeviceOnlyPersistence", "persist.Persistence"},
    {"persist.MandatoryPersistence", "persist.Persistence"},
    {"bootstrap.Bootstrap", "bootstrap.NullBootstrap"},
    {"connection.Connection", "connection.BackendConnection"},
    {"oob.OOBManager", "oob.SimpleOOBManager"},
    {"log.LogManager", "log.DefaultLogManager"},
    {"backend.Backend", "backend.HttpBackend"},
    {"system.SystemServices", "system.MarrowfenSystemServices"},
    {"services.ClientInformation", "services.ClientInformationService"},
    {"services.ServerInformation", "services.ServerInformationService"},
    {"achievements.Achievements", "achievements.DefaultAchievements"},
    {"inbox.Inbox", "inbox.DefaultInbox"},
    {"events.ServerEvents", "events.OOBServerEvents"},
    {"http.HttpManager", "http.DefaultHttpManager"},
    {"crm.CustomerRelationshipManager", "crm.DefaultCustomerRelationshipManager"},
    {"analytics.Analytics", "analytics.ExternalAnalytics"},
    {"watchdog.WatchDog", "watchdog.DefaultWatchDog"},
    {"file.FileSystem", "file.TarnwingFileSystem"},
    {"cache.CacheManager", "cache.LocalCacheManager"},
    {"id.IdentityManager", "id.AsyncOpIdentityManager"},
    {"dlc.DLC", "dlc.DefaultDLC"},
    {"quests.QuestManager", "quests.DefaultQuestManager"},
    {"expr.Parser", "expr.EngineParser"},
    {"companion.CompanionService", "companion.NullCompanionService"},
    {"companion.CompanionTimeoutService", "companion.DefaultCompanionTimeoutService"},
    {"metrics.MetricsService", "metrics.NullMetricsService"},
    {"chat.ChatManager", "chat.DefaultChatManager"},
    {"gifting.Gifting", "gifting.DefaultGifting"},
    {"trading.Trading", "trading.DefaultTrading"},
    {"currency.Wallet", "currency.PersistableWallet"},
    {"pvp.PVPEventManager", "pvp.AsyncOpPVPEventManager"},
    {"rating.Rating", "rating.DefaultRating"},
    {"companion.CompanionMessagesNotifier", "companion.DefaultCompanionMessagesNotifier"},
    {"leaderboard.LeaderboardManager", "leaderboard.AsyncOpLeaderboardManager"},
    {"clan.ClanManager", "clan.AsyncOpClanManager"},
    {"display.DisplayManager", "display.AsyncOpDisplayManager"},
    {"idmapper.IdMapper", "idmapper.AsyncOpIdMapper"},
    {"stateV1.StateManagerV1", "state.DefaultStateManager"},
    {"stateV2.StateManagerV2", "state.DeviceStateManager"},
    {"ccpa.CCPAService", "ccpa.DefaultCCPAService"},
    {"store.Store", "store.FileStore"},
};

constexpr std::pair<const char*, const char*> ON_THE_WEB[] = {
    {"persist.Persistence", "persist.NullPersistence"},
    {"persist.MandatoryPersistence", "persist.DelayedStorePersistence"},
    {"bootstrap.Bootstrap", "bootstrap.ServerBootstrap"},
    {"store.Store", "store.RemoteStore"},
};

}  // namespace

Value serviceTableFor(const Value& descriptor) {
    const Value& version = descriptor["version"];
    if (version != 1 && version != 2) throw APIError("API descriptor 'version' parameter not specified.");

    Value table;
    const auto bind = [&](const char* name, const char* target) {
        table.set(PACKAGE + name, PACKAGE + target);
    };
    for (const auto& [name, target] : ON_A_DEVICE) bind(name, target);
    table.set(PACKAGE + "worker.Worker", "*" + PACKAGE + "worker.TimerWorker");

    const bool isWeb = descriptor["platform"] == "web";
    if (descriptor["platform"] == "desktop") bind("store.Store", "store.SharedObjectStore");
    if (isWeb)
        for (const auto& [name, target] : ON_THE_WEB) bind(name, target);

    const char* first = isWeb ? "state.WebLegacyStateManager" : "state.DefaultStateManager";
    const char* second = isWeb ? "state.WebStateManager" : "state.DeviceStateManager";
    if (descriptor["enableModernState"].toBool()) {
        bind("state.StateManager", version == 1 ? "stateV1.StateManagerV1" : "stateV2.StateManagerV2");
        bind("stateV1.StateManagerV1", first);
        bind("stateV2.StateManagerV2", second);
    } else {
        bind("state.StateManager", version == 1 ? first : second);
    }

    for (const auto& [name, binding] : descriptor["di"].members()) table.set(name, binding);
    return table;
}

}  // namespace game::gs
