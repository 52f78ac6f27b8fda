#include "services/gs/recurrence/TimeZoneUtils.h"

#include "services/gs/recurrence/Recurrence.h"

namespace game::gs::recurrence::TimeZoneUtils {

using rt::Value;

// Returns nothing for a year that a rule cannot express.
static std::optional<Date::Fields> changeOfClocks(std::int64_t year, std::string_view start, int month,
                                                  std::string_view sunday) {
    const std::vector<Date> dates =
        Recurrence::getDates(RecurrencePattern(Value::object({{"freq", "yearly"},
                                                              {"byMonth", Value::array({month})},
                                                              {"byDay", Value::array({sunday})},
                                                              {"start", std::to_string(year).append(start)},
                                                              {"count", 1}})));
    if (dates.empty()) return {};
    return dates.front().local();
}

bool isObservingDTS(Date date, std::string_view timezone) {
    const Offsets& zone = timeZones().at(timezone);
    const std::int64_t year = date.local().year;
    const auto begins = changeOfClocks(year, "/03/01 02:00:00", 3, "2SU");
    const auto ends = changeOfClocks(year, "/11/01 02:00:00", 11, "1SU");
    if (!begins || !ends) return false;

    const auto dayOf = [](const Date::Fields& fields) { return std::pair(fields.month, fields.day); };
    const Date::Fields utc = date.utc();
    if (dayOf(utc) == dayOf(*begins)) return double(utc.hours) >= double(begins->hours) - zone.UTCDSTOffset;
    if (dayOf(utc) == dayOf(*ends)) return double(utc.hours) < double(ends->hours) - zone.UTCOffset;
    return dayOf(*begins) < dayOf(utc) && dayOf(utc) < dayOf(*ends);
}

}  // namespace game::gs::recurrence::TimeZoneUtils
