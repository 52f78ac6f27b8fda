// Formats the countdowns and durations that the game shows. A negative time is shown as zero.
#pragma once
#include "runtime/clock/TimeSource.h"

#include <string>

namespace game::TimeFormat {

enum Unit { SECONDS, MINUTES, HOURS, DAYS };

// The units that a text shows: from `detailLevel`, the largest, down to `minLevel`. Larger units are left
// out, so that 25 hours are "1h". With `sumAtDetailLevel`, they are added to the largest unit shown: "25h".
// Whole days are added only to hours, never to minutes or seconds.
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
