#include "services/gs/recurrence/CalendarUtils.h"

#include "services/gs/core/Format.h"

#include <stdexcept>

namespace game::gs::recurrence::CalendarUtils {

static void checkOrdinal(std::string_view what, int number, int most) {
    if (number == 0 || number < -most || number > most)
        throw std::invalid_argument(gs::sprintf("%s %s is an invalid argument", what, number));
}

int weekOfYear(Date date, int weekStart) {
    constexpr int DECEMBER = 11;
    constexpr rt::Milliseconds WEEK = DAYS_PER_WEEK * MS_PER_DAY;
    const Date::Fields local = date.local();
    const int daysLeftInWeek = DAYS_PER_WEEK - daysBetween(weekStart, date.weekday());
    if (local.month == DECEMBER && local.day + daysLeftInWeek > MONTHDAYS[DECEMBER] + 1) return 1;

    const Date newYear = Date::of({.year = local.year});
    const rt::Milliseconds firstWeek =
        newYear.wallClock() - daysBetween(weekStart, newYear.weekday()) * MS_PER_DAY;
    return int((date.wallClock() - firstWeek + WEEK - 1) / WEEK);
}

int getAbsYearDay(Date date, int yearDay) {
    checkOrdinal("Year day", yearDay, MAX_DAYS_PER_YEAR);
    return yearDay > 0 ? yearDay : (isLeapYear(date.local().year) ? 366 : 365) + yearDay + 1;
}

int getAbsMonthDay(Date date, int monthDay) {
    checkOrdinal("Month day", monthDay, MAX_DAYS_PER_MONTH);
    return monthDay > 0 ? monthDay : MONTHDAYS[date.local().month] + monthDay + 1;
}

int getAbsWeekNo(Date& date, int weekNo) {
    checkOrdinal("Week Number", weekNo, MAX_WEEKS_PER_YEAR);
    if (weekNo > 0) return weekNo;
    date = date.plus(Date::YEAR, -1);
    return MAX_WEEKS_PER_YEAR + 1 + weekNo;
}

void setMonth(Date& date, int month) {
    Date::Fields local = date.local();
    local.month = month - 1;
    local.day = std::min<std::int64_t>(local.day, MONTHDAYS[local.month]);
    date = Date::of(local);
}

void setWeekNo(Date& date, int weekNo, int weekStart) {
    date = date.plus(Date::HOURS, (weekNo - weekOfYear(date, weekStart)) * DAYS_PER_WEEK * HOURS_PER_DAY);
}

void setYearDay(Date& date, int yearDay) {
    Date::Fields local = date.local();
    local.month = 0;
    local.day = yearDay;
    date = Date::of(local);
}

}  // namespace game::gs::recurrence::CalendarUtils
