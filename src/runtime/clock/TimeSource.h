#pragma once
#include <cstdint>
#include <optional>

namespace rt {

using Milliseconds = std::int64_t;

// What time it is: by the machine's clocks, or by a virtual clock that moves only when it is told to.
class TimeSource {
public:
    TimeSource();
    explicit TimeSource(Milliseconds virtualNow, int utcOffsetMinutes = 0);

    Milliseconds now() const;         // since 1970; the player can set it back
    Milliseconds sinceStart() const;  // never runs backwards
    Milliseconds localMidnight() const;
    int utcOffsetMinutes() const;  // east is positive

    bool isVirtual() const { return _virtual.has_value(); }
    void advance(double seconds);  // needs a virtual clock

private:
    struct Virtual {
        Milliseconds start;
        int utcOffsetMinutes;
        double elapsedSeconds = 0;
    };
    std::optional<Virtual> _virtual;
    Milliseconds _steadyStart = 0;
};

// These read the clock of the running game.
Milliseconds now();
Milliseconds sinceStart();

}  // namespace rt
