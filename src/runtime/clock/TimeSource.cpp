#include "runtime/clock/TimeSource.h"

#include "data/Errors.h"

#include <chrono>
#include <cmath>
#include <ctime>

namespace rt {

template <class Clock> static Milliseconds read() {
    return std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now().time_since_epoch()).count();
}

TimeSource::TimeSource() : _steadyStart(read<std::chrono::steady_clock>()) {}

TimeSource::TimeSource(Milliseconds virtualNow, int utcOffsetMinutes)
    : _virtual(Virtual{virtualNow, utcOffsetMinutes}) {}

Milliseconds TimeSource::now() const {
    return _virtual ? _virtual->start + sinceStart() : read<std::chrono::system_clock>();
}

Milliseconds TimeSource::sinceStart() const {
    if (_virtual) return std::llround(_virtual->elapsedSeconds * 1000);
    return read<std::chrono::steady_clock>() - _steadyStart;
}

Milliseconds TimeSource::localMidnight() const {
    constexpr Milliseconds DAY = 24 * 60 * 60 * 1000;
    const Milliseconds moment = now();
    return moment - (moment + Milliseconds(utcOffsetMinutes()) * 60'000) % DAY;
}

int TimeSource::utcOffsetMinutes() const {
    if (_virtual) return _virtual->utcOffsetMinutes;
    const std::time_t seconds = now() / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    return int(local.tm_gmtoff / 60);
}

void TimeSource::advance(double seconds) {
    require(isVirtual(), "only a virtual clock can be advanced");
    _virtual->elapsedSeconds += seconds;
}

void TimeSource::setNow(Milliseconds moment) {
    require(isVirtual(), "only a virtual clock can be set");
    _virtual->start = moment - sinceStart();
}

}  // namespace rt
