#pragma once
#include "runtime/clock/TimeSource.h"

#include <compare>
#include <functional>
#include <optional>
#include <string_view>

namespace game::gs::recurrence {

// The difference between the device's clock and UTC. A test creates an object of this class to pretend that
// the device is in another time zone, for as long as the object exists.
class DeviceZone {
public:
    using Rule = std::function<int(rt::Milliseconds instant)>;  // minutes; positive in the east

    explicit DeviceZone(Rule);
    DeviceZone(const DeviceZone&) = delete;
    ~DeviceZone();

    static rt::Milliseconds offsetAt(rt::Milliseconds instant);

private:
    const Rule _rule;
    const DeviceZone* const _replaced;
};

// An instant, with its date and time in the device's time zone. A field that is too large carries over: the
// 32nd of January is the 1st of February. A local time that the clocks skip is moved on by an hour: 2:30
// becomes 3:30. If a local time occurs twice, the first is meant. Dates are limited to some ten thousand
// years before and after 1970.
class Date {
public:
    struct Fields {
        std::int64_t year = 1970, month = 0, day = 1;  // January is 0
        std::int64_t hours = 0, minutes = 0, seconds = 0, milliseconds = 0;
    };
    using Field = std::int64_t Fields::*;
    static constexpr Field YEAR = &Fields::year, MONTH = &Fields::month, DAY = &Fields::day,
                           HOURS = &Fields::hours, MINUTES = &Fields::minutes, SECONDS = &Fields::seconds;

    explicit Date(rt::Milliseconds instant = 0);
    static Date of(const Fields& local);
    static std::optional<Date> parse(std::string_view);  // "yyyy/mm/dd hh:mm:ss"

    rt::Milliseconds instant() const { return _instant; }
    rt::Milliseconds wallClock() const;  // the local date and time, read as if it were UTC
    Fields local() const;
    Fields utc() const;
    int weekday() const;  // Sunday is 0

    Date with(Field, std::int64_t value) const;
    Date plus(Field, std::int64_t amount) const;

    auto operator<=>(const Date&) const = default;

private:
    rt::Milliseconds _instant;
};

}  // namespace game::gs::recurrence
