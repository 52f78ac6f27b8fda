// The dates of a rule
//
// A cursor steps from the rule's start by its frequency. At each step the lists turn that one date into the
// period's candidates, from the months down to the seconds, and the set positions pick among those. All of it
// is done in the device's calendar; only the test for a window reads the dates as times of a named zone.
//
// The server's rules rely on where this is not RFC 5545:
//   - A list sets its field and never limits, and equal dates are not merged. Only weekdays filter, and only
//     beside days of the month or of the year.
//   - A step onto a day that the month lacks carries over: January 31, March 3, April 3.
//   - February has 28 days for "byMonth" and "byMonthDay".
//   - Week 1 holds January 1, and a negative week lies in the year before.
//   - "count" and "until" may both be given, and one of them must.
#pragma once
#include "services/gs/recurrence/RecurrencePattern.h"

namespace game::gs::recurrence {

class RecurrenceEvaluator {
public:
    static constexpr int maxIncrementCount = 1000;  // periods in a row without a candidate
    // A rule that asks for more is cut short, with a warning.
    static constexpr std::size_t MOST_DATES = 100'000, MOST_STEPS = 1'000'000;

    static std::vector<Date> getDates(const RecurrencePattern&);  // ascending; none if it is invalid

private:
    using Dates = std::vector<Date>;

    explicit RecurrenceEvaluator(const RecurrencePattern&);

    Dates generate();
    Date increment(Date cursor) const;
    Dates candidatesAt(Date cursor);
    template <class Apply> Dates expand(Dates, const RecurrencePattern::Numbers& entries, Apply);
    Dates byWeekDays(Dates);
    Dates everySuchDayAround(Date, int calendarDay) const;
    Dates bySetPositions(Dates);
    bool spend(std::size_t steps);  // false once there are none left

    const RecurrencePattern& _pattern;
    const int _weekStart;
    std::size_t _steps = 0;
};

namespace Recurrence {

constexpr std::string_view SECONDLY = "SECONDLY", MINUTELY = "MINUTELY", HOURLY = "HOURLY", DAILY = "DAILY",
                           WEEKLY = "WEEKLY", MONTHLY = "MONTHLY", YEARLY = "YEARLY";

inline std::vector<Date> getDates(const RecurrencePattern& pattern) {
    return RecurrenceEvaluator::getDates(pattern);
}

// Whether `date` lies in a window, ends included. One opens when the zone's clocks read what the device's
// read at an occurrence; a zone that TimeZoneUtils does not know is UTC.
bool inRecurrence(Date date, std::span<const Date> dates, std::string_view timezone, const Duration&);

}  // namespace Recurrence
}  // namespace game::gs::recurrence
