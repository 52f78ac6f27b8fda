#include "services/gs/recurrence/Date.h"

#include "runtime/Runtime.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <ctime>

namespace game::gs::recurrence {
namespace {

using rt::Milliseconds;

constexpr Milliseconds A_SECOND = 1000, A_MINUTE = 60 * A_SECOND, AN_HOUR = 60 * A_MINUTE,
                       A_DAY = 24 * AN_HOUR;
constexpr std::int64_t FARTHEST_YEAR = 12'000;
constexpr Milliseconds FARTHEST = 10'000 * 365 * A_DAY;

const DeviceZone* currentZone = nullptr;

std::int64_t floorDivide(std::int64_t number, std::int64_t divisor) {
    return number / divisor - (number % divisor < 0);
}

Date::Fields fieldsOf(Milliseconds reading) {
    using namespace std::chrono;
    const std::int64_t dayNumber = floorDivide(reading, A_DAY), time = reading - dayNumber * A_DAY;
    const year_month_day date{sys_days(days(dayNumber))};
    return {int(date.year()),     unsigned(date.month()) - 1, unsigned(date.day()), time / AN_HOUR,
            time / A_MINUTE % 60, time / A_SECOND % 60,       time % A_SECOND};
}

Milliseconds readingOf(const Date::Fields& fields) {
    using namespace std::chrono;
    const std::int64_t carried = floorDivide(fields.month, 12);
    const year inYear(int(std::clamp(fields.year + carried, -FARTHEST_YEAR, FARTHEST_YEAR)));
    const sys_days first = inYear / month(unsigned(fields.month - carried * 12 + 1)) / 1;
    return (first.time_since_epoch().count() + fields.day - 1) * A_DAY + fields.hours * AN_HOUR +
           fields.minutes * A_MINUTE + fields.seconds * A_SECOND + fields.milliseconds;
}

}  // namespace

DeviceZone::DeviceZone(Rule rule) : _rule(std::move(rule)), _replaced(std::exchange(currentZone, this)) {}

DeviceZone::~DeviceZone() {
    currentZone = _replaced;
}

Milliseconds DeviceZone::offsetAt(Milliseconds instant) {
    if (currentZone) return currentZone->_rule(instant) * A_MINUTE;
    const rt::TimeSource& clock = rt::runtime().time();
    if (clock.isVirtual()) return clock.utcOffsetMinutes() * A_MINUTE;
    const std::time_t seconds = floorDivide(instant, A_SECOND);
    std::tm local{};
    localtime_r(&seconds, &local);
    return local.tm_gmtoff * A_SECOND;
}

Date::Date(Milliseconds instant) : _instant(std::clamp(instant, -FARTHEST, FARTHEST)) {}

Date Date::of(const Fields& local) {
    const Milliseconds reading = std::clamp(readingOf(local), -FARTHEST, FARTHEST);
    const Milliseconds before = DeviceZone::offsetAt(reading - A_DAY);
    if (DeviceZone::offsetAt(reading - before) == before) return Date(reading - before);
    const Milliseconds after = DeviceZone::offsetAt(reading + A_DAY);
    const bool isSkipped = DeviceZone::offsetAt(reading - after) != after;
    return Date(reading - (isSkipped ? before : after));
}

std::optional<Date> Date::parse(std::string_view text) {
    constexpr struct {
        Field field;
        unsigned least, most;
        std::string_view next;
    } FORM[] = {{YEAR, 1, 9999, "/"}, {MONTH, 1, 12, "/"},   {DAY, 1, 31, " "},
                {HOURS, 0, 23, ":"},  {MINUTES, 0, 59, ":"}, {SECONDS, 0, 59, ""}};
    Fields fields;
    for (const auto& [field, least, most, next] : FORM) {
        unsigned number = 0;
        const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        text.remove_prefix(std::size_t(stop - text.data()));
        if (error != std::errc() || number < least || number > most || !text.starts_with(next)) return {};
        text.remove_prefix(next.size());
        fields.*field = field == MONTH ? number - 1 : number;
    }
    if (!text.empty()) return {};
    return of(fields);
}

Milliseconds Date::wallClock() const {
    return _instant + DeviceZone::offsetAt(_instant);
}

Date::Fields Date::local() const {
    return fieldsOf(wallClock());
}

Date::Fields Date::utc() const {
    return fieldsOf(_instant);
}

int Date::weekday() const {
    using namespace std::chrono;
    return int(std::chrono::weekday(sys_days(days(floorDivide(wallClock(), A_DAY)))).c_encoding());
}

Date Date::with(Field field, std::int64_t value) const {
    Fields fields = local();
    fields.*field = value;
    return of(fields);
}

Date Date::plus(Field field, std::int64_t amount) const {
    if (amount == 0) return *this;
    Fields fields = local();
    fields.*field += amount;
    return of(fields);
}

}  // namespace game::gs::recurrence
