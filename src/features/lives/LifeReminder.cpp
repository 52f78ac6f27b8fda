// The phone notification for full hearts.
#include "features/notifications/LocalNotificationDef.h"
#include "runtime/clock/TimeSource.h"
#include "services/player/LifeManager.h"

namespace game {
namespace {

class LifeNotificationRequirement : public LevelNotificationRequirement {
public:
    using LevelNotificationRequirement::LevelNotificationRequirement;
    bool validateRequirement() const override {
        LifeManager& lives = Singleton::lifeManager();
        return LevelNotificationRequirement::validateRequirement() && lives.numLife() < lives.maxNumLife() &&
               lives.timeToFullReSpawn() > 0;
    }
};

class LifeNotificationScheduler : public INotificationScheduler {
    rt::Milliseconds scheduleTime(int) const override {
        return rt::now() + Singleton::lifeManager().timeToFullReSpawn() * 1000LL;
    }
};

const Reminders::Entry ENTRY{LocalNotificationDef::LIFE, [](const LocalNotificationDef& def) {
                                 return Reminder::of(LifeNotificationRequirement(def.level),
                                                     LifeNotificationScheduler());
                             }};

}  // namespace
}  // namespace game
