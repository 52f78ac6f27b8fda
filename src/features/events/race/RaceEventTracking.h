#pragma once
#include "features/events/race/RaceConfig.h"
#include "features/rewards/RewardDef.h"

namespace game {

// The analytics of the race. The popups and the badge can use it without an instance of the race.
class RaceEventTracking {
public:
    static constexpr std::string_view EVENT = "race_event", RACE_EVENT_BADGE = "race_event_badge";
    static constexpr std::string_view CURRENT_RACES_WIN_STREAK = "current_races_win_streak",
                                      DIFFICULTY_TIER = "difficulty_tier", COMPETITORS = "competitors",
                                      POSITION = "position";

    RaceEventTracking() = default;
    explicit RaceEventTracking(const RaceEventInstanceVO& instance) : _startTime(instance.startTime) {}

    void trackRaceStart() const;
    void trackRaceEnd() const;                                   // call it before the result is saved
    void trackRewards(const Rewards& granted, int place) const;  // call it before the result is saved
    void trackEventClick() const;
    void trackEventShown() const;
    void trackPopupClick(std::string_view popupName, std::string_view clickCode) const;
    void trackPopupShown(std::string_view popupName) const;

    static rt::Value activeRace();  // an entry for "activeEvents"; absent without a race

private:
    std::string id() const { return "race_event_" + rt::numberToText(std::trunc(_startTime)); }
    rt::Value task() const;
    static rt::Value withStanding(rt::Value);

    double _startTime = 0;
};

}  // namespace game
