#include "Chart.h"

#include "data/formats/Json.h"

#include <algorithm>

namespace ways {

using rt::Value;

std::string Step::line() const {
    return rt::toJson(Value::array({from, to, way, length, arrives, fault}));
}

Step Step::of(const std::string& line) {
    const Value entry = rt::parseJson(line);
    return {entry[0].toString(), entry[1].toString(), entry[2].toString(),
            entry[3].toInt(),    entry[4].toBool(),   entry[5].toString()};
}

void Chart::add(const Step& step) {
    if (!step.to.empty()) return _steps.push_back(step);
    _finished.insert(step.from);
    enter(step.from, step.length);
}

bool Chart::enter(const std::string& place, int length) {
    const auto [known, isNew] = _entered.try_emplace(place, length);
    if (!isNew && known->second <= length) return false;
    known->second = length;
    return true;
}

bool Chart::knows(const std::string& from, const std::string& to) const {
    return std::ranges::any_of(_steps, [&](const Step& step) { return step.from == from && step.to == to; });
}

// Returns the places that have a step which leads on. Unlike `leadsOn`, it leaves out a place without such a
// step even if not everything has been tried there.
std::set<std::string> Chart::placesThatLeadOn() const {
    std::set<std::string> leading;
    for (std::size_t before = 1; before != leading.size();) {
        before = leading.size();
        for (const Step& step : _steps)
            if (step.arrives || !_finished.contains(step.to) || leading.contains(step.to))
                leading.insert(step.from);
    }
    return leading;
}

bool Chart::leadsOn(const std::string& place) const {
    if (!_finished.contains(place)) return true;
    const auto isAWayOn = [&](const Step& step) {
        return step.from == place && (step.arrives || !_finished.contains(step.to));
    };
    return std::ranges::any_of(_steps, isAWayOn) || placesThatLeadOn().contains(place);
}

std::vector<Find> Chart::finds(DeadEnds deadEnds) const {
    std::map<std::string, Find> shortest;
    const auto note = [&shortest](const std::string& what, const Step& step) {
        const auto [known, isNew] = shortest.try_emplace(what, Find{what, step.way, step.length});
        if (!isNew && step.length < known->second.length) known->second = {what, step.way, step.length};
    };
    const std::set<std::string> leading = placesThatLeadOn();
    for (const Step& step : _steps) {
        if (!step.fault.empty()) note(step.fault, step);
        if (deadEnds == DeadEnds::Ignored) continue;
        const bool isADeadEnd = !step.arrives && _finished.contains(step.to) && !leading.contains(step.to);
        // Reports a dead end only once, where the player enters it, and not for each place within.
        if (isADeadEnd && (leading.contains(step.from) || step.length == 0))
            note("nothing leads on from " + step.to, step);
    }
    std::vector<Find> finds;
    for (const auto& [what, find] : shortest) finds.push_back(find);
    std::ranges::sort(finds, {}, &Find::length);
    return finds;
}

}  // namespace ways
