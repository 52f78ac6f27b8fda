// The phone notification for a player who leads the race, when a rival overtakes them.
#include "features/events/race/RaceEventSetup.h"
#include "features/events/race/RaceRound.h"
#include "features/notifications/LocalNotificationDef.h"

namespace game {
namespace {

const RaceEventPersistence& race() {
    return RaceEventPersistence::getInstance();
}

struct RaceEventNotificationRequirement : INotificationRequirement {
    bool validateRequirement() const override {
        return race().isInProgress() && race().isRoundActive() &&
               race().playerPosition() == RaceEventConst::FIRST_PLACE;
    }
};

struct RaceEventNotificationScheduler : INotificationScheduler {
    rt::Milliseconds scheduleTime(int) const override {
        const auto instance = RaceEventSetup().getInstanceFinder().getActiveEventInstance();
        if (!instance || instance->amountOfLevels <= 0) return 0;
        const double oneLevelAhead = double(race().getUserLevelsBeaten() + 1) / instance->amountOfLevels;
        const auto overtake = getOvertakeTimeInMillisecs(race().getBots(), *raceStrategies(), oneLevelAhead);
        return overtake ? rt::Milliseconds(race().getRaceRoundInfo().startTime + *overtake) : 0;
    }
};

const Reminders::Entry HURRY{LocalNotificationDef::RACE_EVENT_HURRY, [](const LocalNotificationDef&) {
                                 return Reminder::of(RaceEventNotificationRequirement(),
                                                     RaceEventNotificationScheduler());
                             }};

}  // namespace
}  // namespace game
