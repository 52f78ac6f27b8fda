#include "ui/time/AbstractTimerUtil.h"

#include "runtime/clock/TimeSource.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"

namespace game {

const ITimeProvider& deviceTime() {
    struct DeviceTime final : ITimeProvider {
        rt::Milliseconds getTime() const override { return rt::now(); }
    };
    static const DeviceTime CLOCK;
    return CLOCK;
}

AbstractTimerUtil::AbstractTimerUtil(rt::Milliseconds endTime, const ITimeProvider& clock,
                                     rt::Milliseconds tick)
    : _clock(clock), _tick(tick) {
    setEndTime(endTime);
}

void AbstractTimerUtil::build() {
    EventDispatcher::build();
    on(bus(), NotificationType::ACTIVATE, [this] { start(); });
    on(bus(), NotificationType::DEACTIVATE, [this] { stop(); });
    start();
}

void AbstractTimerUtil::setEndTime(rt::Milliseconds endTime) {
    _endTime = endTime;
    _timeLeft = double(endTime - _clock.getTime()) / 1000;
}

void AbstractTimerUtil::start() {
    _ticking.end();
    _ticking.everyMs(_tick, [this] { tick(); });
}

void AbstractTimerUtil::tick() {
    if (_timeLeft > 0) {
        setEndTime(_endTime);
        if (_timeLeft <= 0) send(TIMER_COMPLETE);
    }
    onTimerUpdate();
}

}  // namespace game
