// Reports what the player is given, mostly as GAME_BONUS events.
#include "services/ServicesManager.h"
#include "services/analytics/AnalyticsHooks.h"
#include "services/analytics/InboxSize.h"
#include "services/analytics/TrackingManager.h"
#include "services/analytics/purchases/ExternalAnalytics.h"
#include "services/player/User.h"

namespace game {

using namespace AnalyticsHooks;
using rt::Value;

namespace {

bool isBooster(std::string_view type) {
    return type == User::BOOSTER || type == User::PREGAME_BOOSTER;
}

Value ifHeld(std::string_view item) {
    const int balance = TrackingManager::getItemBal(item);
    return balance < 0 ? Value() : balance;
}

}  // namespace

void TrackingManager::pushGameBonus(Map map) {
    pushValidated(GAME_BONUS, withBalances(map.set("room_id", roomId()).set("level_cd", levelCd())));
}

void TrackingManager::gameBonus(Text currencyCD, int amount, Text source, Text bundleId) {
    Map map = Map::object({{"item_qty", amount}});
    if (!isBooster(currencyCD)) map.set("currency_cd", currencyCD);
    if (currencyCD == "coins") map.set("item_qty", 1).set("amount", amount).set("item_id", "coins");
    pushGameBonus(withActiveEvents(map.set("source", ifGiven(source)).set("bundle_id", ifGiven(bundleId))));
}

void TrackingManager::gameBonusItem(Text itemId, int amount, Text source, Text bundleId) {
    Map map = Map::object({{"item_id", itemId}, {"item_qty", 1}});
    if (itemId != "unlimited_lives") map.set("item_qty", amount).set("item_bal", ifHeld(itemId));
    pushGameBonus(withActiveEvents(map.set("source", ifGiven(source)).set("bundle_id", ifGiven(bundleId))));
}

void TrackingManager::collectionsBonus(Text itemId, int amount, Text currencyCd, Text origin) {
    Map map = Map::object({{"item_id", itemId}, {"source", origin}});
    if (isBooster(currencyCd) || currencyCd == "stars")
        map.set("item_bal", getItemBal(itemId)).set("item_qty", amount);
    else
        map.set("currency_cd", currencyCd).set("amount", amount);
    pushGameBonus(withActiveEvents(map));
    flush();
}

void TrackingManager::loginBonus(Text itemId, int amount) {
    pushGameBonus(Map::object(
        {{"currency_cd", "coins"}, {"amount", amount}, {"item_id", itemId}, {"source", "fb_connect"}}));
    flush();
}

void TrackingManager::socialReceiveGift(Text giftId, Text from, int amount, Text currencyCD) {
    pushGameBonus(withActiveEvents(Map::object({{"round_id", roundId()},
                                                {"gift_id", giftId},
                                                {"sender_id", from},
                                                {"amount", amount},
                                                {"currency_cd", currencyCD},
                                                {"source", "social_gift"},
                                                {"inbox_size", inboxSize() - 1}})));
}

void TrackingManager::preGameBoosterAdReward(Text booster, int amount) {
    const User& user = Singleton::user();
    Map map = Map::object({{"room_id", roomId()},
                           {"level_cd", whereThePlayerIs()},
                           {"hc_bal", user.getCurrencyBalance("coins")},
                           {"source", "pregameAd"},
                           {"item_id", booster},
                           {"item_qty", 1}});
    addActiveEvents(map.set("item_bal", ifHeld(booster)));
    for (int each = 0; each < amount; ++each) pushValidated(GAME_BONUS, map);
}

void TrackingManager::gameBonusAd(const AdReward& ad) {
    const std::string& prefix =
        ad.currentZone == "OOL" || ad.currentZone == "OOM" ? ad.currentZone : ad.currencyCD;
    Map map = Map::object({{"item_id", (prefix.empty() ? "" : prefix + "-").append(AD_NETWORK)},
                           {"currency_cd", ad.currencyCD},
                           {"amount", ad.amount},
                           {"ad_network", AD_NETWORK},
                           {"backend_id", ad.backendId},
                           {"token_id", ad.tokenId},
                           {"origin", ad.origin},
                           {"source", ad.currentZone},
                           {"completion", ad.completion}});
    if (ad.duration != -1) map.set("duration", ad.duration);
    pushGameBonus(withActiveEvents(map));
}

void TrackingManager::trackHoloConvert(Text name, int stickersConverted) {
    Map map = withBalances(withActiveEvents(Map::object({{"item_id", name.substr(0, name.find('-'))},
                                                         {"item_qty", stickersConverted},
                                                         {"item_bal", 1},
                                                         {"level_cd", levelCd()}})));
    pushValidated(GAME_POWERUP, map);
    pushValidated(GAME_BONUS, map.set("item_id", name).set("item_qty", 1));
}

void TrackingManager::trackMTX(Text, const MTXTrackingData& values) {
    if (_inited && _available) Singleton::service<ExternalAnalytics>().trackMTX(values);
}

}  // namespace game
