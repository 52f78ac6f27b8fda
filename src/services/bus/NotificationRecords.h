// The data of notifications about events, levels, money and goods.
#pragma once
#include "data/Record.h"

namespace game {

struct AboutEvent {
    std::string id;

    static const rt::FieldList& fields();
};

struct EventLevel {
    std::string event;
    int levelId = 0;

    static const rt::FieldList& fields();
};

struct NewLevel {
    int newLevel = 0;

    static const rt::FieldList& fields();
};

struct LevelWon {
    int levelId = 0, firstTryWinMultiplier = 0;

    static const rt::FieldList& fields();
};

struct LevelLost {
    std::string type;  // "quitButton" if the player quit the level, otherwise empty

    static const rt::FieldList& fields();
};

struct OutOfLife {
    bool minimap = false;  // true if the player is on the map of an event

    static const rt::FieldList& fields();
};

// ---- money ----

struct CurrencyChange {
    int oldValue = 0, newValue = 0;
    std::string type;

    static const rt::FieldList& fields();
};

struct CurrencyPurchase {
    bool success = false;
    std::string sku;
    bool suppressStore = false;  // no store opens afterwards

    static const rt::FieldList& fields();
};

// The data of "storeBuy", which is sent before the price is taken.
struct StoreSale {
    std::string type, currency_type;
    rt::Value item;                  // the item's whole record
    rt::Value mtx, transactionData;  // only a subscription's renewal has transactionData; mtx is never set
};

// A purchase for real money that has been granted.
struct GrantedPurchase {
    rt::Value storeObject;  // the item's record
    rt::Value product;      // as the phone's store reports it
};

// Opens the store at the first item that gives at least `minValue` coins or gems.
struct StoreWish {
    int minValue = 0;
    std::string tabId;  // "coins" or "uranium"; ignored by the store's popup, which has no tabs

    static const rt::FieldList& fields();
};

// ---- goods ----

struct MovesOffer {
    int extraMoves = 0;
    std::vector<std::string> boosters;

    static const rt::FieldList& fields();
};

struct BoostersChange {
    rt::Value boosters, pregame_boosters;  // name -> how many the player has now
    std::string type, boost;               // what has changed: "booster" or "pregame_booster", and its name
    bool purchased = false;

    static const rt::FieldList& fields();
};

struct PregameBoosterWish {
    std::string pregameBoosterName;

    static const rt::FieldList& fields();
};

// A booster that is free for a limited time.
struct UnlimitedBoosterNews {
    std::string boosterName;
    std::string infinityText;  // time left

    static const rt::FieldList& fields();
};

struct AdImpressions {
    std::string id;  // id of the advert zone
    int impressions = 0;

    static const rt::FieldList& fields();
};

}  // namespace game
