#include "BadServer.h"

namespace journey {

using rt::Value;

void BadServer::beginADay() {
    constexpr double SHARE_OF_MISDEEDS = 0.2;
    constexpr int LONGEST_ABSENCE = 3;
    _misdeeds = 0;
    _misbehaved = true;
    _daysAway = _daysAway > 0 ? _daysAway - 1 : _fate.chance(0.2) ? 1 + _fate.below(LONGEST_ABSENCE) : 0;
    isAway() ? _server.down() : _server.up();
    _server.misbehave([this]() -> std::optional<test::Trouble> {
        if (!_fate.chance(SHARE_OF_MISDEEDS)) return std::nullopt;
        ++_misdeeds;
        return misdeed();
    });
}

void BadServer::behave() {
    _daysAway = _misdeeds = 0;
    _server.up();
    _server.misbehave(nullptr);
}

test::Trouble BadServer::misdeed() {
    const test::Lie lie{[this](const Value& reply) { return lieAbout(reply); }};
    const test::Trouble all[] = {test::Late{20'000},
                                 test::Silent{},
                                 test::AnswerLost{},
                                 test::Twice{},
                                 test::Stale{},
                                 test::Status{500},
                                 test::Garbled{"{}"},
                                 test::Garbled{"[7"},
                                 test::ForSomebodyElse{},
                                 lie,
                                 lie,
                                 lie,
                                 lie};
    return _fate.pick(all);
}

Value BadServer::lieAbout(const Value& truth) {
    Value lie = twist(truth);
    if (const Value& configuration = truth["_"]["c"]; !configuration.isAbsent())
        lie.set({"_", "c"}, configuration);
    return lie;
}

// Changes the response in one place: a value is missing, repeated or wrong.
Value BadServer::twist(const Value& truth) {
    constexpr double DAY = 86'400;
    Value lie = truth;
    if (_fate.chance(0.1)) return _fate.chance(0.5) ? Value(7) : Value::object({{"seven", 7}});
    if (truth.isObject() && !truth.empty()) {
        const Value::Member& part = _fate.pick(truth.members());
        return lie.set(part.key, _fate.chance(0.2) ? Value() : twist(part.value));
    }
    if (truth.isArray() && !truth.empty()) {
        const std::size_t place = std::size_t(_fate.below(int(truth.size())));
        if (_fate.chance(0.3)) return lie.add(truth[place]);
        if (_fate.chance(0.3)) return lie.truncate(place), lie;
        return lie.setElement(place, twist(truth[place]));
    }
    if (truth.isBool()) return !truth.toBool();
    if (truth.isText()) return _fate.chance(0.5) ? "" : "somebody else's";
    if (!truth.isNumber()) return _fate.below(2);
    const double number = truth.toDouble();
    const double others[] = {
        0, -number, number + 1, number * 1000, number + 3 * DAY, number - 3 * DAY, number + DAY * 1000};
    return _fate.pick(others);
}

}  // namespace journey
