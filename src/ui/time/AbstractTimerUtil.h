#pragma once
#include "runtime/core/EventDispatcher.h"
#include "services/player/ITimeProvider.h"

namespace game {

const ITimeProvider& deviceTime();

// Counts down to a moment. It rests while the game is in the background, and ends with its last Ref.
class AbstractTimerUtil : public rt::EventDispatcher {
public:
    // What a game without its server offers for decades shows no time left.
    static constexpr double OUT_OF_SIGHT_SECONDS = 366 * 86'400.0;

    // Once for each end, and never for one that had already passed when it was set.
    static constexpr rt::Message<> TIMER_COMPLETE{"timerComplete"};

    // The clock outlives the countdown.
    explicit AbstractTimerUtil(rt::Milliseconds endTime, const ITimeProvider& = deviceTime(),
                               rt::Milliseconds tick = 1000);

    double timeLeft() const { return _timeLeft; }  // seconds, as of the last tick
    void setEndTime(rt::Milliseconds);
    void stop() { _ticking.end(); }  // until the game next comes to the foreground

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
