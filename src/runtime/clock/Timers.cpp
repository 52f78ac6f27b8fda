#include "runtime/clock/Timers.h"

#include "runtime/Runtime.h"

namespace rt {

class Timers::Timer : public Registration {
public:
    Timer(Scope& scope, Kind kind, Milliseconds now, Milliseconds period, Action action)
        : Registration(scope), _kind(kind), _period(period), _due(now + period), _action(std::move(action)) {}

    Milliseconds due() const { return _due; }

    void fire(Milliseconds now) {
        if (_period > 0) _due += ((now - _due) / _period + 1) * _period;
        run([this] {
            if (_kind == Kind::OneShot) end();
            _action();
        });
    }

private:
    void letGo() override { _action = nullptr; }

    Kind _kind;
    Milliseconds _period, _due;
    Action _action;
};

Handle Timers::start(Scope& scope, Kind kind, Milliseconds period, Action action) {
    Timer& timer =
        scope.add<Timer>(kind, _time.sinceStart(), std::max<Milliseconds>(period, 0), std::move(action));
    _timers.emplace_back(timer);
    return timer;
}

void Timers::runDue() {
    const Milliseconds now = _time.sinceStart();
    std::erase_if(_timers, [](const Held<Timer>& timer) { return !timer.active(); });
    for (const Held<Timer>& timer : _timers) {
        if (timer->due() > now) continue;
        _due.insert(
            std::ranges::upper_bound(_due, timer->due(), {}, [](auto& other) { return other->due(); }),
            timer);
    }
    for (const Held<Timer>& timer : _due) timer->fire(now);
    _due.clear();
}

Handle Scope::afterMs(Milliseconds delay, Action action) {
    return runtime().timers().start(*this, Timers::Kind::OneShot, delay, std::move(action));
}

Handle Scope::everyMs(Milliseconds period, Action action) {
    return runtime().timers().start(*this, Timers::Kind::Repeating, period, std::move(action));
}

}  // namespace rt
