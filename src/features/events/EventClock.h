#pragma once
#include "runtime/core/Object.h"

#include <optional>

namespace game {

struct EventDef;

// The clock for live events, and for the quests and races that belong to them. It is the device's clock, with
// one exception: a win that an older version did not count is counted late, for the events that were running
// at that time. Meanwhile the clock shows the time of the win:
//
//     const EventClock::AsOf theWin(time);
class EventClock : public rt::Object {
public:
    static constexpr rt::Name NAME = "EventClock";

    static double now();                  // milliseconds since 1970
    static bool isOver(const EventDef&);  // do not rely on `expired`, which may be set a second late

    struct AsOf {
        explicit AsOf(double time);  // a time in the future counts as now
        ~AsOf();
        AsOf(const AsOf&) = delete;
    };

private:
    std::optional<double> _held;
};

}  // namespace game
