#include "features/events/race/RaceEventTracking.h"

#include "features/events/race/RaceEventSetup.h"
#include "services/analytics/TrackingManager.h"
#include "services/player/User.h"

namespace game {

using rt::Value;

namespace {

const RaceEventPersistence& race() {
    return RaceEventPersistence::getInstance();
}

std::string codeOf(std::string_view popupName) {
    return std::string("_").append(popupName);
}

// Items are reported with their balance, other rewards as a currency.
Value aboutReward(const RewardDef& reward) {
    const std::string type = reward.getTrackingType();
    const Value about = Value::object({{"item_id", reward.name}});
    if (type == User::BOOSTER || type == User::PREGAME_BOOSTER || type == "stars")
        return Value(about)
            .set("item_bal", TrackingManager::getItemBal(reward.name))
            .set("item_qty", reward.amount);
    return Value(about).set("currency_cd", type).set("amount", reward.amount);
}

}  // namespace

Value RaceEventTracking::withStanding(Value map) {
    return map.set(CURRENT_RACES_WIN_STREAK, race().getUserWinStreak())
        .set(DIFFICULTY_TIER, race().getUserDifficultyModifier());
}

Value RaceEventTracking::task() const {
    return withStanding(Value::object({{"event_id", EVENT},
                                       {"task_id", id()},
                                       {"sub_event_id", race().getRoundNumber()},
                                       {COMPETITORS.data(), RaceEventConst::NUMBER_OF_COMPETITORS}}));
}

Value RaceEventTracking::activeRace() {
    if (!race().isInProgress()) return {};
    const auto instance = RaceEventSetup().getInstanceFinder().getActiveEventInstance();
    if (!instance) return {};
    return withStanding(Value::object({{"id", RaceEventTracking(*instance).id()},
                                       {"sub_event_id", race().getRoundNumber()},
                                       {COMPETITORS.data(), RaceEventConst::NUMBER_OF_COMPETITORS}}));
}

void RaceEventTracking::trackRaceStart() const {
    Singleton::trackingManager().taskStart(task());
}

void RaceEventTracking::trackRaceEnd() const {
    Singleton::trackingManager().taskUpdate(task().set(POSITION, race().playerPosition()));
}

void RaceEventTracking::trackRewards(const Rewards& granted, int place) const {
    for (const RewardDef& reward : granted) {
        if (reward.empty()) continue;
        Value map = withStanding(aboutReward(reward).set("source", EVENT).set(POSITION, place));
        TrackingManager::addActiveEvents(map);
        Singleton::trackingManager().pushGameBonus(map);
    }
}

void RaceEventTracking::trackEventClick() const {
    Singleton::trackingManager().mainMapBadgeClicked(EVENT, RACE_EVENT_BADGE);
}

void RaceEventTracking::trackEventShown() const {
    Singleton::trackingManager().appItemShowed(RACE_EVENT_BADGE);
}

void RaceEventTracking::trackPopupClick(std::string_view popupName, std::string_view clickCode) const {
    Singleton::trackingManager().appPopupClicked(codeOf(popupName), clickCode);
}

void RaceEventTracking::trackPopupShown(std::string_view popupName) const {
    Singleton::trackingManager().appPopupShowed(codeOf(popupName));
}

}  // namespace game
