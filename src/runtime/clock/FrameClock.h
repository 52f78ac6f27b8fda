#pragma once
#include "runtime/core/Object.h"

#include <unordered_map>
#include <vector>

namespace rt {

// Sixty frames of 1/60 second must count as one second, although rounding makes their sum slightly smaller.
inline constexpr double TIME_TOLERANCE = 1e-7;

// What the frame clock advances: a delayed call, a tween, a timeline.
class Ticker : public Registration {
public:
    using Registration::Registration;

    void pause() { _paused = true; }
    void resume() { _paused = false; }
    bool paused() const { return _paused; }

protected:
    friend class FrameClock;
    virtual void advance(double seconds) = 0;

private:
    bool _paused = false;
};

// The game's own time: it moves tweens, delayed calls, clips and armatures, and stands still in the
// background. Objects use it through their functions `after`, `every`, `everyFrame` and `tween`.
class FrameClock {
public:
    FrameClock() = default;
    FrameClock(const FrameClock&) = delete;
    ~FrameClock();

    // Called once a frame by the runtime, and more often to speed the game up. What is added during a call
    // starts with the next one.
    void advance(double seconds);
    double elapsed() const { return _elapsed; }

    void pause() { _paused = true; }
    void resume() { _paused = false; }
    bool paused() const { return _paused; }

    // Calls `object.advance(seconds)` once a frame, however often it is added, until it is removed or ends.
    template <class T> void add(T& object) {
        addAnimated(object, [&object](double seconds) { object.advance(seconds); });
    }
    void remove(const Object&);
    bool contains(const Object&) const;

    void start(Ticker&);
    void track(Tween&);
    const std::vector<Held<Tween>>& tweens() const { return _tweens; }  // some may have ended
    const std::vector<Held<Ticker>>& tickers() const { return _tickers; }

private:
    void addAnimated(Object&, Function<void(double)>);

    std::vector<Held<Ticker>> _tickers;
    std::vector<Held<Tween>> _tweens;
    std::unordered_map<const Object*, Handle> _animated;
    double _elapsed = 0;
    int _depth = 0;
    bool _paused = false;
};

}  // namespace rt
