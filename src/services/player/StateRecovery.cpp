#include "services/player/StateRecovery.h"

#include "data/StringUtil.h"
#include "runtime/clock/TimeSource.h"
#include "services/player/SavedMembers.h"

#include <algorithm>
#include <limits>
#include <vector>

namespace game::StateRecovery {
namespace {

using rt::Value;
using Path = std::vector<std::string_view>;

using RuleOfPath = std::pair<Path, Rule::Merge>;

std::vector<RuleOfPath>& rules() {
    static std::vector<RuleOfPath> rules;
    return rules;
}

enum class Place { Elsewhere, Here, Below };

Place placeOf(const MemberLine& line, const Path& path) {
    if (!line.deviceRecord.empty() || line.path.size() < path.size() ||
        !std::equal(path.begin(), path.end(), line.path.begin(), isNamed))
        return Place::Elsewhere;
    return line.path.size() == path.size() ? Place::Here : Place::Below;
}

// ---- values without members ----

Value fewerOf(const Value& own, const Value& offered) {
    if (own.toDouble() <= 0) return offered;
    return offered.toDouble() <= 0 || own.toDouble() < offered.toDouble() ? own : offered;
}

Value allOf(const Value& own, Value offered) {
    for (const Value& element : own.elements())
        if (!std::ranges::count(offered.elements(), element)) offered.add(element);
    return offered;
}

Value furtherOf(const Value& own, const Value& offered) {
    if (own.isNumber() && offered.isNumber()) return own.toDouble() > offered.toDouble() ? own : offered;
    if (own.isArray() && offered.isArray()) return allOf(own, offered);
    if (own.isBool() && offered.isBool()) return own.toBool() || offered.toBool();
    return offered == "" ? own : offered;
}

Value sumOf(const Copies& copies) {
    if (!copies.own.isNumber() || !copies.offered.isNumber()) return copies.offered;
    const std::int64_t sum = copies.offered.toInt64() + copies.own.toInt64() - copies.common.toInt64();
    return std::clamp<std::int64_t>(sum, 0, std::numeric_limits<int>::max());
}

Value timesTogether(const Copies& copies) {
    const rt::Milliseconds here = copies.own.toInt64(), there = copies.offered.toInt64();
    const rt::Milliseconds before = std::max(rt::now(), copies.common.toInt64());
    return here > before && there > before ? here + there - before : std::max(here, there);
}

Value valueOf(Take take, const Copies& copies) {
    const auto& [own, offered, common] = copies;
    if (own.isNothing() || offered.isNothing()) return own.isNothing() ? offered : own;
    switch (take) {
    case Take::Further:
    case Take::ByRule: return furtherOf(own, offered);
    case Take::Fewer: return fewerOf(own, offered);
    case Take::Earned: return sumOf(copies);
    case Take::TimeLeft: return timesTogether(copies);
    case Take::ThisDevice: return own;
    case Take::Offered: break;
    }
    return offered;
}

// ---- the tree ----

// A member that is not declared is merged like the record that contains it. At the top level, the backend's
// is taken.
Take takeOf(const Path& path, Take fromAbove) {
    for (const MemberLine& line : savedMembers())
        if (placeOf(line, path) == Place::Here) fromAbove = line.take;
    return fromAbove;
}

// True if the value's members must be merged one by one. False if the whole value comes from one copy.
bool isDivided(const Path& path, Take take) {
    if (take != Take::Offered && take != Take::ThisDevice) return true;
    return std::ranges::any_of(savedMembers(), [&](const MemberLine& line) {
        return line.take != take && placeOf(line, path) == Place::Below;
    });
}

Value mergeBelow(Path& path, Take fromAbove, const Copies& copies, Common kind) {
    if (kind == Common::LastKnown && !copies.common.isNothing()) {
        if (copies.own == copies.common) return copies.offered;
        if (copies.offered == copies.common) return copies.own;
    }
    const auto rule = std::ranges::find(rules(), path, &RuleOfPath::first);
    if (rule != rules().end()) return rule->second(copies);
    const Take take = takeOf(path, fromAbove);
    const auto mayHaveMembers = [](const Value& value) { return value.isObject() || value.isNothing(); };
    const bool isTree = copies.own.isObject() || copies.offered.isObject();
    if (!isDivided(path, take) || !isTree || !mayHaveMembers(copies.own) || !mayHaveMembers(copies.offered))
        return valueOf(take, copies);

    Value merged = Value::object();
    for (const Value* copy : {&copies.offered, &copies.own})
        for (const auto& [key, value] : copy->members()) {
            if (merged.has(key)) continue;
            path.push_back(key);
            merged.set(key, mergeBelow(path, take, copies[key], kind));
            path.pop_back();
        }
    return merged;
}

Value mergeApart(Take take, const Copies& copies) {
    Path nowhere{"", ""};  // matches no declared path
    return mergeBelow(nowhere, take, copies, Common::Beginning);
}

}  // namespace

Rule::Rule(std::string_view path, Merge merge) {
    rules().emplace_back(rt::StringUtil::split(path, '.'), merge);
}

Value merge(const Copies& copies, Common kind) {
    Path path;
    return mergeBelow(path, Take::Offered, copies, kind);
}

Value further(const Copies& copies) {
    return mergeApart(Take::Further, copies);
}

Value earned(const Copies& copies) {
    return mergeApart(Take::Earned, copies);
}

}  // namespace game::StateRecovery
