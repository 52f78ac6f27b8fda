#include "services/bus/NotificationRecords.h"

namespace game {

const rt::FieldList& AboutEvent::fields() {
    static const rt::FieldList list{{"id", &AboutEvent::id}};
    return list;
}

const rt::FieldList& EventLevel::fields() {
    static const rt::FieldList list{{"event", &EventLevel::event}, {"levelId", &EventLevel::levelId}};
    return list;
}

const rt::FieldList& NewLevel::fields() {
    static const rt::FieldList list{{"newLevel", &NewLevel::newLevel}};
    return list;
}

const rt::FieldList& LevelWon::fields() {
    static const rt::FieldList list{{"levelId", &LevelWon::levelId},
                                    {"firstTryWinMultiplier", &LevelWon::firstTryWinMultiplier}};
    return list;
}

const rt::FieldList& LevelLost::fields() {
    static const rt::FieldList list{{"type", &LevelLost::type}};
    return list;
}

const rt::FieldList& OutOfLife::fields() {
    static const rt::FieldList list{{"minimap", &OutOfLife::minimap}};
    return list;
}

const rt::FieldList& CurrencyChange::fields() {
    static const rt::FieldList list{{"oldValue", &CurrencyChange::oldValue},
                                    {"newValue", &CurrencyChange::newValue},
                                    {"type", &CurrencyChange::type}};
    return list;
}

const rt::FieldList& CurrencyPurchase::fields() {
    static const rt::FieldList list{{"success", &CurrencyPurchase::success},
                                    {"sku", &CurrencyPurchase::sku},
                                    {"suppressStore", &CurrencyPurchase::suppressStore}};
    return list;
}

const rt::FieldList& StoreWish::fields() {
    static const rt::FieldList list{{"minValue", &StoreWish::minValue}, {"tabId", &StoreWish::tabId}};
    return list;
}

const rt::FieldList& MovesOffer::fields() {
    static const rt::FieldList list{{"extraMoves", &MovesOffer::extraMoves},
                                    {"boosters", &MovesOffer::boosters}};
    return list;
}

const rt::FieldList& BoostersChange::fields() {
    static const rt::FieldList list{{"boosters", &BoostersChange::boosters},
                                    {"pregame_boosters", &BoostersChange::pregame_boosters},
                                    {"type", &BoostersChange::type},
                                    {"boost", &BoostersChange::boost},
                                    {"purchased", &BoostersChange::purchased}};
    return list;
}

const rt::FieldList& PregameBoosterWish::fields() {
    static const rt::FieldList list{{"pregameBoosterName", &PregameBoosterWish::pregameBoosterName}};
    return list;
}

const rt::FieldList& UnlimitedBoosterNews::fields() {
    static const rt::FieldList list{{"boosterName", &UnlimitedBoosterNews::boosterName},
                                    {"infinityText", &UnlimitedBoosterNews::infinityText}};
    return list;
}

const rt::FieldList& AdImpressions::fields() {
    static const rt::FieldList list{{"id", &AdImpressions::id}, {"impressions", &AdImpressions::impressions}};
    return list;
}

}  // namespace game
