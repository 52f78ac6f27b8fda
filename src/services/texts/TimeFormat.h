// Formats the countdowns and durations that the game shows. A negative time is shown as zero.
#pragma once
#include "runtime/clock/TimeSource.h"

#include <string>

namespace game::TimeFormat {

enum Unit { SECONDS, MINUTES, HOURS, DAYS };

// A text has the units from `detailLevel`, the largest, down to `minLevel`. If the largest is hours, a day
// and an hour are "1h", or "25h" with `sumAtDetailLevel`. If it is minutes or seconds, whole days are always
// left out.
struct Units {
    Unit detailLevel = HOURS;
    bool sumAtDetailLevel = false;
    Unit minLevel = SECONDS;
};

std::string formatTimeColon(double seconds, Units = {});   // "1h:02m:03s"
std::string formatTimeAbv(double seconds, Units = {});     // "1h 02m 03s ", in the player's language
std::string formatTimeAdaptive(double seconds);            // "1h 2m 3s"; from one day "25h"; from two "3d"
std::string formatTimeAbvSimplified(double seconds);       // only the largest unit: "59m "
std::string formatUnlimitedLivesReward(rt::Milliseconds);  // "30m", "1.5h"

std::int64_t timestamp();  // seconds since 1970
std::int64_t timestamp(rt::Milliseconds date);

}  // namespace game::TimeFormat

namespace game::TimeUtil {

// True if the date is outside the period, or exactly at its start or end.
constexpr bool checkExpiration(rt::Milliseconds date, rt::Milliseconds startTime, rt::Milliseconds endTime) {
    return date <= startTime || date >= endTime;
}

}  // namespace game::TimeUtil
