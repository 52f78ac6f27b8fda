// The phone's notifications that a season of the story starts, and that it is about to end.
#include "features/notifications/LocalNotificationDef.h"
#include "features/story/Narrative.h"
#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"

namespace game {
namespace {

using Def = LocalNotificationDef;

const SeasonalNarrativeManager& seasons() {
    return Singleton::seasonalNarrativeManager();
}

struct SeasonalNarrativeStartNotificationRequirement : INotificationRequirement {
    bool validateRequirement() const override {
        return !seasons().isCurrentSeasonalSeasonActive() && seasons().nextSeasonalSeason();
    }
};

struct NarrativeSeasonStartScheduler : INotificationScheduler {
    rt::Milliseconds scheduleTime(int) const override { return seasons().nextSeasonalSeason()->startTime; }
};

struct NarrativeSeasonHurryScheduler : INotificationScheduler {
    explicit NarrativeSeasonHurryScheduler(rt::Milliseconds lead) : lead(lead) {}
    rt::Milliseconds scheduleTime(int = 0) const override {
        const SeasonalRef season = seasons().currentSeasonalSeason();
        return (season ? season->endTime : 0) - lead;
    }
    rt::Milliseconds lead;
};

struct SeasonalNarrativeHurryNotificationRequirement : INotificationRequirement {
    explicit SeasonalNarrativeHurryNotificationRequirement(rt::Milliseconds lead) : warning(lead) {}
    bool validateRequirement() const override {
        return seasons().isCurrentSeasonalSeasonActive() && warning.scheduleTime() > rt::now();
    }
    NarrativeSeasonHurryScheduler warning;
};

Reminder ofTheStart(const Def&) {
    return Reminder::of(SeasonalNarrativeStartNotificationRequirement(), NarrativeSeasonStartScheduler());
}

Reminder ofTheEnd(const Def& def) {
    return Reminder::of(SeasonalNarrativeHurryNotificationRequirement(def.schedule_time),
                        NarrativeSeasonHurryScheduler(def.schedule_time));
}

const Reminders::Entry KINDS[] = {{Def::NARRATIVE_SEASONAL_START, ofTheStart},
                                  {Def::NARRATIVE_SEASONAL_HURRY, ofTheEnd},
                                  {Def::NARRATIVE_SEASONAL_END, ofTheEnd}};

}  // namespace
}  // namespace game
