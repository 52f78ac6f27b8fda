#include "services/analytics/TrackingManager.h"

#include "data/Log.h"
#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/device/CrashUploader.h"
#include "services/device/VersionChangeNotifier.h"
#include "services/player/User.h"

namespace game {
namespace {

std::string popupCode(std::string_view popup) {
    return "Zadoza" + std::string(popup);
}

}  // namespace

int TrackingManager::getItemBal(Text itemName) const {
    const bool tracked = itemName == "uranium" || itemName == "heist_bag" || itemName == "stars";
    return tracked ? Singleton::user().getCurrencyBalance(itemName) : -1;
}

void TrackingManager::roundStart(Text levelHash, int levelId) {
    record("ROUND_START", {{"room_id", levelId}, {"room_ver", levelHash}});
}

void TrackingManager::roundEnd(Text levelHash, int levelId, bool levelComplete, Map board) {
    record("ROUND_END",
           {{"room_id", levelId}, {"room_ver", levelHash}, {"won", levelComplete}, {"board", board}});
}

void TrackingManager::levelUp(int newLevel) {
    record("LEVEL_UP", {{"level", newLevel}});
}

void TrackingManager::gamePowerup(Text typeCD, Text itemId, const LevelDef*) {
    record("GAME_POWERUP", {{"type_cd", typeCD}, {"item_id", itemId}, {"quantity", 1}});
}

void TrackingManager::gamePowerUpCustomItem(Text typeCD, Map trackingData) {
    record("GAME_POWERUP", {{"type_cd", typeCD}}, trackingData);
}

void TrackingManager::onStoreBuy(Map purchase) {
    record(purchase["currency_type"] == "dollars" ? "GAME_STOREBUY" : "GAME_ITEMBUY", {}, purchase);
}

void TrackingManager::trackStickerPackPurchase(Text stickerPackId, int price) {
    record("GAME_ITEMBUY", {{"item_id", stickerPackId}, {"amount", price}});
}

void TrackingManager::trackHoloConvert(Text name, int stickersConverted) {
    record("GAME_POWERUP", {{"item_id", name}, {"item_qty", stickersConverted}});
}

void TrackingManager::trackMTX(Text, Map values) {
    record("MTX", {}, values);
}

void TrackingManager::gameBalance() {
    record("GAME_BALANCE");
}

void TrackingManager::pushGameBonus(Map map) {
    record("GAME_BONUS", {}, map);
}

void TrackingManager::gameBonus(Text currencyCD, int amount, Text source, Text bundleId) {
    record("GAME_BONUS",
           {{"currency_cd", currencyCD}, {"amount", amount}, {"source", source}, {"bundle_id", bundleId}});
}

void TrackingManager::gameBonusItem(Text itemId, int amount, Text source, Text bundleId) {
    record("GAME_BONUS",
           {{"item_id", itemId}, {"item_qty", amount}, {"source", source}, {"bundle_id", bundleId}});
}

void TrackingManager::collectionsBonus(Text itemId, int amount, Text currencyCd, Text origin) {
    record("GAME_BONUS",
           {{"item_id", itemId}, {"amount", amount}, {"currency_cd", currencyCd}, {"source", origin}});
}

void TrackingManager::firstLoginBonus(int amount) {
    collectionsBonus("initial_coins", amount, "coins", "fb_connect");
}

void TrackingManager::fbLoginBonus(int amount) {
    collectionsBonus("fb_connect", amount, "coins", "fb_connect");
}

void TrackingManager::socialReceiveGift(Text giftId, Text from, int amount, Text currencyCD) {
    record("GAME_BONUS",
           {{"gift_id", giftId}, {"sender_id", from}, {"amount", amount}, {"currency_cd", currencyCD}});
}

void TrackingManager::eocRewardsReceived(const EventGoalDef&, Text eventId) {
    record("GAME_BONUS", {{"event_id", "eoc_event"}, {"source", eventId}});
}

void TrackingManager::preGameBoosterAdReward(Text booster, int amount) {
    gameBonusItem(booster, amount, "pregameAd");
}

void TrackingManager::gameBonusAd(const AdReward& ad) {
    gameBonus(ad.currencyCD, ad.amount, ad.currentZone);
}

void TrackingManager::eventStarted(const EventDef&) {
    record("TASK_START", {{"event_id", "event"}});
}

void TrackingManager::eventGoalCompleted(const EventDef&, Text goalId) {
    record("TASK_UPDATE", {{"event_id", "event"}, {"sub_event_id", goalId}});
}

void TrackingManager::eocUserRank(int userRank, int userScore, bool) {
    record("TASK_UPDATE", {{"event_id", "eoc_event"}, {"score", userScore}, {"rank", userRank + 1}});
}

void TrackingManager::highRollersEventEnd(const EventDef&, int userRank, int userScore) {
    record("TASK_UPDATE", {{"event_id", "event"}, {"score", userScore}, {"rank", userRank + 1}});
}

void TrackingManager::teamPicked(const EventDef&, Text teamId) {
    record("TASK_UPDATE", {{"event_id", "event"}, {"sub_event_id", teamId}});
}

void TrackingManager::teamProgress(const UserEventProgressVO&) {
    record("TASK_UPDATE", {{"event_id", "event"}});
}

void TrackingManager::tvtRoundEnded(const UserEventProgressVO&) {
    record("ROUND_END");
}

void TrackingManager::questStart(const Quest&) {
    record("TASK_START", {{"event_id", "quest"}});
}

void TrackingManager::questProgress(const Quest&) {
    record("TASK_UPDATE", {{"event_id", "quest"}});
}

void TrackingManager::vessasSavingsStart() {
    record("TASK_START", {{"event_id", "vessasSavings"}});
}

void TrackingManager::vessasSavingsProgress(int newScore) {
    record("TASK_UPDATE", {{"event_id", "vessasSavings"}, {"task_assig_qty", newScore}});
}

void TrackingManager::dioramaStart(const DioramaDef&) {
    record("TASK_START", {{"event_id", "snapshot_unlock"}});
}

void TrackingManager::dioramaProgress(const DioramaDef&, Text) {
    record("TASK_UPDATE", {{"event_id", "snapshot_progress"}});
}

void TrackingManager::narrativeStart(const NarrativeSeason&) {
    record("TASK_START", {{"event_id", "narrative"}});
}

void TrackingManager::narrativeProgress(const NarrativeSeason&, int ctaCost) {
    record("TASK_UPDATE", {{"event_id", "narrative"}, {"task_req_qty", ctaCost}});
}

void TrackingManager::heistStart(bool isFree) {
    record("TASK_START", {{"event_id", "heist"}, {"task_req_qty", isFree ? 0 : 1}});
}

void TrackingManager::heistProgress(Map data) {
    record("TASK_UPDATE", {{"event_id", "heist"}}, data);
}

void TrackingManager::taskStart(Map map) {
    record("TASK_START", {}, map);
}

void TrackingManager::taskUpdate(Map map) {
    record("TASK_UPDATE", {}, map);
}

void TrackingManager::taskEnd(Map map) {
    record("TASK_END", {}, map);
}

void TrackingManager::appInitStart() {
    record("APP_INIT_START");
}

void TrackingManager::appInitEnd() {
    record("APP_INIT_END");
}

void TrackingManager::loadingTimesTracking(Text itemId, std::int64_t milliseconds) {
    record("APP_TIMESPAN", {{"item_id", itemId}, {"timespan", milliseconds}});
}

void TrackingManager::sessionStarted() {
    record("START_SESSION");
}

void TrackingManager::endSession() {
    record("END_SESSION");
}

void TrackingManager::lowMemory(int count) {
    record("LOW_MEMORY", {{"event_count", count}});
}

void TrackingManager::dlcCharacterMissing(Text characterName) {
    record("DLC_CHARACTER_MISSING", {{"character", characterName}});
}

void TrackingManager::dlcCharacterFound(Text characterName) {
    record("DLC_CHARACTER_FOUND", {{"character", characterName}});
}

void TrackingManager::abtestGroup(Text testId, Text groupId) {
    record("ABTEST_GROUP", {{"test_id", testId}, {"group_id", groupId}});
}

void TrackingManager::appAdNetwork(Map adNetworkEvent) {
    record(adNetworkEvent["id"].text());
}

void TrackingManager::gameTutorialstep(int stepNum, const TutorialStep& step) {
    record("GAME_TUTORIALSTEP", {{"step_num", stepNum}, {"ftue_num", step.ftueNum}, {"what", step.what}});
}

void TrackingManager::gameTutorialskip(int stepNum) {
    record("GAME_TUTORIALSKIP", {{"step_num", stepNum}});
}

void TrackingManager::appPopupShowed(Text popupCD) {
    Singleton::crashUploader().pushPopupStringId(popupCD);
    record("APP_POPUP_SHOWED", {{"popup_cd", popupCode(popupCD)}});
}

void TrackingManager::appPopupClicked(Text popupCD, Text clickCD, Text sku, Map extraParams) {
    Singleton::crashUploader().pushClickId(popupCD, clickCD, sku);
    record("APP_POPUP_CLICKED", {{"popup_cd", popupCode(popupCD)}, {"click_cd", clickCD}}, extraParams);
}

void TrackingManager::trackButtonClick(Text popupCD, Text clickCD, Map params) {
    record("APP_POPUP_CLICKED", {{"popup_cd", popupCD}, {"click_cd", clickCD}}, params);
}

void TrackingManager::mainMapBadgeClicked(Text eventId, Text itemId, int) {
    record("APP_ITEM_CLICKED", {{"event_id", eventId}, {"item_id", itemId}});
}

void TrackingManager::appItemShowed(Text itemId) {
    record("APP_ITEM_SHOWED", {{"item_id", itemId}});
}

void TrackingManager::appItemClicked(Text itemId, Text, Text) {
    record("APP_ITEM_CLICKED", {{"item_id", itemId}});
}

void TrackingManager::appItemLoadStart(Text itemId) {
    record("APP_ITEMLOAD_START", {{"item_id", itemId}});
}

void TrackingManager::appItemLoadEnd(Text itemId) {
    record("APP_ITEMLOAD_END", {{"item_id", itemId}});
}

void TrackingManager::appItemLoadStartAds(Text itemId, Text itemType) {
    record("APP_ITEMLOAD_START", {{"item_id", itemId}, {"item_type", itemType}});
}

void TrackingManager::appItemLoadEndAds(Text itemId, Text response, Text itemType) {
    record("APP_ITEMLOAD_END",
           {{"item_id", itemId}, {"item_type", itemType}, {"response", response == "true" ? "y" : "n"}});
}

void TrackingManager::appItemLoadEndShow(Text itemId, Text itemType) {
    record("APP_ITEMLOAD_END", {{"item_id", itemId}, {"item_type", itemType}});
}

void TrackingManager::socialClick(Text socialRef, Text trackingId, Text networkId) {
    record(trackingId, {{"social_ref", socialRef}, {"network", networkId}});
}

void TrackingManager::socialConnect(Text socialRef, Text) {
    record("SOCIAL_CONNECT", {{"social_ref", socialRef}});
}

void TrackingManager::socialAskGift(Text giftId, std::span<const std::string> to, Text) {
    for (const std::string& recipient : to)
        record("SOCIAL_ASKGIFT", {{"gift_id", giftId}, {"recipient_id", recipient}});
}

void TrackingManager::socialSendGift(Text giftId, std::span<const std::string> to, Text) {
    for (const std::string& recipient : to)
        record("SOCIAL_SENDGIFT", {{"gift_id", giftId}, {"recipient_id", recipient}});
}

void TrackingManager::socialShare(Text shareTypeCD) {
    record("SOCIAL_SHARE", {{"share_type_cd", shareTypeCD}});
}

void TrackingManager::sessionData(std::string_view, std::string_view, std::string_view, std::string_view) {
    const VersionChangeNotifier& version = Singleton::service<VersionChangeNotifier>();
    const char* type = version.isInstalled() ? "IN" : version.versionChanged() ? "UP" : "NONE";
    record("SESSION_DATA", {{"session_type", type}});
}

void TrackingManager::record(Text event, std::initializer_list<rt::Value::Member> parameters, Map more) {
    rt::Value entry = rt::Value::object(parameters);
    for (const auto& [key, value] : more.members()) entry.set(key, value);
    entry.set("event", event);
    rt::getLogger("Analytics").debug("%s", rt::toJson(entry).c_str());
    send(RECORDED, entry);
}

void LoadingTimeTracker::timeStart() {
    _start = rt::runtime().time().sinceStart();
}

std::int64_t LoadingTimeTracker::msSinceStart() const {
    return rt::runtime().time().sinceStart() - _start;
}

}  // namespace game
