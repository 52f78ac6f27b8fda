#include "board/boosters/BoosterType.h"
#include "board/definitions/LevelDef.h"
#include "features/collections/CollectibleManager.h"
#include "features/level/keepplaying/DBAdditionPersistence.h"
#include "features/level/keepplaying/ExtraMoves.h"
#include "features/store/OfferConditionsManager.h"
#include "features/store/StoreManager.h"
#include "features/tracking/Facts.h"
#include "services/ServicesManager.h"
#include "services/analytics/AnalyticsHooks.h"
#include "services/analytics/TrackingManager.h"
#include "services/config/BootstrapConfig.h"
#include "services/config/ConfigsNames.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"

#include <cmath>

namespace game {

using namespace AnalyticsHooks;
using rt::Value;

Value tracking::helicopterOffer() {
    const Value state = Singleton::user().getFeatureData("ZivuzodeduSale", "offerData");
    if (state.isNothing()) return {};
    OfferConditionsManager offer("ZivuzodeduSale");
    offer.initData(state);
    return offer.getTrackingData();
}

namespace {

int listPrice(const Value& purchase) {
    return int(std::lround(purchase["price_per_unit"].toDouble() * purchase["amount"].toDouble()));
}

int pricePaid(const Value& purchase) {
    const double special = purchase["costOverride"].toDouble();
    return special > 0 ? int(std::lround(special)) : listPrice(purchase);
}

void add(Value& map, std::string_view key, int amount) {
    map.set(key, map[key].toInt() + amount);
}

const LevelDef* levelNumbered(int id) {
    return Singleton::service<LevelDictionary>().find(id);
}

void addExtraMovesOffer(Value& map, const Value& purchase) {
    const LevelDef* level = levelNumbered(RoundRecord::current().level);
    if (!level) return;
    const auto offer = ExtraMovesFactory::getController(KeepPlayingExtraMovesModes::DBADDITION, *level)
                           ->getStoreObject(purchase["name"].text());
    const int moves = offer ? offer->rewards["moves"].toInt() : 0;
    const DBAdditionPersistence& saved = DBAdditionPersistence::getInstance();
    map.set("item_id", "kp_DbPlusXMovesBooster").set("item_qty", moves).set("amount", listPrice(purchase));
    map.set("db_addition_attemp_offer", saved.getThreshold(level->numericId, level->sourceType));
    map.set("db_addition_moves_offered", moves).set("tier", saved.getBuyTier());
}

Value everythingHeld() {
    const User& user = Singleton::user();
    Value held = Value::object();
    const Value inGame = user.gameBoosters(), preGame = user.pregameBoosters();
    for (const rt::Name name : BoosterType::MID_GAME_BOOSTERS) held.set(name.text(), inGame[name.text()]);
    for (const rt::Name name : BoosterType::PRE_GAME_BOOSTERS)
        if (preGame.has(name.text()) && held[name.text()].toInt() == 0)
            held.set(name.text(), preGame[name.text()]);
    const Value stickers = user.getFeatureData("Stickers", "stickers");
    for (const auto& [id, record] : stickers.members()) held.set(id, record);

    Value tokens = Value::object();
    const Value seasons = BootstrapConfig::getConfig(ConfigsNames::SEASONAL_NARRATIVE_CONFIG)["seasons"];
    for (const Value& season : seasons.elements()) {
        const std::string prefix = season["prefix"].toString();
        tokens.set(prefix, user.getCurrencyBalance("seasonal_token_" + prefix, User::Shown::Truly,
                                                   StoreManager::SEASONAL_TOKEN));
    }
    return held.set("seasonal_token", tokens);
}

}  // namespace

int TrackingManager::getItemBal(Text itemName) {
    if (itemName == "double_rainbow") itemName = "rainbow_double";
    if (Singleton::collectibleManager().hasComponentByName(itemName)) return 1;
    for (const Text type : {User::PREGAME_BOOSTER, User::BOOSTER})
        if (Singleton::storeManager().getStoreItem(type, itemName))
            return Singleton::user().getBooster(type, itemName);
    return StoreManager::isTrackedCurrency(itemName) ? Singleton::user().getCurrencyBalance(itemName) : -1;
}

void TrackingManager::onStoreBuy(const Value& purchase) {
    const Text currency = purchase["currency_type"].text(), source = purchase["source"].text();
    const bool isBundle = purchase["type"] == StoreManager::BUNDLE;
    const LevelDef* level = levelNumbered(RoundRecord::current().level);

    Map map = withActiveEvents(withBalances(Map::object({{"room_id", roomId()}, {"level_cd", levelCd()}})));
    if (!isOnHub()) map.set("round_id", roundId());
    if (!isOnHub() && tracking::isEndOfContent(level))
        map.set("room_id", "EOC_" + std::to_string(level->numericId));
    map.set("source", ifGiven(source)).set("bundle_id", ifGiven(purchase["sku"].text()));
    if (source == StoreManager::ZIVUZODEDU) map.set("zivuzodedu", tracking::helicopterOffer());
    const int unlimitedLives = std::max(0, Singleton::lifeManager().timeLeftForInfiniteSeconds());

    if (currency == StoreManager::DOLLARS) {
        map.set("currency_cd", isBundle ? "coins" : purchase["name"])
            .set("item_sku", purchase["sku"])
            .set("amount", purchase["amount"]);
        add(map, "hc_bal", purchase["amount"].toInt());
        map.set("store_transaction_id", purchase["mtx"]["storeTransactionId"]);
        pushValidated(GAME_STOREBUY, map.set("unlimited_lives", unlimitedLives));
    }
    if (currency == StoreManager::STARS)
        trackStarsSpent(purchase, map);
    else if (isBundle)
        trackBundle(purchase, currency == StoreManager::DOLLARS ? map["hc_bal"] : Value());
    else if (currency != StoreManager::DOLLARS)
        trackItemBuy(purchase, map.set("unlimited_lives", unlimitedLives));
    flush();
}

void TrackingManager::trackStarsSpent(const Value& purchase, Map map) {
    map.set("item_id", "stars").set("item_qty", pricePaid(purchase)).set("item_bal", getItemBal("stars"));
    pushValidated(GAME_POWERUP, map.set("room_id", roomId()).set("source", purchase["type"]));
}

void TrackingManager::trackBundle(const Value& purchase, const Value& coinsAfterwards) {
    for (const Value& object : purchase["objects"].elements()) {
        const std::string name = object["name"].toString();
        const bool isFreeBooster = object["type"] == StoreManager::UNLIMITED_BOOSTERS;
        const bool isTimed = isFreeBooster || name == StoreManager::UNLIMITED_LIVES;
        const int amount = object["amount"].toInt(), balance = getItemBal(name) + amount;

        Map map =
            withActiveEvents(withBalances(Map::object({{"level_cd", levelCd()}, {"room_id", roomId()}})));
        map.set("item_id", isFreeBooster && !name.starts_with("unlimited_") ? "unlimited_" + name : name);
        map.set("hc_bal", coinsAfterwards)
            .set("bundle_id", purchase["sku"])
            .set("source", purchase["source"]);
        map.set("item_qty", isTimed || name == StoreManager::COINS ? 1 : amount);
        if (name == StoreManager::COINS) map.set("amount", amount);
        if (!isTimed && balance >= 0) map.set("item_bal", balance);
        pushValidated(GAME_BONUS, map);
    }
}

// Most purchases take effect only after this report, so the new balances are computed here.
void TrackingManager::trackItemBuy(const Value& purchase, Map map) {
    const Text currency = purchase["currency_type"].text(), type = purchase["type"].text(),
               name = purchase["name"].text();
    const int price = pricePaid(purchase), amount = purchase["amount"].toInt();
    const int due = purchase["isPaid"].toBool() ? 0 : price;
    const int held =
        currency == StoreManager::URANIUM ? getItemBal(name) : std::max(getItemBal(name), 0) + amount;

    map.set("currency_cd", currency).set("item_id", name).set("amount", price).set("item_qty", amount);
    if (name.find("keep_playing_tier_") != Text::npos) map.set("bundle_id", name);
    if (held >= 0) map.set("item_bal", held);
    if (currency == StoreManager::COINS) add(map, "hc_bal", -due);
    if (currency == StoreManager::URANIUM) add(map, "sc_bal", -due);

    if (type == StoreManager::URANIUM) add(map, "sc_bal", amount);
    if (type == StoreManager::PEARLS) add(map, "xc_bal", amount);
    if (type == StoreManager::NARRATIVE)
        add(map.set("item_id", purchase["variations"]["nextPart"]).set("item_bal", 0), "xc_bal", -price);
    if (type == StoreManager::QUEST_BOOST) map.set("item_id", type).set("item_qty", 1).remove("item_bal");
    if (type == StoreManager::STICKER) map.set("item_qty", 1).set("item_bal", held >= 0 ? held : 1);
    if (purchase["source"] == KeepPlayingExtraMovesModes::DBADDITION) addExtraMovesOffer(map, purchase);
    pushValidated(GAME_ITEMBUY, map);
}

void TrackingManager::trackStickerPackPurchase(Text stickerPackId, int price) {
    onStoreBuy(Value::object({{"amount", 1},
                              {"price_per_unit", price},
                              {"currency_type", "uranium"},
                              {"isPaid", true},
                              {"name", stickerPackId},
                              {"type", "sticker"}}));
}

void TrackingManager::gameBalance() {
    if (std::exchange(_balanceReported, true)) return;
    LifeManager& lives = Singleton::lifeManager();
    const Value held = everythingHeld();
    pushToTrackingLib(GAME_BALANCE, withBalances(Map::object(
                                        {{"jitem_bal", held},
                                         {"jsize", held.size()},
                                         {"item_bal", Singleton::user().getCurrencyBalance("stars")},
                                         {"heart_bal", lives.infiniteActive() ? -1 : lives.numLife()}})));
}

}  // namespace game
