#include "services/texts/TimeFormat.h"

#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/texts/TextManager.h"

#include <algorithm>

namespace game::TimeFormat {
namespace {

struct UnitFacts {
    std::int64_t seconds;
    const char* letter;
    const char* textKey;
};

constexpr UnitFacts UNITS[] = {{1, "s", "seconds_abbreviation"},
                               {60, "m", "minutes_abbreviation"},
                               {3600, "h", "hours_abbreviation"},
                               {86400, "d", "days_abbreviation"}};

std::int64_t wholeSeconds(double seconds) {
    return seconds > 0 ? std::int64_t(std::min(seconds, 0x1p53)) : 0;
}

std::string abbreviation(Unit unit) {
    return Singleton::textManager().getText(UNITS[unit].textKey);
}

std::int64_t countOf(Unit unit, std::int64_t time, const Units& units) {
    if (unit == DAYS) return time / UNITS[DAYS].seconds;
    if (unit != units.detailLevel || !units.sumAtDetailLevel)
        return time % UNITS[unit + 1].seconds / UNITS[unit].seconds;
    return (unit == HOURS ? time : time % UNITS[DAYS].seconds) / UNITS[unit].seconds;
}

// All units but the first have two digits. Days are left out if there are none.
std::string join(double seconds, const Units& units, std::string (*suffix)(Unit)) {
    std::string text;
    for (int unit = units.detailLevel; unit >= units.minLevel; --unit) {
        const std::int64_t count = countOf(Unit(unit), wholeSeconds(seconds), units);
        if (unit == DAYS && count == 0) continue;
        if (!text.empty() && count < 10) text += '0';
        text += std::to_string(count) + suffix(Unit(unit));
    }
    return text;
}

Unit largestUnitIn(double seconds, Unit smallest) {
    int unit = DAYS;
    while (unit > smallest && !(seconds >= double(UNITS[unit].seconds))) --unit;
    return Unit(unit);
}

}  // namespace

std::string formatTimeColon(double seconds, Units units) {
    std::string text = join(seconds, units, [](Unit unit) { return std::string(UNITS[unit].letter) + ':'; });
    if (!text.empty()) text.pop_back();
    return text;
}

std::string formatTimeAbv(double seconds, Units units) {
    return join(seconds, units, [](Unit unit) { return abbreviation(unit) + ' '; });
}

std::string formatTimeAdaptive(double seconds) {
    const std::int64_t time = wholeSeconds(seconds);
    const auto count = [&](Unit unit) {
        return std::to_string(countOf(unit, time, {.sumAtDetailLevel = true})) + abbreviation(unit);
    };
    if (time >= 2 * UNITS[DAYS].seconds) return count(DAYS);
    if (time >= UNITS[DAYS].seconds) return count(HOURS);
    return count(HOURS) + ' ' + count(MINUTES) + ' ' + count(SECONDS);
}

std::string formatTimeAbvSimplified(double seconds) {
    const Unit unit = largestUnitIn(seconds, SECONDS);
    return formatTimeAbv(seconds, {.detailLevel = unit, .minLevel = unit});
}

std::string formatUnlimitedLivesReward(rt::Milliseconds duration) {
    const double milliseconds = double(std::max<rt::Milliseconds>(duration, 0));
    const Unit unit = largestUnitIn(milliseconds / 1000, MINUTES);
    return rt::numberToText(milliseconds / double(UNITS[unit].seconds * 1000)) + abbreviation(unit);
}

std::int64_t timestamp() {
    return timestamp(rt::now());
}

std::int64_t timestamp(rt::Milliseconds date) {
    return date / 1000;
}

}  // namespace game::TimeFormat
