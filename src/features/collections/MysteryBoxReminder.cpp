// The phone notification for the next free box.
#include "features/collections/boxes/BoxShelves.h"
#include "features/notifications/LocalNotificationDef.h"
#include "features/notifications/NotificationsManager.h"
#include "runtime/clock/TimeSource.h"

namespace game {
namespace {

rt::Milliseconds firstFreeBoxTime() {
    const std::vector<rt::Milliseconds> times = freeBoxTimes();
    return times.empty() ? 0 : times.front();
}

class MysteryBoxNotificationRequirement : public LevelNotificationRequirement {
public:
    using LevelNotificationRequirement::LevelNotificationRequirement;
    bool validateRequirement() const override {
        return LevelNotificationRequirement::validateRequirement() && firstFreeBoxTime() > rt::now();
    }
};

class MysteryBoxNotificationScheduler : public INotificationScheduler {
    rt::Milliseconds scheduleTime(int) const override { return firstFreeBoxTime(); }
};

const Reminders::Entry ENTRY{LocalNotificationDef::MYSTERY_BOX, [](const LocalNotificationDef& def) {
                                 return Reminder::of(MysteryBoxNotificationRequirement(def.level),
                                                     MysteryBoxNotificationScheduler());
                             }};

}  // namespace

std::vector<rt::Milliseconds> freeBoxTimes() {
    std::vector<rt::Milliseconds> times;
    for (const BoxStoreItemVO& box : BoxShelves::all())
        if (box.give_free != 0) times.push_back(box.nextFreeAt());
    return times;
}

}  // namespace game
