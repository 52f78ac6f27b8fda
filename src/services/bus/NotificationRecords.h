// What the notifications carry by which somebody is paid, sold something or shown it. Those that carry one
// number, text or switch name its type themselves.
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
    std::string type;  // "quitButton" if the player has left

    static const rt::FieldList& fields();
};

struct OutOfLife {
    bool minimap = false;  // on an event's own map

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
    bool suppressStore = false;  // whoever waits for it is offered no further one

    static const rt::FieldList& fields();
};

// Before its price is taken.
struct StoreSale {
    std::string type, currency_type;
    rt::Value item;                  // the whole, as its record is written
    rt::Value mtx, transactionData;  // if it was paid with real money
};

// Paid with real money, and given.
struct GrantedPurchase {
    rt::Value storeObject;  // the item's record
    rt::Value product;      // as the phone's store reports it
};

// Opens the store, at the first item that brings as much as is missing.
struct StoreWish {
    int minValue = 0;
    std::string tabId;  // a page's; the coins' popup has only one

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
    std::string type, boost;               // which of them has changed
    bool purchased = false;

    static const rt::FieldList& fields();
};

struct PregameBoosterWish {
    std::string pregameBoosterName;

    static const rt::FieldList& fields();
};

// One that costs nothing for a time.
struct UnlimitedBoosterNews {
    std::string boosterName;
    std::string infinityText;  // how long yet

    static const rt::FieldList& fields();
};

struct AdImpressions {
    std::string id;  // of the zone
    int impressions = 0;

    static const rt::FieldList& fields();
};

}  // namespace game
