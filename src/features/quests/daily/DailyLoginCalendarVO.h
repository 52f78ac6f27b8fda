#pragma once
#include "features/rewards/RewardDef.h"
#include "services/config/BootstrapConfig.h"

#include <cmath>

namespace game {

struct DayDef {
    int calendarId = 0, dayId = 0, weekId = 0;
    std::string featureId;               // rows that have one are ignored
    std::optional<RewardDef> rewardDef;  // no value if the prize is unknown

    static DayDef from(const rt::Value& row);
};

struct CalendarDef {
    int calendarId = 0;
    std::vector<DayDef> days;  // in the order of the rows, not of dayId
};

// The settings from "dailyLogin" in FeaturesConfig, and the calendars from DailyLoginCalendarConfig.
struct GenericDailyLoginCalendarConfig {
    enum { STRATEGY_CHILL, STRATEGY_AGGRESSIVE };

    bool enabled = false;
    int strategy = STRATEGY_CHILL;
    int minLevel = 0;             // the player must have unlocked a level after this one
    double minTimeAward = NAN;    // milliseconds between two claims
    std::string currencyForLost;  // not used: amountForLost is always in coins
    double amountForLost = NAN;   // the price of keeping the streak after a missed day
    int specialDay = 0;

    std::map<int, CalendarDef> calendars;
    std::vector<int> calendarIds;  // in the order of their rows

    static const rt::FieldList& fields();
};

// The document "DailyLoginCalendarConfig": {"data": [{"calendarid", "day", "prize", "amount"}, ...]}.
struct DailyLoginCalendarVO : GenericDailyLoginCalendarConfig {
    void parseCalendars(const rt::Value& rows);
    void afterRead(const rt::Value& document);

    static Config<DailyLoginCalendarVO> get();
    static const rt::FieldList& fields();
};

}  // namespace game
