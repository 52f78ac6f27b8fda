#pragma once
#include "runtime/core/EventDispatcher.h"
#include "services/player/ITimeProvider.h"

namespace game {

const ITimeProvider& deviceTime();

// Counts down to a moment. Ticks only in the foreground; the end does not move.
class AbstractTimerUtil : public rt::EventDispatcher {
public:
    // Without a server, the game's offers end decades ahead. Beyond this limit, the time left is not shown.
    static constexpr double OUT_OF_SIGHT_SECONDS = 366 * 86'400.0;

    // Sent when the end time is reached, but never for an end time that had already passed when it was set.
    static constexpr rt::Message<> TIMER_COMPLETE{"timerComplete"};

    // The ITimeProvider must outlive the countdown.
    explicit AbstractTimerUtil(rt::Milliseconds endTime, const ITimeProvider& = deviceTime(),
                               rt::Milliseconds tick = 1000);

    double timeLeft() const { return _timeLeft; }  // seconds, as of the last tick
    void setEndTime(rt::Milliseconds);
    void stop() { _ticking.end(); }  // no ticks until the game next comes to the foreground

protected:
    void build() override;
    virtual void onTimerUpdate() {}

private:
    void start();
    void tick();

    const ITimeProvider& _clock;
    const rt::Milliseconds _tick;
    rt::Milliseconds _endTime = 0;
    double _timeLeft = 0;
    rt::Scope _ticking{*this};
};

}  // namespace game
