// The functions that an expression may call: aggregates, and the device's clock and calendar.
#include "services/gs/expr/Coercions.h"
#include "services/gs/expr/Engine.h"

#include <cfloat>
#include <chrono>
#include <cmath>

namespace game::gs {
namespace {

using namespace Coercions;
using rt::Value;

// ---- aggregates ----

struct Aggregate {
    std::string_view name;
    double start;
    bool beginsWithTheFirst;
    double (*next)(double running, double element);
    bool ofTruths = false;
};
constexpr Aggregate AGGREGATES[] = {
    {"sum", 0, false, [](double a, double b) { return a + b; }},
    {"avg", 0, false, [](double a, double b) { return a + b; }},
    {"diff", 0, true, [](double a, double b) { return a - b; }},
    {"prod", 1, false, [](double a, double b) { return a * b; }},
    {"quotient", 0, true, [](double a, double b) { return a / b; }},
    {"min", DBL_MAX, false, [](double a, double b) { return std::min(a, b); }},
    {"max", -DBL_MAX, false, [](double a, double b) { return std::max(a, b); }},
    {"and", 0, true, [](double a, double b) { return std::min(a, b); }, true},
    {"or", 0, true, [](double a, double b) { return std::max(a, b); }, true}};

Value fold(const Aggregate& aggregate, const std::optional<std::vector<Value>>& elements) {
    const bool isAverage = aggregate.name == "avg";
    if (!elements) return isAverage ? Value(double(NAN)) : nullptr;
    double running = aggregate.start;
    for (const Value& element : *elements) {
        const double number = aggregate.ofTruths ? isTruthy(element) : toNumber(element);
        const bool begins = aggregate.beginsWithTheFirst && &element == elements->data();
        running = begins ? number : aggregate.next(running, number);
    }
    if (isAverage) return running / double(elements->size());
    return aggregate.ofTruths ? Value(running != 0) : Value(running);
}

// ---- time ----

constexpr double HOUR = 3'600'000, DAY = 24 * HOUR, WEEK = 7 * DAY;
constexpr double SINCE_A_SUNDAY = 4 * DAY;  // 1970 began on a Thursday

// Week 0 begins on the first Sunday of the period.
double weekNum(std::chrono::sys_days first, double daysSince) {
    const unsigned beforeSunday = (7 - std::chrono::weekday(first).c_encoding()) % 7;
    return std::floor((daysSince - beforeSunday) / 7);
}

std::optional<double> evalTimeExpr(std::string_view unit, std::string_view period, double local) {
    using namespace std::chrono;
    const sys_days today{days(int(std::floor(local / DAY)))};
    const year_month_day date(today);

    if (period == "month" || period == "year") {
        const sys_days first = date.year() / (period == "year" ? January : date.month()) / 1;
        const auto daysSince = double((today - first).count());
        const double time = daysSince * DAY + std::fmod(local, DAY);
        if (unit == "month")
            return period == "year" ? std::optional(unsigned(date.month()) - 1.0) : std::nullopt;
        return unit == "time"   ? time
               : unit == "hour" ? time / HOUR
               : unit == "day"  ? daysSince
                                : weekNum(first, daysSince);
    }
    if (period == "epoch" && unit == "week") return std::floor((local + SINCE_A_SUNDAY) / WEEK) - 1;
    if (period == "epoch" && unit == "month")
        return (int(date.year()) - 1970) * 12.0 + unsigned(date.month()) - 1;

    const double length = period == "day"         ? DAY
                          : period == "week"      ? WEEK
                          : period == "fortnight" ? 2 * WEEK
                                                  : 0;
    if ((length == 0 && period != "epoch") || unit == "week" || unit == "month") return {};
    const double time = length == 0 ? local : std::fmod(local + SINCE_A_SUNDAY, length);
    return unit == "time" ? time : std::floor(time / (unit == "hour" ? HOUR : DAY));
}

}  // namespace

bool Engine::checkArgs(int count, int required, std::string_view name) {
    if (strict() && count != required) throw ExpressionError("Wrong # arguments to %s: %d", name, count);
    for (; count > required; --count) pop();
    return count == required;
}

std::optional<std::vector<Value>> Engine::enumerate(const Value& what, std::string_view asker) {
    if (what.isNothing()) {
        softError("Argument to %s not an array, object, or number", asker);
        return {};
    }
    spend(what.size());
    std::vector<Value> elements(what.elements().begin(), what.elements().end());
    for (const Value::Member& member : what.members()) elements.push_back(member.value);
    if (what.isNumber()) elements.push_back(what);
    return elements;
}

Value Engine::callBuiltin(const std::string& name, int count) {
    if (const auto aggregate = std::ranges::find(AGGREGATES, name, &Aggregate::name);
        aggregate != std::end(AGGREGATES))
        return checkArgs(count, 1, name) ? fold(*aggregate, enumerate(pop(), name)) : nullptr;
    if (name == "defined") return checkArgs(count, 1, name) && !pop().isNothing();
    if (name == "len") {
        if (!checkArgs(count, 1, name)) return 0;
        const Value what = pop();
        return what.isText() ? lengthOf(what.text()) : what.isArray() || what.isObject() ? what.size() : 1;
    }

    const auto now = double(_clock.now());
    const double offset = _clock.utcOffsetMinutes() * 60'000.0;
    const std::pair<std::string_view, double> readings[] = {{"now", now},
                                                            {"nowUTC", now - offset},
                                                            {"timeOfDay", std::fmod(now + offset, DAY)},
                                                            {"timeOfDayUTC", std::fmod(now, DAY)}};
    for (const auto& [builtin, reading] : readings) {
        if (builtin != name) continue;
        checkArgs(count, 0, name);
        return reading;
    }

    for (const std::string_view builtin : {"timeOf", "hourOf", "dayOf", "weekOf", "monthOf"}) {
        if (builtin != name) continue;
        if (!checkArgs(count, 1, name)) return 0;
        const std::string_view unit = builtin.substr(0, builtin.size() - 2);
        const Value period = pop();
        if (const auto result = evalTimeExpr(unit, period.text(), now + offset)) return *result;
        throw ExpressionError("Unable to evaluate '%s' of '%s'!", unit, period.text());
    }
    throw ExpressionError("Undefined function %s", name);
}

}  // namespace game::gs
