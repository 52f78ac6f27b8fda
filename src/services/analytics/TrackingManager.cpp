#include "services/analytics/TrackingManager.h"

#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/ServicesManager.h"
#include "services/analytics/AnalyticsHooks.h"
#include "services/analytics/Logging.h"
#include "services/analytics/client/AnalyticsManager.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/device/CrashUploader.h"
#include "services/device/mobile/DeviceRecords.h"
#include "services/gs/GS.h"
#include "services/gs/core/Utils.h"
#include "services/gs/net/ServerInformation.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"

namespace game {

using namespace AnalyticsHooks;
using rt::Value;

namespace {

const std::string REVAMP = "Zadoza";  // appPopupShowed and appPopupClicked put it before the popup's code

constexpr struct {
    int id, number;
    const char *where, *what;
} VIGNETTES[] = {{101, 11, "New episode", "Vignette shown"},
                 {103, 29, "Vignette on level 5", "When user click the Play button"},
                 {104, 33, "Vignette on level 10", "When user click the Play button"},
                 {105, 43, "Vignette on level 16", "When user click the Play button"},
                 {106, 61, "End episode", "When level ends"},
                 {107, 62, "New episode", "Vignette shown"},
                 {30000, 48, "Vignette after level 16", "Vignette shown"}};

std::string inCapitals(std::string_view word) {
    std::string capitals;
    for (const unsigned char letter : word) capitals += char(std::toupper(letter));
    return capitals;
}

AnalyticsManager& client() {
    return AnalyticsManager::sharedInstance();
}

}  // namespace

TrackingManager& Singleton::trackingManager() {
    return servicesManager().getService<TrackingManager>();
}

void TrackingManager::init() {
    try {
        client().init(TrackingConfig::appId(), Singleton::gameConfig().VERSION, TrackingConfig::initData());
        _inited = true;
    } catch (const std::runtime_error& error) {
        _inited = false;
        Logging::trace("[TrackingManager]", "Error initializing: ", AnalyticsManager::NAME, " with ",
                       error.what());
    }
}

void TrackingManager::startSession() {
    if (!_inited) return;
    client().startSession();
    _available = true;
}

void TrackingManager::libEndSession() {
    if (_inited && _available) client().endSession();
}

void TrackingManager::flush() {
    try {
        client().flush();
    } catch (const std::runtime_error&) {
        Logging::logToKibana({"Error flushing TrackingManager"});
    }
}

void TrackingManager::pushToTrackingLib(Text id, const Map& values) {
    send(RECORDED, Value(values).set("event", id));
    if (!_inited || !_available) return;
    try {
        client().trackEvent(id, values);
    } catch (const std::runtime_error&) {
        // No session is open; the event is lost.
    }
}

void TrackingManager::pushValidated(Text id, const Map& values) {
    _analyticsValidator.validate(id, values);
    pushToTrackingLib(id, values);
}

void TrackingManager::pushAndFlush(Text id, const Map& values) {
    pushToTrackingLib(id, values);
    flush();
}

// ---- values that many events contain ----

int TrackingManager::whereThePlayerIs() {
    return isOnHub() ? Singleton::user().currentMapLevel() : RoundRecord::current().mapLevel();
}

// The highest unlocked level, or 1 until the player's profile is set up. Before that, EpisodesConfig is
// perhaps not loaded yet, and `unlockedLevelId` needs it.
int TrackingManager::levelCd() {
    return Singleton::user().inited() ? Singleton::user().unlockedLevelId() : 1;
}

int TrackingManager::roomId() {
    return isOnHub() ? 0 : RoundRecord::current().mapLevel();
}

int TrackingManager::roundId() {
    return Singleton::user().getLevelValue(User::ATTEMPTS, whereThePlayerIs());
}

Value TrackingManager::withBalances(Map map) {
    const User& user = Singleton::user();
    map.set("hc_bal", user.getCurrencyBalance("coins")).set("sc_bal", user.getCurrencyBalance("uranium"));
    return map.set("xc_bal", user.getCurrencyBalance("pearls"));
}

Value TrackingManager::withActiveEvents(Map map) {
    addActiveEvents(map);
    return map;
}

// ---- the start, and sessions ----

void TrackingManager::appInitStart() {
    pushToTrackingLib(APP_INIT_START);
}

void TrackingManager::appInitEnd() {
    pushToTrackingLib(APP_INIT_END);
}

void TrackingManager::loadingTimesTracking(Text itemId, std::int64_t milliseconds) {
    pushToTrackingLib(APP_TIMESPAN, Map::object({{"item_id", itemId}, {"timespan", milliseconds}}));
}

void TrackingManager::sessionStarted() {
    pushToTrackingLib(START_SESSION);
}

void TrackingManager::endSession() {
    pushToTrackingLib(END_SESSION);
}

void TrackingManager::lowMemory(int count) {
    pushToTrackingLib(LOW_MEMORY, Map::object({{"event_count", count}}));
}

void TrackingManager::dlcCharacterMissing(Text characterName) {
    pushToTrackingLib(DLC_CHARACTER_MISSING, Map::object({{"character_name", characterName}}));
}

void TrackingManager::dlcCharacterFound(Text characterName) {
    pushToTrackingLib(DLC_CHARACTER_FOUND, Map::object({{"character_name", characterName}}));
}

void TrackingManager::abtestGroup(Text testId, Text groupId) {
    pushToTrackingLib(ABTEST_GROUP, Map::object({{"test_id", testId}, {"group_id", groupId}}));
}

void TrackingManager::appAdNetwork(const AdNetworkEvent& event) {
    pushToTrackingLib(event.id, event.analyticsParams);
    if (!event.logInfo.empty() && BootstrapConfig::getFeaturesConfig()->sendATTInfoLogsToKibana)
        Logging::logToKibana({event.logInfo});
    if (!event.logError.empty()) Logging::logToKibana({event.logError});
}

void TrackingManager::vignetteShown(int vignetteID) {
    for (const auto& [id, number, where, what] : VIGNETTES)
        if (id == vignetteID) return gameTutorialstep(id, {number, where, what});
    gameTutorialstep(vignetteID);
}

// ---- what the player sees and touches ----

void TrackingManager::appPopupShowed(Text popupCD) {
    if (_inited && _available) Singleton::crashUploader().pushPopupStringId(popupCD);
    pushToTrackingLib(APP_POPUP_SHOWED,
                      Map::object({{"popup_cd", REVAMP + std::string(popupCD)}, {"level_cd", levelCd()}}));
}

void TrackingManager::appPopupClicked(Text popupCD, Text clickCD, Text sku, const Map& extraParams) {
    Singleton::crashUploader().pushClickId(popupCD, clickCD, sku);
    Map map = Map::object(
        {{"popup_cd", REVAMP + std::string(popupCD)}, {"click_cd", clickCD}, {"level_cd", levelCd()}});
    map.set("product_sku", ifGiven(sku));
    for (const auto& [key, value] : extraParams.members()) map.set(key, value);
    pushToTrackingLib(APP_POPUP_CLICKED, map);
}

void TrackingManager::trackButtonClick(Text popupCD, Text clickCD, Map params) {
    pushToTrackingLib(APP_POPUP_CLICKED,
                      params.set("popup_cd", popupCD).set("click_cd", clickCD).set("level_cd", levelCd()));
}

void TrackingManager::mainMapBadgeClicked(Text eventId, Text itemId, int sideMapLevelCd) {
    Map map = Map::object({{"event_id", eventId}, {"level_cd", levelCd()}, {"item_id", itemId}});
    if (sideMapLevelCd > -1) map.set("sidemap_level_cd", sideMapLevelCd);
    pushToTrackingLib(APP_ITEM_CLICKED, map);
}

Value TrackingManager::aboutItem(Text itemId) {
    return Map::object({{"item_id", itemId}, {"level_cd", levelCd()}, {"ad_network", AD_NETWORK}});
}

void TrackingManager::appItemShowed(Text itemId) {
    pushToTrackingLib(APP_ITEM_SHOWED, aboutItem(itemId).set("room_id", whereThePlayerIs()));
}

void TrackingManager::appItemClicked(Text itemId, Text backendId, Text tokenId) {
    Map map = aboutItem(itemId).set("room_id", whereThePlayerIs());
    pushToTrackingLib(APP_ITEM_CLICKED,
                      map.set("backend_id", ifGiven(backendId)).set("token_id", ifGiven(tokenId)));
}

void TrackingManager::appItemLoadStart(Text itemId) {
    pushToTrackingLib(APP_ITEMLOAD_START, aboutItem(itemId));
}

void TrackingManager::appItemLoadEnd(Text itemId) {
    pushToTrackingLib(APP_ITEMLOAD_END, aboutItem(itemId));
}

void TrackingManager::appItemLoadStartAds(Text itemId, Text itemType) {
    pushToTrackingLib(APP_ITEMLOAD_START, aboutItem(itemId).set("item_type", itemType));
}

void TrackingManager::appItemLoadEndAds(Text itemId, Text response, Text itemType) {
    pushToTrackingLib(
        APP_ITEMLOAD_END,
        aboutItem(itemId).set("item_type", itemType).set("response", response == "true" ? "y" : "n"));
}

void TrackingManager::appItemLoadEndShow(Text itemId, Text itemType) {
    pushToTrackingLib(APP_ITEMLOAD_END, aboutItem(itemId).set("item_type", itemType));
}

// ---- friends ----

void TrackingManager::socialClick(Text socialRef, Text trackingId, Text networkId) {
    pushToTrackingLib(trackingId, Map::object({{"social_ref", socialRef},
                                               {"level_cd", levelCd()},
                                               {"room_id", roomId()},
                                               {"network", inCapitals(networkId)}}));
}

// Deliberately leaves out the player's name, email address, birth date and gender.
void TrackingManager::socialConnect(Text socialRef, Text lastInviteId) {
    const std::string socialId = Singleton::gs().socialId();
    if (socialId.empty()) return pushToTrackingLib(SOCIAL_CONNECT);
    const Text network = gs::SocialUtils::extractNetwork(socialId);
    Map map = Map::object({{"social_ref", socialRef},
                           {"vantor_id", gs::playerAlias()},
                           {"level_cd", levelCd()},
                           {"room_id", roomId()},
                           {"round_id", roundId()},
                           {"network", inCapitals(network)}});
    if (network == gs::SocialUtils::FACEBOOKID)
        map.set("id", gs::SocialUtils::extractNetworkId(socialId))
            .set("last_invite_request_id", lastInviteId);
    pushToTrackingLib(SOCIAL_CONNECT, map);
}

void TrackingManager::socialShare(Text shareTypeCD) {
    pushToTrackingLib(SOCIAL_SHARE, Map::object({{"level_cd", levelCd()},
                                                 {"room_id", roomId()},
                                                 {"round_id", roundId()},
                                                 {"share_type_cd", shareTypeCD}}));
}

void LoadingTimeTracker::timeStart() {
    _start = rt::sinceStart();
    _text = "----";
}

void LoadingTimeTracker::timeStop() {
    _text = rt::numberToText(double(msSinceStart()) / 1000) + " sec";
}

std::int64_t LoadingTimeTracker::msSinceStart() const {
    return rt::sinceStart() - _start;
}

}  // namespace game
