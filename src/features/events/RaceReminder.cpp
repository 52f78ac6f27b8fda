// The phone warns the leader of a race at the moment when a rival goes past.
#include "features/events/RaceEventSetup.h"
#include "features/notifications/LocalNotificationDef.h"

namespace game {
namespace {

const RaceEventPersistence& race() {
    return Singleton::service<RaceEventPersistence>();
}

struct RaceEventNotificationRequirement : INotificationRequirement {
    bool validateRequirement() const override {
        return race().isInProgress() && race().isRoundActive() && race().playerPosition() == 0;
    }
};

struct RaceEventNotificationScheduler : INotificationScheduler {
    rt::Milliseconds scheduleTime(int) const override {
        if (!RaceEventSetup::isActive() || race().amountOfLevels() <= 0) return 0;
        const double oneLevelAhead = double(race().getUserLevelsBeaten() + 1) / race().amountOfLevels();
        const std::optional<rt::Milliseconds> overtake = race().timeUntilABotReaches(oneLevelAhead);
        return overtake ? race().roundStartTime() + *overtake : 0;
    }
};

const Reminders::Entry HURRY{LocalNotificationDef::RACE_EVENT_HURRY, [](const LocalNotificationDef&) {
                                 return Reminder::of(RaceEventNotificationRequirement(),
                                                     RaceEventNotificationScheduler());
                             }};

}  // namespace
}  // namespace game
