#include "features/events/modules/EventLogInDef.h"

#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "services/Singleton.h"
#include "services/player/ServerTimeManager.h"

namespace game {
namespace {

const EventKinds::Entry CALENDARS{EventTypes::EVENT_TYPE_LOG_IN,
                                  {.home = "EventCalendarPopup", .canBeCompleted = false}};

std::optional<double> serverTime() {
    ServerTimeManager& clock = Singleton::serverTimeManager();
    clock.pollServerTime();
    const std::optional<rt::Milliseconds> time = clock.timestamp();
    return time && *time != ServerTimeManager::NO_TIME ? std::optional(double(*time)) : std::nullopt;
}

}  // namespace

bool EventLogInDef::shouldDisplayBadge(const EventDef& event, const Progress& progress) const {
    if (!Singleton::eventManager().getEvent(event.id)) return false;
    const LoginEventManager& days = Singleton::eventManager().loginEventManager();
    const EventGoalDef* today = days.getCurrentGoalDef(event);
    return (today && !progress.hasClaimed(today->id)) || days.anyUnclaimedSpecialRewards(event);
}

const rt::FieldList& EventLogInDef::fields() {
    using R = EventLogInDef;
    static const rt::FieldList list{{"goals", &R::goals},
                                    {"specialPrizes", &R::specialPrizes},
                                    {"missedDayStoreObject", &R::missedDayStoreObject}};
    return list;
}

const EventGoalDef* LoginEventManager::getCurrentGoalDef(const EventDef& event) const {
    const std::optional<double> now = serverTime();
    for (const EventGoalDef& day : event.getGoals())
        if (now && day.startTime <= *now && *now < day.endTime) return &day;
    return nullptr;
}

bool LoginEventManager::isRewardSpecial(const EventDef& event, const EventGoalDef& day) const {
    return event.login && std::ranges::any_of(day.rewards, [&event](const RewardDef& reward) {
               return std::ranges::count(event.login->specialPrizes, reward.type) > 0;
           });
}

bool LoginEventManager::anyUnclaimedSpecialRewards(const EventDef& event) const {
    const std::optional<double> now = serverTime();
    const UserEventProgressVO progress = event.progress();
    return now && std::ranges::any_of(event.getGoals(), [&](const EventGoalDef& day) {
               return day.startTime <= *now && isRewardSpecial(event, day) && !progress.hasClaimed(day.id);
           });
}

}  // namespace game
