// When a kind of notification may be planned, and when it fires
//
// A feature adds its kinds from its own folder:
//
//     const Reminders::Entry LIFE{LocalNotificationDef::LIFE, [](const LocalNotificationDef& def) {
//         return Reminder::of(LifeNotificationRequirement(def.level), LifeNotificationScheduler());
//     }};
//
// Both parts run each time the game goes to the background, the scheduler only if the requirement is met.
#pragma once
#include "data/ClassRegistry.h"
#include "runtime/clock/TimeSource.h"

#include <memory>

namespace game {

struct LocalNotificationDef;

class INotificationRequirement {
public:
    virtual ~INotificationRequirement() = default;
    virtual bool validateRequirement() const = 0;
};

class INotificationScheduler {
public:
    virtual ~INotificationScheduler() = default;
    virtual rt::Milliseconds scheduleTime(int quantity = 0) const = 0;  // since 1970; 0: no notification
};

class LevelNotificationRequirement : public INotificationRequirement {
public:
    explicit LevelNotificationRequirement(int minLevel = 0) : _minLevel(minLevel) {}
    bool validateRequirement() const override;

private:
    int _minLevel;
};

class BasicNotificationScheduler : public INotificationScheduler {
public:
    explicit BasicNotificationScheduler(rt::Milliseconds delay) : _delay(delay) {}
    rt::Milliseconds scheduleTime(int) const override { return rt::now() + _delay; }

private:
    rt::Milliseconds _delay;
};

struct Reminder {
    std::shared_ptr<const INotificationRequirement> requirement;
    std::shared_ptr<const INotificationScheduler> scheduler;

    template <class R, class S> static Reminder of(R requirement, S scheduler) {
        return {std::make_shared<R>(std::move(requirement)), std::make_shared<S>(std::move(scheduler))};
    }
    static Reminder forType(const LocalNotificationDef&);  // unknown types: a minimum level and a fixed delay
};

using Reminders = rt::ClassRegistry<Reminder(const LocalNotificationDef&)>;

}  // namespace game
