// The functions of GS that the game uses. Each is implemented by one of the client's services.
#include "data/OverlayUtils.h"
#include "services/ServicesManager.h"
#include "services/analytics/purchases/ExternalAnalytics.h"
#include "services/gs/GS.h"
#include "services/gs/contests/LeaderboardManager.h"
#include "services/gs/contests/PVPEventManager.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/MetricsService.h"
#include "services/gs/core/Utils.h"
#include "services/gs/crm/CustomerRelationshipManager.h"
#include "services/gs/live/CCPAService.h"
#include "services/gs/live/CacheManager.h"
#include "services/gs/live/DefaultDLC.h"
#include "services/gs/net/ClientInformation.h"
#include "services/gs/net/ServerEvents.h"
#include "services/gs/net/ServerInformation.h"
#include "services/gs/net/WatchDog.h"
#include "services/gs/quests/Achievements.h"
#include "services/gs/quests/QuestManager.h"
#include "services/gs/social/ChatManager.h"
#include "services/gs/social/ClanManager.h"
#include "services/gs/social/Gifting.h"
#include "services/gs/social/IdMapper.h"
#include "services/gs/social/IdentityManager.h"
#include "services/gs/social/Inbox.h"
#include "services/gs/social/Rating.h"
#include "services/gs/social/Trading.h"
#include "services/gs/state/Wallet.h"

namespace game {

using rt::Value;

static constexpr gs::Logger LOG = gs::getLogger("com.vantor.gs.ConcreteAPI");
static const gs::Injectable<gs::NullMetricsService> METRICS{"com.vantor.gs.metrics.NullMetricsService"};

gs::Injector& GS::services() const {
    if (!_injector) throw APIError("GS API must be initialized before use");
    return *_injector;
}

// ---- the player's state ----

gs::StateManager& GS::stateManager() const {
    return services().get<gs::StateManager>();
}

const Value& GS::state() const {
    return _stateManager ? _stateManager->userState() : _beforeInit["state"];
}

void GS::edit(Value::Path path, Value value) {
    if (_stateManager) return _stateManager->edit(path, std::move(value));
    _beforeInit.set("state", Value(state()).set(path, std::move(value)));
}

void GS::update() {
    stateManager().update();
}

void GS::saveSoon() {
    _store->commitSoon();
}

gs::Wallet& GS::wallet() const {
    return services().get<gs::Wallet>();
}

const Value& GS::recover(std::string_view key) const {
    return _store->initialized() ? _store->getValue(key)["d"] : _beforeInit["records"][key];
}

void GS::persist(std::string_view key, int version, Value data) {
    if (!_store->initialized()) return void(_beforeInit.set({"records", key}, std::move(data)));
    const Value entry = Value::object({{"v", version}, {"d", std::move(data)}});
    if (entry != _store->getValue(key)) _store->setValue(key, entry);
}

// ---- what the server sends ----

const Value& GS::config() const {
    return _configuration ? _configuration->data() : _beforeInit["config"];
}

void GS::setConfig(Value documents) {
    Value overlay = Value::object();
    for (const auto& [name, document] : documents.members())
        overlay.set(std::string(rt::OverlayUtils::REPLACEMENT_KEY) + name, document);
    if (_configuration) return _configuration->setOverlay(overlay, gs::Configuration::Earlier::Go);
    _beforeInit.set("config", std::move(documents));
    send(CONFIG_CHANGE);
}

std::vector<std::string> GS::configLabels() const {
    return _configuration ? _configuration->labels() : std::vector<std::string>();
}

std::string GS::clientId() const {
    return isInitialized() ? services().get<gs::ServerInformation>().getMap()["clientId"].toString() : "";
}

Value GS::cohort() const {
    return services().get<gs::ServerInformation>().cohort();
}

// Before the start the server sends nothing, so any dispatcher will do.
rt::EventDispatcher& GS::serverEvents() const {
    if (!isInitialized()) return *_debug;
    return services().get<gs::ServerEvents>();
}

gs::AsyncOpHandler GS::asyncOp(const std::string& name, Value params,
                               rt::Function<void(const Value&)> callback) {
    LOG.debug("asyncOp(%s, %s)", name, gs::redacted(params));
    return services().get<gs::AsyncOpManager>().asyncOp(name, std::move(params), std::move(callback));
}

// ---- the player's identity ----

const Value& GS::getIdentifier(std::string_view name) const {
    if (!isInitialized()) return _beforeInit["identifiers"][name];
    return services().get<gs::ClientInformation>().getIdentifier(name);
}

void GS::setIdentifier(std::string_view name, Value value) {
    if (!isInitialized()) return void(_beforeInit.set({"identifiers", name}, std::move(value)));
    services().get<gs::ClientInformation>().setIdentifier(name, std::move(value));
}

void GS::setGameLocale(std::string locale) {
    services().get<gs::SystemServices>().setGameLocale(std::move(locale));
}

std::string GS::socialId() const {
    return _stateManager ? _stateManager->socialId() : "";
}

void GS::setSocialId(std::string id) {
    stateManager().setSocialId(std::move(id));
}

bool GS::isSocialConnected() const {
    return _stateManager && _stateManager->isSocialConnected();
}

gs::DisplayManager& GS::displayManager() const {
    return services().get<gs::DisplayManager>();
}

gs::IdentityManager& GS::identityManager() const {
    return services().get<gs::IdentityManager>();
}

gs::IdMapper& GS::idMapper() const {
    return services().get<gs::IdMapper>();
}

// ---- the server's services for games ----

gs::Inbox& GS::inbox() const {
    return services().get<gs::Inbox>();
}

gs::CustomerRelationshipManager& GS::crm() const {
    return services().get<gs::CustomerRelationshipManager>();
}

gs::PVPEventManager& GS::pvp() const {
    return services().get<gs::PVPEventManager>();
}

gs::LeaderboardManager& GS::leaderboard() const {
    return services().get<gs::LeaderboardManager>();
}

gs::QuestManager& GS::questManager() const {
    return services().get<gs::QuestManager>();
}

gs::Achievements& GS::achievements() const {
    return services().get<gs::Achievements>();
}

gs::ClanManager& GS::clanManager() const {
    return services().get<gs::ClanManager>();
}

gs::ChatManager& GS::chatManager() const {
    return services().get<gs::ChatManager>();
}

gs::Gifting& GS::gifting() const {
    return services().get<gs::Gifting>();
}

gs::Trading& GS::trading() const {
    return services().get<gs::Trading>();
}

gs::Rating& GS::rating() const {
    return services().get<gs::Rating>();
}

gs::CCPAService& GS::ccpaService() const {
    return services().get<gs::CCPAService>();
}

ExternalAnalytics& GS::analytics() const {
    return Singleton::service<ExternalAnalytics>();
}

// ---- protocol 1 ----

void GS::syncOp(const std::string& name, const Value& params) {
    LOG.debug("syncOp(%s, %s)", name, gs::redacted(params));
    stateManager().syncOp(name, params);
}

void GS::socialConnect(std::string_view network, std::string_view networkId,
                       std::function<void(bool)> callback) {
    const bool resets = debug(DebugFlags::RESET_SOCIAL_STATE, false).toBool();
    LOG.debug("socialConnect(%s, %s), reset=%s", network, networkId, resets);
    Value params = Value::object({{"n", network}, {"i", networkId}});
    stateManager().asyncOp("_sc", resets ? params.set("r", true) : params, std::move(callback));
}

void GS::socialSync(std::function<void(bool)> callback) {
    LOG.debug("socialSync()");
    stateManager().asyncOp("_ss", {}, std::move(callback));
}

void GS::socialDisconnect(std::function<void(bool)> callback) {
    LOG.debug("SocialDisconnect()");
    stateManager().asyncOp("_sd", {}, std::move(callback));
}

std::string GS::socialNetwork() const {
    return stateManager().socialNetwork();
}

std::string GS::socialNetworkId() const {
    return stateManager().socialNetworkId();
}

// ---- other functions ----

gs::StateManager& GS::stateV1() const {
    return services().get<gs::StateManagerV1>();
}

gs::StateManager& GS::stateV2() const {
    return services().get<gs::StateManagerV2>();
}

gs::CacheManager& GS::cache() const {
    return services().get<gs::CacheManager>();
}

gs::DLC& GS::dlc() const {
    return services().get<gs::DLC>();
}

gs::WatchDog& GS::watchdog() const {
    return services().get<gs::WatchDog>();
}

void GS::gauge(std::string_view name, double value) {
    services().get<gs::MetricsService>().gauge(name, value);
}

void GS::counter(std::string_view name, int increment) {
    services().get<gs::MetricsService>().counter(name, increment);
}

void GS::startBenchmark(std::string_view name) {
    services().get<gs::MetricsService>().startBenchmark(name);
}

int GS::endBenchmark(std::string_view name) {
    return services().get<gs::MetricsService>().endBenchmark(name);
}

void GS::registerGameEvent(std::string_view eventId, rt::Action callback) {
    _running.on(services().get<gs::SystemServices>(), rt::Message<>{rt::Name::of(eventId)},
                std::move(callback));
}

void GS::fireGameEvent(std::string_view eventId) {
    services().get<gs::SystemServices>().notifyEvent(eventId);
}

}  // namespace game
