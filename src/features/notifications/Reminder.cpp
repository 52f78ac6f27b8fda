#include "features/notifications/Reminder.h"

#include "features/notifications/LocalNotificationDef.h"
#include "runtime/Runtime.h"
#include "runtime/clock/LocalTime.h"
#include "services/Singleton.h"
#include "services/player/User.h"

namespace game {
namespace {

// In spite of its name this is a scheduler: `quantity` days from today, at the given hour.
class SpecificDateNotificationRequirements : public INotificationScheduler {
public:
    explicit SpecificDateNotificationRequirements(int hour) : _hour(hour) {}
    rt::Milliseconds scheduleTime(int quantity) const override {
        return rt::localTime(rt::runtime().time(), quantity, _hour);
    }

private:
    int _hour;
};

const Reminders::Entry RETENTION{LocalNotificationDef::RETENTION, [](const LocalNotificationDef& def) {
                                     return Reminder::of(
                                         LevelNotificationRequirement(def.level),
                                         SpecificDateNotificationRequirements(int(def.schedule_time)));
                                 }};

}  // namespace

bool LevelNotificationRequirement::validateRequirement() const {
    return Singleton::user().unlockedLevelId() >= _minLevel;
}

Reminder Reminder::forType(const LocalNotificationDef& def) {
    if (const Reminders::Factory* factory = Reminders::find(def.type)) return (*factory)(def);
    return of(LevelNotificationRequirement(def.level), BasicNotificationScheduler(def.schedule_time));
}

}  // namespace game
