#include "runtime/clock/LocalTime.h"

#include <ctime>

namespace rt {

Milliseconds localTime(const TimeSource& time, int daysFromToday, int hour) {
    constexpr Milliseconds HOUR = 60 * 60 * 1000, DAY = 24 * HOUR;
    const Milliseconds midnight = time.localMidnight();
    if (time.isVirtual()) return midnight + daysFromToday * DAY + hour * HOUR;

    const std::time_t seconds = midnight / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    local.tm_mday += daysFromToday;
    local.tm_hour = hour;
    local.tm_isdst = -1;
    return Milliseconds(std::mktime(&local)) * 1000;
}

}  // namespace rt
