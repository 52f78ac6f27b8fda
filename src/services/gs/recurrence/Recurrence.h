// The dates of a rule
//
// A cursor moves from the rule's start by its frequency. At each step, the lists turn this one date into the
// candidates of the period, from the months down to the seconds, and the set positions select some of them.
// All of this uses the device's calendar. Only the test for a window reads the dates as times in a named
// zone.
//
// The server's rules rely on these differences from RFC 5545:
//   - A list sets its field and never filters, and equal dates are not merged. Only weekdays filter, and only
//     beside days of the month or of the year.
//   - If a step leads to a day that the month lacks, it carries over: January 31, March 3, April 3.
//   - February has 28 days for "byMonth" and "byMonthDay".
//   - Week 1 contains January 1, and a negative week is in the year before.
//   - "count" and "until" may both be given; one of them is required.
#pragma once
#include "services/gs/recurrence/RecurrencePattern.h"

namespace game::gs::recurrence {

class RecurrenceEvaluator {
public:
    static constexpr int maxIncrementCount = 1000;  // after so many empty periods in a row, the list ends
    // If a rule produces more, its list is cut, with a warning.
    static constexpr std::size_t MOST_DATES = 100'000, MOST_STEPS = 1'000'000;

    static std::vector<Date> getDates(const RecurrencePattern&);  // ascending; empty if the rule is invalid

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
    bool spend(std::size_t steps);  // false if no steps are left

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

// Returns whether `date` is in a window, including its ends. A window opens when clocks in the zone show the
// time that the device's clock shows at an occurrence. If TimeZoneUtils does not know the zone, UTC is used.
bool inRecurrence(Date date, std::span<const Date> dates, std::string_view timezone, const Duration&);

}  // namespace Recurrence
}  // namespace game::gs::recurrence
