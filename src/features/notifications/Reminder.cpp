#include "features/notifications/Reminder.h"

#include "features/notifications/LocalNotificationDef.h"
#include "runtime/Runtime.h"
#include "services/Singleton.h"
#include "services/player/User.h"

namespace game {
namespace {

constexpr rt::Milliseconds HOUR = 3'600'000, DAY = 24 * HOUR;

// A scheduler, despite its name: so many days from today, at that hour.
class SpecificDateNotificationRequirements : public INotificationScheduler {
public:
    explicit SpecificDateNotificationRequirements(rt::Milliseconds hour) : _hour(hour) {}
    rt::Milliseconds scheduleTime(int quantity) const override {
        return rt::runtime().time().localMidnight() + quantity * DAY + _hour * HOUR;
    }

private:
    rt::Milliseconds _hour;
};

const Reminders::Entry RETENTION{LocalNotificationDef::RETENTION, [](const LocalNotificationDef& def) {
                                     return Reminder::of(
                                         LevelNotificationRequirement(def.level),
                                         SpecificDateNotificationRequirements(def.schedule_time));
                                 }};

}  // namespace

rt::Milliseconds INotificationScheduler::now() {
    return rt::runtime().time().now();
}

bool LevelNotificationRequirement::validateRequirement() const {
    return Singleton::user().unlockedLevelId() >= _minLevel;
}

Reminder Reminder::forType(const LocalNotificationDef& def) {
    if (const Reminders::Factory* factory = Reminders::find(def.type)) return (*factory)(def);
    return of(LevelNotificationRequirement(def.level), BasicNotificationScheduler(def.schedule_time));
}

}  // namespace game
