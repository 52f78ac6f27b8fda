// The dates of a rule
//
// A cursor moves from the rule's start by its frequency. At each step, the rule's lists, from "byMonth" down
// to "bySecond", turn this one date into the candidates of the period, and "bySetPos" selects some of them.
// All of this uses the device's calendar. Only `inRecurrence` reads the dates as times in a named zone.
//
// The server's rules rely on these differences from RFC 5545:
//   - Where a list should filter dates, it moves them: "byMonth": [6] moves all dates of a daily rule to
//     June. Equal dates are not merged. The exception is "byDay": it filters the dates of a daily rule, and
//     those that "byMonthDay" or "byYearDay" have chosen.
//   - If a step leads to a day that the month lacks, it carries over: January 31, March 3, April 3.
//   - February has 28 days for "byMonth" and "byMonthDay".
//   - Week 1 contains January 1, and "byWeekNo": [-1] is the last week of the year before.
//   - "count" and "until" may both be given; one of them is required.
#pragma once
#include "services/gs/recurrence/RecurrencePattern.h"

namespace game::gs::recurrence {

class RecurrenceEvaluator {
public:
    static constexpr int maxIncrementCount = 1000;  // a longer run of empty periods ends the list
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

// Each of `dates` opens a window. A date that is at 9:00 on this device opens it at 9:00 in `timezone`.
// Returns whether `date` is in one of these windows, including their ends. If TimeZoneUtils does not know the
// zone, UTC is used.
bool inRecurrence(Date date, std::span<const Date> dates, std::string_view timezone, const Duration&);

}  // namespace Recurrence
}  // namespace game::gs::recurrence
