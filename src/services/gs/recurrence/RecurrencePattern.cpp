#include "services/gs/recurrence/RecurrencePattern.h"

#include "data/StringUtil.h"
#include "services/gs/core/Format.h"
#include "services/gs/core/Logger.h"
#include "services/gs/expr/Coercions.h"
#include "services/gs/recurrence/Recurrence.h"

#include <algorithm>
#include <charconv>

namespace game::gs::recurrence {
namespace {

using rt::Value;

constexpr Logger LOG = getLogger("com.vantor.gs.quests.recurrence.RecurrencePattern");

constexpr std::array<std::string_view, 7> DAY_CODES{"SU", "MO", "TU", "WE", "TH", "FR", "SA"};
constexpr std::string_view FREQUENCIES[] = {Recurrence::SECONDLY, Recurrence::MINUTELY, Recurrence::HOURLY,
                                            Recurrence::DAILY,    Recurrence::WEEKLY,   Recurrence::MONTHLY,
                                            Recurrence::YEARLY};
constexpr std::string_view LISTS[] = {"byMonth", "byWeekNo", "byYearDay", "byMonthDay", "byDay",
                                      "byHour",  "byMinute", "bySecond",  "bySetPos"};
constexpr const char* ENDLESS =
    "Invalid argument: A recurrence rule MUST contain either a 'count' or 'until' rule part.";

// " +1.5" is 1.
std::optional<int> leadingInteger(std::string_view text) {
    text = rt::StringUtil::trim(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    int number = 0;
    if (std::from_chars(text.data(), text.data() + text.size(), number).ec != std::errc()) return {};
    return number;
}

std::string frequencyOf(const Value& pattern) {
    std::string name(pattern["freq"].text());
    for (char& letter : name)
        if (letter >= 'a' && letter <= 'z') letter += 'A' - 'a';
    return name;
}

// Returns the rule's first fault, or an empty text. A member that is null, false, zero or an empty text
// counts as missing.
std::string firstFaultOf(const Value& pattern) {
    const auto has = [&](std::string_view key) { return pattern[key].toBool(); };
    const auto isNoText = [&](std::string_view key) { return has(key) && !pattern[key].isText(); };
    const auto isNoList = [&](std::string_view key) { return has(key) && !pattern[key].isArray(); };
    const auto isNoInteger = [&](std::string_view key) {
        return has(key) && !Coercions::isInteger(pattern[key]);
    };

    if (pattern.isNothing()) return "Invalid argument: Pattern is null.";
    if (!has("start") || isNoText("start"))
        return "Invalid argument: A recurrence rule MUST contain a 'start' rule part. And 'start' must be "
               "String.";
    if (!has("until") && !has("count")) return ENDLESS;
    if (isNoText("until")) return "Invalid argument: 'until' MUST be a String.";
    if (isNoInteger("count")) return "Invalid argument: 'count' MUST be an int.";
    if (isNoText("wkst")) return "Invalid argument: 'wkst' MUST be a String.";
    if (isNoText("duration")) return "Invalid argument: 'duration' MUST be a String.";
    if (std::ranges::any_of(LISTS, isNoList))
        return "Invalid argument: 'by' rules MUST be defined as an Array.";
    if (isNoInteger("interval")) return "Invalid argument: 'interval' MUST be an int.";
    if (!has("freq") || isNoText("freq"))
        return "Invalid argument: A recurrence rule MUST contain a 'freq' rule part. And 'freq' must be "
               "String";
    if (std::ranges::count(FREQUENCIES, frequencyOf(pattern)) == 0)
        return gs::sprintf("Invalid FREQ rule part '%s' in recurrence rule", frequencyOf(pattern));
    return {};
}

std::optional<Date> readDate(const Value& text) {
    const std::optional<Date> date = Date::parse(text.text());
    if (!date)
        LOG.warn("Invalid argument: Date string %s is not formated correctly. Format MUST match "
                 "'yyyy/mm/dd hh:mm:ss'",
                 text);
    return date;
}

std::optional<WeekDay> readWeekDay(std::string_view text) {
    try {
        return WeekDay(text);
    } catch (const std::invalid_argument&) {
        return {};
    }
}

// A list that allows negative numbers does not allow zero.
RecurrencePattern::Numbers readNumbers(const Value& pattern, std::string_view key, int least, int most) {
    RecurrencePattern::Numbers numbers;
    for (const Value& entry : pattern[key].elements()) {
        const int number = entry.toInt();
        if (Coercions::isInteger(entry) && number >= least && number <= most && (number != 0 || least == 0))
            numbers.push_back(number);
        else
            LOG.warn("Illegal argument: '%s' is not a valid value in %s List.", Coercions::toText(entry),
                     key);
    }
    return numbers;
}

}  // namespace

Duration::Duration(std::string_view text) {
    const std::vector<std::string_view> given = rt::StringUtil::split(text, ':');
    if (given.size() > _parts.size()) return;
    std::array<int, 6> parts{};
    for (std::size_t i = 0; i < given.size(); ++i) {
        const std::optional<int> number = leadingInteger(given[i]);
        if (!number) return;
        parts[parts.size() - given.size() + i] = *number;
    }
    _parts = parts;
}

std::string Duration::toString() const {
    return gs::sprintf("%s:%s:%s:%s:%s:%s", getYear(), getMonth(), getDay(), getHour(), getMinute(),
                       getSecond());
}

const WeekDay WeekDay::SU(0), WeekDay::MO(1), WeekDay::TU(2), WeekDay::WE(3), WeekDay::TH(4), WeekDay::FR(5),
    WeekDay::SA(6);

WeekDay::WeekDay(std::string_view value, std::optional<int> offset) {
    const std::size_t codeAt = value.size() < 2 ? 0 : value.size() - 2;
    const auto code = std::ranges::find(DAY_CODES, value.substr(codeAt));
    if (code == DAY_CODES.end())
        throw std::invalid_argument(gs::sprintf("Day %s is an invalid argument", value.substr(codeAt)));
    _calendarDay = int(code - DAY_CODES.begin());
    _offset = offset ? *offset : leadingInteger(value.substr(0, codeAt)).value_or(0);
}

std::optional<WeekDay> WeekDay::getDay(int calendarDay) {
    if (calendarDay < 0 || calendarDay >= int(DAY_CODES.size())) return {};
    return WeekDay(calendarDay);
}

std::string_view WeekDay::getDay() const {
    return DAY_CODES[std::size_t(_calendarDay)];
}

RecurrencePattern::RecurrencePattern(const Value& pattern) {
    if (const std::string fault = firstFaultOf(pattern); !fault.empty()) {
        LOG.warn("%s", fault);
        return;
    }
    if (!readDates(pattern) || !readWeekStart(pattern["wkst"])) return;
    _freq = frequencyOf(pattern);
    if (pattern["interval"].toBool()) _interval = pattern["interval"].toInt();
    if (pattern["count"].toBool()) _count = pattern["count"].toInt();
    if (pattern["duration"].toBool()) _duration = Duration(pattern["duration"].text());
    readLists(pattern);
    _valid = _until || _count >= 0;
    if (!_valid) LOG.warn(ENDLESS);
}

bool RecurrencePattern::readDates(const Value& pattern) {
    const std::optional<Date> start = readDate(pattern["start"]);
    if (!start) return false;
    _start = *start;
    if (!pattern["until"].toBool()) return true;
    _until = readDate(pattern["until"]);
    return _until.has_value();
}

// "1MO" is logged as a fault, and read as Monday.
bool RecurrencePattern::readWeekStart(const Value& day) {
    if (!day.toBool()) return true;
    _weekStartDay = day.toString();
    if (std::ranges::count(DAY_CODES, day.text()) == 0)
        LOG.warn("Illegal argument: '%s' is not a valid week start day.", day);
    return readWeekDay(day.text()).has_value();
}

void RecurrencePattern::readLists(const Value& pattern) {
    for (const Value& entry : pattern["byDay"].elements()) {
        if (const std::optional<WeekDay> day = readWeekDay(entry.text()))
            _days.push_back(*day);
        else
            LOG.warn("Illegal argument: '%s' is not a valid week day.", Coercions::toText(entry));
    }
    _weekNos = readNumbers(pattern, "byWeekNo", -53, 53);
    _yearDays = readNumbers(pattern, "byYearDay", -366, 366);
    _monthDays = readNumbers(pattern, "byMonthDay", -31, 31);
    _months = readNumbers(pattern, "byMonth", 1, 12);
    _hours = readNumbers(pattern, "byHour", 0, 23);
    _minutes = readNumbers(pattern, "byMinute", 0, 59);
    _seconds = readNumbers(pattern, "bySecond", 0, 59);
    _setPositions = readNumbers(pattern, "bySetPos", -366, 366);
}

}  // namespace game::gs::recurrence
