// The calendar of recurrence rules. Week 1 is the week that contains January 1, and a week begins on the
// weekday `weekStart` (Sunday is 0).
#pragma once
#include "services/gs/recurrence/Date.h"

namespace game::gs::recurrence::CalendarUtils {

constexpr int MAX_WEEKS_PER_YEAR = 53, DAYS_PER_WEEK = 7, HOURS_PER_DAY = 24, MAX_DAYS_PER_YEAR = 366,
              MAX_DAYS_PER_MONTH = 31;
constexpr rt::Milliseconds MS_PER_DAY = 86'400'000;
constexpr int MONTHDAYS[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};  // also used in leap years

inline Date copyDate(Date date) {
    return Date::of(date.local());
}
constexpr bool isLeapYear(std::int64_t year) {
    return year % 400 == 0 || (year % 4 == 0 && year % 100 != 0);
}
constexpr int daysBetween(int calendarDay, int laterCalendarDay) {
    return (laterCalendarDay - calendarDay + DAYS_PER_WEEK) % DAYS_PER_WEEK;
}
// Returns the number of the date's week. At exactly 0:00 on the first day of a week, the result is one less,
// except for a week 1 that begins in December.
int weekOfYear(Date, int weekStart);

// A negative number counts from the end. Zero, or a number that is too large, throws std::invalid_argument.
int getAbsYearDay(Date, int yearDay);
int getAbsMonthDay(Date, int monthDay);
int getAbsWeekNo(Date&, int weekNo);  // a negative number moves the date to the year before

void setMonth(Date&, int month);  // January is 1; a day that the month lacks becomes its last day
void setWeekNo(Date&, int weekNo, int weekStart);
void setYearDay(Date&, int yearDay);

}  // namespace game::gs::recurrence::CalendarUtils
