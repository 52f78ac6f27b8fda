#include "runtime/clock/LocalTime.h"

#include <ctime>

namespace rt {

Milliseconds localTime(const TimeSource& time, int daysFromToday, int hour) {
    constexpr Milliseconds HOUR = 60 * 60 * 1000, DAY = 24 * HOUR;
    const Milliseconds now = time.now();
    if (time.isVirtual()) {
        const Milliseconds sinceMidnight = (now + Milliseconds(time.utcOffsetMinutes()) * 60'000) % DAY;
        return now - sinceMidnight + daysFromToday * DAY + hour * HOUR;
    }

    // Uses the calendar, because the clocks may change between now and that hour.
    const std::time_t seconds = now / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    local.tm_mday += daysFromToday;
    local.tm_hour = hour;
    local.tm_min = local.tm_sec = 0;
    local.tm_isdst = -1;
    return Milliseconds(std::mktime(&local)) * 1000;
}

}  // namespace rt
