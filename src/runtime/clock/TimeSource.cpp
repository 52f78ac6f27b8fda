#include "runtime/clock/TimeSource.h"

#include "data/Errors.h"
#include "runtime/clock/LocalTime.h"

#include <chrono>
#include <cmath>
#include <ctime>

namespace rt {

template <class Clock> static Milliseconds read() {
    return std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now().time_since_epoch()).count();
}

static std::tm localTimeAt(Milliseconds moment) {
    const std::time_t seconds = moment / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    return local;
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
    return localTime(*this, 0, 0);
}

int TimeSource::utcOffsetMinutes() const {
    return _virtual ? _virtual->utcOffsetMinutes : int(localTimeAt(now()).tm_gmtoff / 60);
}

void TimeSource::advance(double seconds) {
    require(isVirtual(), "only a virtual clock can be advanced");
    _virtual->elapsedSeconds += seconds;
}

}  // namespace rt
