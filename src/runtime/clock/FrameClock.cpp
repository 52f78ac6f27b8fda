#include "runtime/clock/FrameClock.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"

namespace rt {
namespace {

class DelayedCall : public Ticker {
public:
    DelayedCall(Scope& scope, double period, int times, Action action)
        : Ticker(scope), _period(period), _wait(period), _timesLeft(times), _action(std::move(action)) {}

private:
    void advance(double seconds) override {
        _wait -= seconds;
        while (_wait < TIME_TOLERANCE && !ended()) {
            _wait += _period;
            run([this] {
                if (_timesLeft > 0 && --_timesLeft == 0) end();
                _action();
            });
            if (_period <= 0) return;
        }
    }
    void letGo() override { _action = nullptr; }

    double _period, _wait;
    int _timesLeft;
    Action _action;
};

class FrameCall : public Ticker {
public:
    FrameCall(Scope& scope, Function<void(double)> step) : Ticker(scope), _step(std::move(step)) {}

private:
    void advance(double seconds) override {
        run([&] { _step(seconds); });
    }
    void letGo() override { _step = nullptr; }

    Function<void(double)> _step;
};

Handle started(Ticker& ticker) {
    runtime().clock().start(ticker);
    return ticker;
}

}  // namespace

FrameClock::~FrameClock() = default;

void FrameClock::advance(double seconds) {
    if (_paused) return;
    _elapsed += seconds;
    ++_depth;
    for (std::size_t i = 0, count = _tickers.size(); i < count; ++i) {
        Ticker& ticker = *_tickers[i];
        if (!ticker.ended() && !ticker.paused()) ticker.advance(seconds);
    }
    if (--_depth > 0) return;

    const auto over = [](const auto& held) { return !held.active(); };
    std::erase_if(_tickers, over);
    std::erase_if(_tweens, over);
    std::erase_if(_animated, [](const auto& entry) { return !entry.second.active(); });
}

void FrameClock::addAnimated(Object& object, Function<void(double)> step) {
    if (!contains(object)) _animated[&object] = object.everyFrame(std::move(step));
}

void FrameClock::remove(const Object& object) {
    if (contains(object)) _animated[&object].cancel();
}

bool FrameClock::contains(const Object& object) const {
    const auto found = _animated.find(&object);
    return found != _animated.end() && found->second.active();
}

void FrameClock::start(Ticker& ticker) {
    _tickers.emplace_back(ticker);
}

void FrameClock::track(Tween& tween) {
    _tweens.emplace_back(tween);
}

Handle Scope::after(double seconds, Action action) {
    return every(seconds, std::move(action), 1);
}

Handle Scope::every(double seconds, Action action, int times) {
    return started(add<DelayedCall>(seconds, times, std::move(action)));
}

Handle Scope::everyFrame(Function<void(double)> step) {
    return started(add<FrameCall>(std::move(step)));
}

}  // namespace rt
