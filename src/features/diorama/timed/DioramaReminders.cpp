// The phone notifications of the timed form: a diorama runs out, a pack is nearly paid for, the next diorama
// starts.
#include "features/diorama/timed/DioramaManager.h"
#include "features/notifications/LocalNotificationDef.h"
#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/player/User.h"

namespace game {
namespace {

using Def = LocalNotificationDef;

const DioramaDef* current() {
    return Singleton::dioramaManager().currentDiorama();
}

const DioramaDef* next() {
    return Singleton::dioramaManager().nextDiorama(DioramaManager::Among::All);
}

struct SnapshotRemainingTimeNotificationScheduler : INotificationScheduler {
    explicit SnapshotRemainingTimeNotificationScheduler(rt::Milliseconds lead) : lead(lead) {}
    rt::Milliseconds scheduleTime(int = 0) const override {
        return current()->startTime + current()->activeTime - lead;
    }
    rt::Milliseconds lead;
};

struct SnapshotNewNotificationScheduler : INotificationScheduler {
    rt::Milliseconds scheduleTime(int) const override { return next()->startTime; }
};

struct SnapshotIncompleteNotificationRequirement : INotificationRequirement {
    bool validateRequirement() const override {
        return current() && current()->isTimed() &&
               !Singleton::dioramaManager().isDioramaComplete(*current());
    }
};

struct SnapshotRemainingTimeNotificationRequirement : SnapshotIncompleteNotificationRequirement {
    explicit SnapshotRemainingTimeNotificationRequirement(const Def& def) : warning(def.schedule_time) {}
    bool validateRequirement() const override {
        return SnapshotIncompleteNotificationRequirement::validateRequirement() &&
               warning.scheduleTime() >= rt::now();
    }
    SnapshotRemainingTimeNotificationScheduler warning;
};

struct SnapshotRemainingStarsNotificationRequirement : SnapshotRemainingTimeNotificationRequirement {
    explicit SnapshotRemainingStarsNotificationRequirement(const Def& def)
        : SnapshotRemainingTimeNotificationRequirement(def), remainingStars(def.remaining_stars) {}
    bool validateRequirement() const override {
        return SnapshotRemainingTimeNotificationRequirement::validateRequirement() &&
               current()->starPackCost - Singleton::user().getCurrencyBalance("stars") < remainingStars;
    }
    int remainingStars;
};

struct SnapshotNewNotificationRequirement : INotificationRequirement {
    bool validateRequirement() const override {
        return next() && next()->enabled && next()->startTime > rt::now();
    }
};

Reminder ofTheNext(const Def&) {
    return Reminder::of(SnapshotNewNotificationRequirement(), SnapshotNewNotificationScheduler());
}

Reminder ofTheEnd(const Def& def) {
    return Reminder::of(SnapshotRemainingTimeNotificationRequirement(def),
                        SnapshotRemainingTimeNotificationScheduler(def.schedule_time));
}

Reminder ofThePack(const Def& def) {
    return Reminder::of(SnapshotRemainingStarsNotificationRequirement(def),
                        BasicNotificationScheduler(def.schedule_time));
}

const Reminders::Entry KINDS[] = {{Def::SNAPSHOT_CHANGE, ofTheNext},
                                  {Def::SNAPSHOT_HOURS, ofTheEnd},
                                  {Def::SNAPSHOT_DAYS, ofTheEnd},
                                  {Def::SNAPSHOT_STARS, ofThePack},
                                  {Def::SNAPSHOT_LEVELS, ofThePack}};

}  // namespace
}  // namespace game
