// Phone notifications before the end of a territory event's round, and at the start of the next.
#include "features/events/EventManager.h"
#include "features/notifications/LocalNotificationDef.h"
#include "runtime/clock/TimeSource.h"

namespace game {
namespace {

const EventDef* territoryEvent(std::string_view eventType) {
    const EventDef* event = Singleton::eventManager().getActiveEvent(eventType);
    return event && event->territory ? event : nullptr;
}

rt::Milliseconds endOfTheRound(std::string_view eventType) {
    return rt::Milliseconds(territoryEvent(eventType)->progress().territoryTime);
}

class TerritoryRoundNotificationRequirement : public INotificationRequirement {
public:
    enum Round { Open, Completed };
    TerritoryRoundNotificationRequirement(std::string eventType, Round wanted)
        : _eventType(std::move(eventType)), _wanted(wanted) {}

    bool validateRequirement() const override {
        const EventDef* event = territoryEvent(_eventType);
        return event && event->territory->roundCompleted(*event) == (_wanted == Completed);
    }

private:
    std::string _eventType;
    Round _wanted;
};

class TerritoryRoundStartNotificationScheduler : public INotificationScheduler {
public:
    explicit TerritoryRoundStartNotificationScheduler(std::string eventType)
        : _eventType(std::move(eventType)) {}
    rt::Milliseconds scheduleTime(int) const override { return endOfTheRound(_eventType); }

private:
    std::string _eventType;
};

class TerritoryRoundEndNotificationScheduler : public INotificationScheduler {
public:
    explicit TerritoryRoundEndNotificationScheduler(const LocalNotificationDef& def)
        : _eventType(def.eventType), _leadTimes{def.roundEndMaxLimit, def.roundEndMinLimit} {}

    rt::Milliseconds scheduleTime(int) const override {
        const rt::Milliseconds end = endOfTheRound(_eventType);
        for (const rt::Milliseconds lead : _leadTimes)
            if (end - rt::now() >= lead) return end - lead;
        return 0;
    }

private:
    std::string _eventType;
    std::array<rt::Milliseconds, 2> _leadTimes;
};

using Requirement = TerritoryRoundNotificationRequirement;

const Reminders::Entry END{LocalNotificationDef::TERRITORY_END, [](const LocalNotificationDef& def) {
                               return Reminder::of(Requirement(def.eventType, Requirement::Open),
                                                   TerritoryRoundEndNotificationScheduler(def));
                           }};

const Reminders::Entry START{LocalNotificationDef::TERRITORY_START, [](const LocalNotificationDef& def) {
                                 return Reminder::of(Requirement(def.eventType, Requirement::Completed),
                                                     TerritoryRoundStartNotificationScheduler(def.eventType));
                             }};

}  // namespace
}  // namespace game
