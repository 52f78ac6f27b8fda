#include "services/gs/recurrence/Recurrence.h"

#include "services/gs/core/Logger.h"
#include "services/gs/recurrence/CalendarUtils.h"
#include "services/gs/recurrence/TimeZoneUtils.h"

#include <algorithm>

namespace game::gs::recurrence {
namespace {

using namespace CalendarUtils;

constexpr Logger LOG = getLogger("com.vantor.gs.quests.recurrence.RecurrenceEvaluator");
constexpr int LAST_YEAR = 9999;

struct Period {
    std::string_view frequency;
    Date::Field field;
    int length;
};
constexpr Period PERIODS[] = {{Recurrence::SECONDLY, Date::SECONDS, 1},
                              {Recurrence::MINUTELY, Date::MINUTES, 1},
                              {Recurrence::HOURLY, Date::HOURS, 1},
                              {Recurrence::DAILY, Date::DAY, 1},
                              {Recurrence::WEEKLY, Date::DAY, DAYS_PER_WEEK},
                              {Recurrence::MONTHLY, Date::MONTH, 1},
                              {Recurrence::YEARLY, Date::YEAR, 1}};

// Position 1 is the first date, -1 the last.
std::optional<Date> pick(const std::vector<Date>& dates, std::int64_t position) {
    const std::int64_t index = position > 0 ? position - 1 : std::ssize(dates) + position;
    if (index < 0 || index >= std::ssize(dates)) return {};
    return dates[std::size_t(index)];
}

// Returns every date on the weekday `calendarDay` from `first` to the end of the month or year. Each date is
// calculated from `first`. So if the clocks skip its hour in one night, the later dates still have that hour.
std::vector<Date> everyWeekOf(Date::Field span, const Date::Fields& first, int calendarDay) {
    std::vector<Date> dates;
    Date::Fields day = first;
    day.day += daysBetween(Date::of(first).weekday(), calendarDay);
    for (; dates.size() < MAX_WEEKS_PER_YEAR; day.day += DAYS_PER_WEEK) {
        const Date date = Date::of(day);
        if (date.local().*span != first.*span) break;
        dates.push_back(date);
    }
    return dates;
}

Date addDuration(Date date, const Duration& duration) {
    return date.plus(Date::YEAR, duration.getYear())
        .plus(Date::MONTH, duration.getMonth())
        .plus(Date::DAY, duration.getDay())
        .plus(Date::HOURS, duration.getHour())
        .plus(Date::MINUTES, duration.getMinute())
        .plus(Date::SECONDS, duration.getSecond());
}

}  // namespace

std::vector<Date> RecurrenceEvaluator::getDates(const RecurrencePattern& pattern) {
    if (!pattern.isValid()) return {};
    Dates dates = RecurrenceEvaluator(pattern).generate();
    std::ranges::sort(dates);
    return dates;
}

RecurrenceEvaluator::RecurrenceEvaluator(const RecurrencePattern& pattern)
    : _pattern(pattern),
      _weekStart(WeekDay::getCalendarDay(WeekDay(pattern.getWeekStartDay().value_or("MO")))) {}

RecurrenceEvaluator::Dates RecurrenceEvaluator::generate() {
    const std::optional<Date> until = _pattern.getUntil();
    Dates dates;
    int emptyRun = 0;
    for (Date cursor = _pattern.getStart(); cursor.local().year <= LAST_YEAR; cursor = increment(cursor)) {
        Dates candidates = candidatesAt(cursor);
        emptyRun = candidates.empty() ? emptyRun + 1 : 0;
        std::ranges::sort(candidates);
        for (const Date candidate : candidates) {
            if (candidate < _pattern.getStart()) continue;
            if (until && candidate > *until) return dates;
            if (dates.size() < MOST_DATES) dates.push_back(candidate);
            if (std::ssize(dates) == _pattern.getCount()) return dates;
        }
        if (dates.size() == MOST_DATES || !spend(1)) {
            LOG.warn("A recurrence rule asks for too much, and ends after %s dates", dates.size());
            break;
        }
        if (emptyRun > maxIncrementCount) break;
    }
    return dates;
}

Date RecurrenceEvaluator::increment(Date cursor) const {
    const Period& period = *std::ranges::find(PERIODS, _pattern.getFreq(), &Period::frequency);
    return cursor.plus(period.field, std::int64_t(std::max(_pattern.getInterval(), 1)) * period.length);
}

// Calls `apply` for each date with each entry. `apply` changes the date, and the next entry starts from the
// changed date. It returns whether the result is a candidate.
template <class Apply>
RecurrenceEvaluator::Dates RecurrenceEvaluator::expand(Dates dates, const RecurrencePattern::Numbers& entries,
                                                       Apply apply) {
    if (entries.empty()) return dates;
    if (!spend(dates.size() * entries.size())) return {};
    Dates expanded;
    for (Date date : dates)
        for (const int entry : entries)
            if (apply(date, entry)) expanded.push_back(date);
    return expanded;
}

RecurrenceEvaluator::Dates RecurrenceEvaluator::candidatesAt(Date cursor) {
    const auto setting = [](Date::Field field) {
        return [field](Date& date, int value) {
            date = date.with(field, value);
            return true;
        };
    };
    Dates dates = expand({cursor}, _pattern.getMonthList(), [](Date& date, int month) {
        setMonth(date, month);
        return true;
    });
    dates = expand(std::move(dates), _pattern.getWeekNoList(), [this](Date& date, int entry) {
        const int weekNo = getAbsWeekNo(date, entry);
        setWeekNo(date, weekNo, _weekStart);
        return true;
    });
    dates = expand(std::move(dates), _pattern.getYearDayList(), [](Date& date, int entry) {
        setYearDay(date, getAbsYearDay(date, entry));
        return true;
    });
    dates = expand(std::move(dates), _pattern.getMonthDayList(), [](Date& date, int entry) {
        const int day = getAbsMonthDay(date, entry);
        if (day > MONTHDAYS[date.local().month]) return false;
        date = date.with(Date::DAY, day);
        return true;
    });
    dates = byWeekDays(std::move(dates));
    dates = expand(std::move(dates), _pattern.getHourList(), setting(Date::HOURS));
    dates = expand(std::move(dates), _pattern.getMinuteList(), setting(Date::MINUTES));
    dates = expand(std::move(dates), _pattern.getSecondList(), setting(Date::SECONDS));
    return bySetPositions(std::move(dates));
}

RecurrenceEvaluator::Dates RecurrenceEvaluator::byWeekDays(Dates dates) {
    if (_pattern.getDayList().empty()) return dates;
    const bool onlyFilters = !_pattern.getYearDayList().empty() || !_pattern.getMonthDayList().empty();
    Dates chosen;
    for (const Date date : dates) {
        for (const WeekDay& day : _pattern.getDayList()) {
            if (!spend(1)) return {};
            if (onlyFilters) {
                if (day.equals(WeekDay::getWeekDay(date))) chosen.push_back(date);
                continue;
            }
            const Dates all = everySuchDayAround(date, WeekDay::getCalendarDay(day));
            if (!spend(all.size())) return {};
            if (day.getOffset() == 0)
                chosen.insert(chosen.end(), all.begin(), all.end());
            else if (const std::optional<Date> one = pick(all, day.getOffset()))
                chosen.push_back(*one);
        }
    }
    return chosen;
}

RecurrenceEvaluator::Dates RecurrenceEvaluator::everySuchDayAround(Date date, int calendarDay) const {
    const std::string& frequency = _pattern.getFreq();
    if (frequency == Recurrence::DAILY) return date.weekday() == calendarDay ? Dates{date} : Dates{};
    if (frequency == Recurrence::WEEKLY || !_pattern.getWeekNoList().empty()) {
        const Date day = date.plus(Date::DAY, daysBetween(_weekStart, calendarDay) -
                                                  daysBetween(_weekStart, date.weekday()));
        return weekOfYear(day, _weekStart) == weekOfYear(date, _weekStart) ? Dates{day} : Dates{};
    }
    Date::Fields first = date.local();
    first.day = 1;
    if (frequency == Recurrence::MONTHLY || !_pattern.getMonthList().empty())
        return everyWeekOf(Date::MONTH, first, calendarDay);
    first.month = 0;
    return frequency == Recurrence::YEARLY ? everyWeekOf(Date::YEAR, first, calendarDay) : Dates{};
}

RecurrenceEvaluator::Dates RecurrenceEvaluator::bySetPositions(Dates dates) {
    if (_pattern.getSetPosList().empty()) return dates;
    if (!spend(_pattern.getSetPosList().size())) return {};
    std::ranges::sort(dates);
    Dates chosen;
    for (const int position : _pattern.getSetPosList())
        if (const std::optional<Date> date = pick(dates, position)) chosen.push_back(*date);
    return chosen;
}

bool RecurrenceEvaluator::spend(std::size_t steps) {
    _steps += steps;
    return _steps <= MOST_STEPS;
}

bool Recurrence::inRecurrence(Date date, std::span<const Date> dates, std::string_view timezone,
                              const Duration& duration) {
    const auto row = TimeZoneUtils::timeZones().find(timezone);
    const auto zone = row == TimeZoneUtils::timeZones().end() ? TimeZoneUtils::Offsets{} : row->second;
    return std::ranges::any_of(dates, [&](Date occurrence) {
        const auto isOpenAt = [&](double hoursEast) {
            const Date start(occurrence.wallClock() - rt::Milliseconds(hoursEast * 3'600'000));
            return start <= date && date <= addDuration(start, duration);
        };
        // Finding out whether daylight-saving time is in force takes longest, and seldom matters.
        const bool byStandardTime = isOpenAt(zone.UTCOffset), byDaylightTime = isOpenAt(zone.UTCDSTOffset);
        if (byStandardTime == byDaylightTime) return byStandardTime;
        return TimeZoneUtils::isObservingDTS(occurrence, timezone) ? byDaylightTime : byStandardTime;
    });
}

}  // namespace game::gs::recurrence
