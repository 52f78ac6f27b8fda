#pragma once
#include "runtime/clock/Ease.h"
#include "runtime/clock/FrameClock.h"
#include "runtime/clock/Path.h"

#include <optional>

namespace rt {

// The numbers of a display object that a tween can move.
enum class Property { X, Y, ScaleX, ScaleY, Rotation, Alpha, Width, Height, PivotX, PivotY, SkewX, SkewY };

float propertyOf(const DisplayObject&, Property);
void setProperty(DisplayObject&, Property, float);
std::optional<Property> propertyNamed(std::string_view);  // "x", "scaleX", ...

// Moves numbers over time. `tween` makes one, which is described in the same statement:
//
//     tween(*star, 0.3).scale(1).alpha(1).ease(ease::BackOut).delay(0.15).then([this] { sparkle(); });
//
// Start values are read when the delay ends. At that moment the tween takes over its properties from older
// tweens of the same target. An older tween goes on with its other properties, or stops if none is left. A
// tween also stops when its scope or its target ends. Stopping never calls `then`. To stop or change a tween
// later, keep a `Held<Tween>` of it.
class Tween : public Ticker {
public:
    Tween(Scope&, Object& target, double seconds);

    // What moves. The target must be a display object.
    Tween& x(float end) { return to(Property::X, end); }
    Tween& y(float end) { return to(Property::Y, end); }
    Tween& position(Point end) { return x(end.x).y(end.y); }
    Tween& scale(float end) { return scale(end, end); }
    Tween& scale(float endX, float endY) { return scaleX(endX).scaleY(endY); }
    Tween& scaleX(float end) { return to(Property::ScaleX, end); }
    Tween& scaleY(float end) { return to(Property::ScaleY, end); }
    Tween& rotation(float end) { return to(Property::Rotation, end); }
    Tween& alpha(float end) { return to(Property::Alpha, end); }
    Tween& width(float end) { return to(Property::Width, end); }
    Tween& height(float end) { return to(Property::Height, end); }
    Tween& to(Property, float end);  // also sets a new end while the tween runs
    Tween& by(Property, float distance);
    Tween& from(Property, float start);  // jumps to `start` at once; without a `to`, returns to the old value
    Tween& along(Path);
    Tween& turning(float offset = 0);      // the target faces along its path, turned by `offset`
    Tween& homing(Function<Point()> end);  // `end` gives the goal in each frame; a path bends to lead there

    // These work for any target. The field must exist until the tween stops.
    Tween& number(float& field, float end);
    Tween& count(double start, double end, Function<void(double)> show);

    // When and how.
    Tween& ease(Ease);  // default: QuadOut
    Tween& delay(double seconds);
    Tween& repeat(int moreTimes);  // -1: forever
    Tween& endless() { return repeat(-1); }
    Tween& yoyo();  // every second run goes backwards
    Tween& repeatDelay(double seconds);
    Tween& startAt(double seconds);  // skips the beginning

    Tween& onStart(Action);
    Tween& onUpdate(Action);
    Tween& then(Action);  // after the last run; the tween is over by then

    const Object* target() const { return _target.get(); }
    float progress() const { return _progress; }  // of this run, before easing
    double totalSeconds() const;                  // with the delay and all repeats
    bool done() const { return _done; }           // finished; as a step of a timeline, it may run again
    void drop(Property);

private:
    friend class Timeline;
    struct Track {
        std::optional<Property> property;
        float* field = nullptr;
        float start = 0, end = 0;
        bool startGiven = false, relative = false;
        bool yielded = false;  // a later step of its timeline has taken over, for the rest of this run
    };

    void advance(double seconds) override;
    void letGo() override;
    void seek(double time);
    void begin();
    void takeOverFrom(Tween& older);
    void endIfEmptied();
    void show(float eased);
    void complete();
    void rewind();
    Track& trackOf(Property);
    DisplayObject& displayTarget() const;

    Weak<Object> _target;
    const Timeline* _timeline = nullptr;  // the timeline that it is a step of
    DisplayObject* _display;              // null if the target is another kind of object
    std::vector<Track> _tracks;
    std::optional<Path> _path;
    std::optional<float> _turningOffset;
    Function<Point()> _homing;
    Function<void(float)> _counter;
    Action _onStart, _onUpdate, _onComplete;
    Ease _ease = ease::QuadOut;
    double _seconds, _delay = 0, _repeatDelay = 0, _time = 0;
    int _repeats = 0;
    float _progress = 0;
    bool _yoyo = false, _measured = false, _begun = false, _done = false;
};

// Tweens and calls in a row, made by `timeline`:
//
//     Timeline& wink = timeline();
//     wink.append(*eye, 0.1).scaleY(0);
//     wink.append(*eye, 0.1).scaleY(1);
//     wink.wait(3).endless();
class Timeline : public Ticker {
public:
    explicit Timeline(Scope& scope) : Ticker(scope), _scope(scope) {}

    Tween& append(Object& target, double seconds);           // starts after all other steps
    Tween& alongside(Object& target, double seconds);        // starts together with the step added last
    Tween& at(double time, Object& target, double seconds);  // starts at that time of the timeline
    Timeline& wait(double seconds);
    Timeline& call(Action);

    Timeline& repeat(int moreTimes);  // -1: forever. Every run starts from the first run's values
    Timeline& endless() { return repeat(-1); }
    Timeline& then(Action);

private:
    struct Step {
        Held<Tween> tween;
        double start;
    };

    void advance(double seconds) override;
    void letGo() override;
    double length() const;
    void endSteps();

    Scope& _scope;
    std::vector<Step> _steps;
    Action _onComplete;
    double _time = 0;
    int _repeats = 0, _runsDone = 0;
};

// All tweens and timelines that run at one moment, to pause and resume as one.
class RunningTweens {
public:
    static RunningTweens gather();
    void pause();
    void resume();

private:
    std::vector<Held<Ticker>> _tickers;
};

void stopTweens(const Object& target);
void stopTweens(const Object& target, Property);
void stopAllTweens();
bool isTweening(const Object& target);

}  // namespace rt
