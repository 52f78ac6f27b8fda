#pragma once
#include "runtime/core/Object.h"

#include <optional>

namespace game {

// The clock by which live events run, and the quests and races that go with them. It is the device's, but for
// one case: an older game was closed over a win before that was counted. This one counts it for what ran
// then, and holds the clock at that moment meanwhile:
//
//     const EventClock::AsOf theWin(time);
class EventClock : public rt::Object {
public:
    static constexpr rt::Name NAME = "EventClock";

    static double now();  // milliseconds since 1970

    struct AsOf {
        explicit AsOf(double time);  // no later than now
        ~AsOf();
        AsOf(const AsOf&) = delete;
    };

private:
    std::optional<double> _held;
};

}  // namespace game
