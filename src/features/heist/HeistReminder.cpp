// The phone notification for the next free heist.
#include "features/heist/HeistManager.h"
#include "features/notifications/LocalNotificationDef.h"
#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"

namespace game {
namespace {

struct FreeHeistAvailableNotificationRequirement : INotificationRequirement {
    bool validateRequirement() const override { return Singleton::heistManager().isHeistActive(); }
};

struct FreeHeistAvailableScheduler : INotificationScheduler {
    rt::Milliseconds scheduleTime(int) const override {
        const HeistManager& heist = Singleton::heistManager();
        const double seconds = heist.freeHeistTimeLeft();
        return rt::now() + (seconds > 0 ? rt::Milliseconds(seconds * 1000)
                                        : heist.heistConfigVO()->freeHeistNotificationCap);
    }
};

const Reminders::Entry FREE_RUN{LocalNotificationDef::FREE_HEIST_AVAILABLE, [](const LocalNotificationDef&) {
                                    return Reminder::of(FreeHeistAvailableNotificationRequirement(),
                                                        FreeHeistAvailableScheduler());
                                }};

}  // namespace
}  // namespace game
