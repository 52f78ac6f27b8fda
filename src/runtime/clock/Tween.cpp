#include "runtime/clock/Tween.h"

#include "runtime/Runtime.h"
#include "runtime/display/DisplayObject.h"

#include <limits>

namespace rt {
namespace {

struct Accessor {
    std::string_view name;
    float (DisplayObject::*get)() const;
    void (DisplayObject::*set)(float);
};

// Indexed by Property.
constexpr Accessor ACCESSORS[] = {
    {"x", &DisplayObject::x, &DisplayObject::setX},
    {"y", &DisplayObject::y, &DisplayObject::setY},
    {"scaleX", &DisplayObject::scaleX, &DisplayObject::setScaleX},
    {"scaleY", &DisplayObject::scaleY, &DisplayObject::setScaleY},
    {"rotation", &DisplayObject::rotation, &DisplayObject::setRotation},
    {"alpha", &DisplayObject::alpha, &DisplayObject::setAlpha},
    {"width", &DisplayObject::width, &DisplayObject::setWidth},
    {"height", &DisplayObject::height, &DisplayObject::setHeight},
    {"pivotX", &DisplayObject::pivotX, &DisplayObject::setPivotX},
    {"pivotY", &DisplayObject::pivotY, &DisplayObject::setPivotY},
    {"skewX", &DisplayObject::skewX, &DisplayObject::setSkewX},
    {"skewY", &DisplayObject::skewY, &DisplayObject::setSkewY},
};

// Loops by index, because the list may grow meanwhile. If `visit` ends a tween, the tween's callbacks are
// destroyed. A Reply that is destroyed with them calls its receiver, which may start another tween.
template <class F> void forEachTweenOf(const Object& target, F visit) {
    const auto& tweens = runtime().clock().tweens();
    for (std::size_t i = 0, count = tweens.size(); i < count; ++i)
        if (tweens[i].active() && tweens[i]->target() == &target) visit(*tweens[i]);
}

}  // namespace

float propertyOf(const DisplayObject& object, Property property) {
    return (object.*ACCESSORS[int(property)].get)();
}

void setProperty(DisplayObject& object, Property property, float value) {
    (object.*ACCESSORS[int(property)].set)(value);
}

std::optional<Property> propertyNamed(std::string_view name) {
    const auto found = std::ranges::find(ACCESSORS, name, &Accessor::name);
    if (found == std::end(ACCESSORS)) return std::nullopt;
    return Property(found - ACCESSORS);
}

// ---- describing a tween ----

Tween::Tween(Scope& scope, Object& target, double seconds)
    : Ticker(scope), _target(target), _display(dynamic_cast<DisplayObject*>(&target)),
      _seconds(std::max(seconds, 0.0)) {
    runtime().clock().track(*this);
}

DisplayObject& Tween::displayTarget() const {
    require(_display, "only a display object has properties to tween");
    return *_display;
}

Tween::Track& Tween::trackOf(Property property) {
    const auto found = std::ranges::find(_tracks, property, &Track::property);
    if (found != _tracks.end()) return *found;
    const float now = _target ? propertyOf(displayTarget(), property) : 0;
    return _tracks.emplace_back(Track{.property = property, .start = now, .end = now});
}

Tween& Tween::to(Property property, float end) {
    Track& track = trackOf(property);
    track.end = end;
    track.relative = false;
    return *this;
}

Tween& Tween::by(Property property, float distance) {
    Track& track = trackOf(property);
    track.end = _measured ? track.start + distance : distance;
    track.relative = !_measured;
    return *this;
}

Tween& Tween::from(Property property, float start) {
    Track& track = trackOf(property);
    track.start = start;
    track.startGiven = true;
    if (_target) setProperty(displayTarget(), property, start);
    return *this;
}

Tween& Tween::along(Path path) {
    position(path.end());
    _path = std::move(path);
    return *this;
}

Tween& Tween::turning(float offset) {
    _turningOffset = offset;
    return *this;
}

Tween& Tween::homing(Function<Point()> end) {
    _homing = std::move(end);
    return position({});
}

Tween& Tween::number(float& field, float end) {
    _tracks.push_back({.field = &field, .end = end});
    return *this;
}

Tween& Tween::count(double start, double end, Function<void(double)> show) {
    _counter = [start, end, show = std::move(show)](float eased) {
        show(std::lerp(start, end, double(eased)));
    };
    return *this;
}

Tween& Tween::ease(Ease ease) {
    _ease = ease;
    return *this;
}

Tween& Tween::delay(double seconds) {
    _delay = std::max(seconds, 0.0);
    return *this;
}

Tween& Tween::repeat(int moreTimes) {
    _repeats = moreTimes;
    return *this;
}

Tween& Tween::yoyo() {
    _yoyo = true;
    return *this;
}

Tween& Tween::repeatDelay(double seconds) {
    _repeatDelay = std::max(seconds, 0.0);
    return *this;
}

Tween& Tween::startAt(double seconds) {
    _time = seconds;
    return *this;
}

Tween& Tween::onStart(Action action) {
    _onStart = std::move(action);
    return *this;
}

Tween& Tween::onUpdate(Action action) {
    _onUpdate = std::move(action);
    return *this;
}

Tween& Tween::then(Action action) {
    _onComplete = std::move(action);
    return *this;
}

double Tween::totalSeconds() const {
    if (_repeats < 0) return std::numeric_limits<double>::infinity();
    return _delay + _seconds * (_repeats + 1) + _repeatDelay * _repeats;
}

// ---- running a tween ----

void Tween::advance(double seconds) {
    _time += seconds;
    seek(_time);
}

void Tween::seek(double time) {
    if (ended() || _done) return;
    if (!_target) return end();
    if (time < _delay - TIME_TOLERANCE) return;

    run([&] {
        const Ref<Object> target = _target.lock();
        if (!_begun) begin();
        if (ended()) return;

        const bool over = time >= totalSeconds() - TIME_TOLERANCE;
        const double period = std::max(_seconds + _repeatDelay, TIME_TOLERANCE);
        const double running = std::max(time - _delay, 0.0);
        const long run = over ? _repeats : long(running / period);
        _progress =
            over || _seconds == 0 ? 1 : float(std::min((running - double(run) * period) / _seconds, 1.0));
        show(_ease(_yoyo && run % 2 ? 1 - _progress : _progress));

        if (_onUpdate && !ended()) _onUpdate();
        if (over && !ended()) complete();
    });
}

void Tween::begin() {
    _begun = true;
    if (!std::exchange(_measured, true)) {
        for (Track& track : _tracks) {
            if (!track.startGiven)
                track.start = track.field ? *track.field : propertyOf(*_display, *track.property);
            if (std::exchange(track.relative, false)) track.end += track.start;
        }
    }
    if (!_tracks.empty()) forEachTweenOf(*target(), [this](Tween& other) { takeOverFrom(other); });
    if (_onStart) _onStart();
}

void Tween::takeOverFrom(Tween& older) {
    if (&older == this || !older._begun || older._done) return;
    const auto wanted = [this](const Track& theirs) {
        return std::ranges::any_of(_tracks, [&](const Track& ours) {
            return ours.property == theirs.property && ours.field == theirs.field;
        });
    };
    if (_timeline && _timeline == older._timeline) {
        for (Track& track : older._tracks) track.yielded |= wanted(track);
    } else if (std::erase_if(older._tracks, wanted)) {
        older.endIfEmptied();
    }
}

void Tween::drop(Property property) {
    if (std::erase_if(_tracks, [&](const Track& track) { return track.property == property; }))
        endIfEmptied();
}

void Tween::endIfEmptied() {
    if (_tracks.empty() && !_counter) end();
}

void Tween::show(float eased) {
    const std::optional<Point> home = _homing ? std::optional(_homing()) : std::nullopt;
    Point onPath;
    if (_path) onPath = _path->at(eased) + (home ? (*home - _path->end()) * eased : Point{});

    for (std::size_t i = 0; i < _tracks.size(); ++i) {
        const Track& track = _tracks[i];
        if (track.yielded) continue;
        float value = std::lerp(track.start, track.end, eased);
        if (track.property == Property::X || track.property == Property::Y) {
            const auto axis = track.property == Property::X ? &Point::x : &Point::y;
            if (_path)
                value = onPath.*axis;
            else if (home)
                value = std::lerp(track.start, (*home).*axis, eased);
        }
        if (track.field)
            *track.field = value;
        else
            setProperty(*_display, *track.property, value);
    }
    if (_path && _turningOffset) _display->setRotation(_path->angleAt(eased) + *_turningOffset);
    if (_counter) _counter(eased);
}

void Tween::complete() {
    _done = true;
    if (!_timeline) end();
    if (_onComplete) _onComplete();
}

void Tween::rewind() {
    _begun = _done = false;
    for (Track& track : _tracks) track.yielded = false;
}

void Tween::letGo() {
    _homing = nullptr;
    _counter = nullptr;
    for (Action* action : {&_onStart, &_onUpdate, &_onComplete}) *action = nullptr;
}

// ---- Timeline ----

Tween& Timeline::append(Object& target, double seconds) {
    return at(length(), target, seconds);
}

Tween& Timeline::alongside(Object& target, double seconds) {
    return at(_steps.empty() ? 0 : _steps.back().start, target, seconds);
}

Tween& Timeline::at(double time, Object& target, double seconds) {
    require(!ended(), "a timeline that has ended takes no more steps");
    Tween& tween = _scope.add<Tween>(target, seconds);
    tween._timeline = this;
    _steps.push_back({tween, time});
    return tween;
}

Timeline& Timeline::wait(double seconds) {
    append(_scope.owner(), seconds);
    return *this;
}

Timeline& Timeline::call(Action action) {
    append(_scope.owner(), 0).then(std::move(action));
    return *this;
}

Timeline& Timeline::repeat(int moreTimes) {
    _repeats = moreTimes;
    return *this;
}

Timeline& Timeline::then(Action action) {
    _onComplete = std::move(action);
    return *this;
}

double Timeline::length() const {
    double length = 0;
    for (const Step& step : _steps) length = std::max(length, step.start + step.tween->totalSeconds());
    return length;
}

void Timeline::advance(double seconds) {
    const auto stopped = [](const Step& step) { return !step.tween.active(); };
    if (!_steps.empty() && std::ranges::all_of(_steps, stopped)) return end();

    run([&] {
        _time += seconds;
        for (std::size_t i = 0; i < _steps.size() && !ended() && !paused(); ++i)
            _steps[i].tween->seek(_time - _steps[i].start);
        const double whole = length();
        if (ended() || paused() || _time < whole - TIME_TOLERANCE) return;

        if (_repeats < 0 || _runsDone++ < _repeats) {
            _time = whole > 0 ? std::fmod(std::max(_time - whole, 0.0), whole) : 0;
            for (const Step& step : _steps) step.tween->rewind();
            return;
        }
        end();
        endSteps();
        if (_onComplete) _onComplete();
    });
}

void Timeline::endSteps() {
    for (const Step& step : _steps) step.tween->end();
}

void Timeline::letGo() {
    endSteps();
    _onComplete = nullptr;
}

// ---- all tweens ----

RunningTweens RunningTweens::gather() {
    RunningTweens running;
    for (const Held<Ticker>& ticker : runtime().clock().tickers()) {
        const bool moves = dynamic_cast<Tween*>(&*ticker) || dynamic_cast<Timeline*>(&*ticker);
        if (moves && ticker.active() && !ticker->paused()) running._tickers.push_back(ticker);
    }
    return running;
}

void RunningTweens::pause() {
    for (const auto& ticker : _tickers) ticker->pause();
}

void RunningTweens::resume() {
    for (const auto& ticker : _tickers) ticker->resume();
}

void stopTweens(const Object& target) {
    forEachTweenOf(target, [](Tween& tween) { tween.end(); });
}

void stopTweens(const Object& target, Property property) {
    forEachTweenOf(target, [&](Tween& tween) { tween.drop(property); });
}

void stopAllTweens() {
    for (const auto& tween : std::vector(runtime().clock().tweens())) tween->end();
}

bool isTweening(const Object& target) {
    bool any = false;
    forEachTweenOf(target, [&](Tween& tween) { any |= !tween.done(); });
    return any;
}

Tween& Scope::tween(Object& target, double seconds) {
    Tween& tween = add<Tween>(target, seconds);
    runtime().clock().start(tween);
    return tween;
}

Tween& Scope::tween(double seconds) {
    return tween(_owner, seconds);
}

Timeline& Scope::timeline() {
    Timeline& timeline = add<Timeline>();
    runtime().clock().start(timeline);
    return timeline;
}

}  // namespace rt
