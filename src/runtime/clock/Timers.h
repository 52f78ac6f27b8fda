#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/core/Object.h"

#include <vector>

namespace rt {

// Timers in milliseconds. Unlike the frame clock, they go on while the game is in the background. Objects
// reach them through afterMs and everyMs.
class Timers {
public:
    explicit Timers(const TimeSource& time) : _time(time) {}
    Timers(const Timers&) = delete;

    enum class Kind { OneShot, Repeating };
    Handle start(Scope&, Kind, Milliseconds, Action);

    // Runs the earliest first; timers for the same moment run in the order of request. A repeating timer runs
    // once, however many ticks it has missed.
    void runDue();

private:
    class Timer;

    const TimeSource& _time;
    std::vector<Held<Timer>> _timers;
    std::vector<Held<Timer>> _due;
};

}  // namespace rt
