// A rule for something that recurs, in the server's form:
//
//     {"start": "2024/01/06 09:00:00", "freq": "weekly", "byDay": ["SA", "SU"], "count": 20,
//      "duration": "8:00:00"}
//
// The members are those of an iCalendar rule (RFC 5545), with its start and the length of the window that
// each occurrence opens. Recurrence.h says where their meaning differs.
#pragma once
#include "data/Value.h"
#include "services/gs/recurrence/Date.h"

#include <array>
#include <vector>

namespace game::gs::recurrence {

// "years:months:days:hours:minutes:seconds". The first parts may be missing. If one is unreadable, all are 0.
class Duration {
public:
    explicit Duration(std::string_view text = {});

    int getYear() const { return _parts[0]; }
    int getMonth() const { return _parts[1]; }
    int getDay() const { return _parts[2]; }
    int getHour() const { return _parts[3]; }
    int getMinute() const { return _parts[4]; }
    int getSecond() const { return _parts[5]; }
    std::string toString() const;

private:
    std::array<int, 6> _parts{};
};

// "MO" is every Monday, "2SU" the second Sunday and "-1FR" the last Friday.
class WeekDay {
public:
    static const WeekDay SU, MO, TU, WE, TH, FR, SA;

    explicit WeekDay(std::string_view value, std::optional<int> offset = {});  // throws std::invalid_argument
    static WeekDay getWeekDay(Date date) { return WeekDay(date.weekday()); }
    static std::optional<WeekDay> getDay(int calendarDay);  // Sunday is 0
    static int getCalendarDay(const std::optional<WeekDay>& day) { return day ? day->_calendarDay : -1; }

    std::string_view getDay() const;
    int getOffset() const { return _offset; }
    bool equals(const WeekDay& other) const { return *this == other; }
    bool operator==(const WeekDay&) const = default;

private:
    constexpr explicit WeekDay(int calendarDay) : _calendarDay(calendarDay) {}

    int _calendarDay = 0, _offset = 0;
};

// Faults of a rule are logged. An invalid entry of a list is ignored; any other fault makes the rule invalid.
class RecurrencePattern {
public:
    using Numbers = std::vector<int>;

    explicit RecurrencePattern(const rt::Value& pattern);

    bool isValid() const { return _valid; }
    Date getStart() const { return _start; }
    std::optional<Date> getUntil() const { return _until; }
    const std::string& getFreq() const { return _freq; }
    int getInterval() const { return _interval; }  // -1 if the rule has none
    int getCount() const { return _count; }        // -1 if the rule has none
    const std::optional<Duration>& getDuration() const { return _duration; }
    const std::optional<std::string>& getWeekStartDay() const { return _weekStartDay; }

    const Numbers& getMonthList() const { return _months; }
    const Numbers& getWeekNoList() const { return _weekNos; }
    const Numbers& getYearDayList() const { return _yearDays; }
    const Numbers& getMonthDayList() const { return _monthDays; }
    const std::vector<WeekDay>& getDayList() const { return _days; }
    const Numbers& getHourList() const { return _hours; }
    const Numbers& getMinuteList() const { return _minutes; }
    const Numbers& getSecondList() const { return _seconds; }
    const Numbers& getSetPosList() const { return _setPositions; }

private:
    bool readDates(const rt::Value& pattern);
    bool readWeekStart(const rt::Value&);
    void readLists(const rt::Value& pattern);

    bool _valid = false;
    Date _start;
    std::optional<Date> _until;
    std::string _freq;
    int _interval = -1, _count = -1;
    std::optional<Duration> _duration;
    std::optional<std::string> _weekStartDay;
    std::vector<WeekDay> _days;
    Numbers _months, _weekNos, _yearDays, _monthDays, _hours, _minutes, _seconds, _setPositions;
};

}  // namespace game::gs::recurrence
