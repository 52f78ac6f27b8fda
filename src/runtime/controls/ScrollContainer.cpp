#include "runtime/controls/ScrollContainer.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/controls/Theme.h"
#include "runtime/touch/Input.h"

namespace rt {

namespace {

constexpr float DRAG_THRESHOLD = 12;
constexpr float OVERPULL_SHARE = 0.35f;  // the share of a drag that moves the content beyond an end
constexpr double THROW_PAUSE = 0.1;      // a finger that rests longer before it lifts starts no glide
constexpr float FRICTION = 2.5f;         // each second divides the speed by e to this power
constexpr float EDGE_FRICTION = 24, EDGE_SPRING = 12;
constexpr float REST_SPEED = 8;
// A touch stops the content. It presses no button if the content was faster than BLUR_SPEED, or had more than
// NEARLY_THERE left to go.
constexpr float BLUR_SPEED = 100, NEARLY_THERE = 40;
constexpr float WHEEL_STEP = 90;
constexpr double WHEEL_SECONDS = 0.12;
constexpr float BAR_THICKNESS = 10, SHORTEST_BAR = 32;
constexpr double BAR_LINGER = 0.5, BAR_FADE = 0.3;

struct Axis {
    float position, velocity;
};

Axis glided(Axis axis, float max, float seconds) {
    axis.position += axis.velocity * seconds;
    const float edge = std::clamp(axis.position, 0.f, max);
    const float beyond = axis.position - edge;
    axis.velocity *= std::exp(-(beyond == 0 ? FRICTION : EDGE_FRICTION) * seconds);
    if (std::abs(axis.velocity) < REST_SPEED) axis.velocity = 0;
    const float stillBeyond = beyond * std::exp(-EDGE_SPRING * seconds);
    axis.position = std::abs(stillBeyond) < 0.5f && axis.velocity == 0 ? edge : edge + stillBeyond;
    return axis;
}

}  // namespace

void ScrollContainer::build() {
    Control::build();
    _bar = &addChild(Theme::current().makeSkin(Skin::ScrollThumb));
    _bar->setTouchable(false);
    _bar->setAlpha(0);
    on(*this, TOUCH, [this](const Touch& touch) { onTouch(touch); });
    on(*this, WHEEL, [this](float notches, Event& event) {
        if (_max == Point{} || !enabled() || !_options.byHand) return;
        event.stop();
        const float way = notches * WHEEL_STEP;
        const Point from = _destination.value_or(_position);  // several quick turns of the wheel add up
        scrollTo(from - (_max.y > 0 ? Point{0, way} : Point{way, 0}), WHEEL_SECONDS);
    });
}

void ScrollContainer::setOptions(Options options) {
    _options = options;
    invalidate();
}

Point ScrollContainer::maxScrollPosition() {
    validate();
    return _max;
}

void ScrollContainer::arrange(Size box) {
    const Size wanted = _content->contentSize(box.width);
    _max = {_options.horizontal ? std::max(0.f, wanted.width - box.width) : 0,
            _options.vertical ? std::max(0.f, wanted.height - box.height) : 0};
    _content->setSize(box.width + _max.x, box.height + _max.y);
    setClipRect(Rect::of(box));
    if (_finger == Finger::Away && _velocity == Point{}) show(clamped(_position));
}

void ScrollContainer::scrollTo(Point position, double seconds) {
    validate();
    halt();
    const Point from = _position, to = clamped(position);
    if (seconds <= 0) return show(to);
    _destination = to;
    _motion.tween(seconds)
        .count(0, 1, [this, from, to](double share) { show(lerp(from, to, float(share))); })
        .then([this] { _destination.reset(); });
}

void ScrollContainer::halt() {
    _motion.end();
    _velocity = {};
    _destination.reset();
}

bool ScrollContainer::isRunning() const {
    const Point rest = _destination.value_or(clamped(_position));
    return _velocity.length() > BLUR_SPEED || (rest - _position).length() > NEARLY_THERE;
}

void ScrollContainer::onTouch(const Touch& touch) {
    if (!enabled() || !_options.byHand) return;
    if (touch.phase == TouchPhase::Began) {
        const bool wasRunning = isRunning();
        halt();
        _finger = Finger::Resting;
        _grabbedAt = touch.in(*this);
        if (wasRunning) runtime().input().capture(touch.id, *this);
    } else if (touch.phase == TouchPhase::Moved && _finger != Finger::Away) {
        drag(touch);
    } else if (touch.phase == TouchPhase::Ended && _finger != Finger::Away) {
        _finger = Finger::Away;
        if (_destination) return;  // a tapped button has just called scrollTo
        if (touch.cancelled || touch.seconds - _lastMoveAt > THROW_PAUSE) _velocity = {};
        _motion.everyFrame([this](double seconds) { glide(seconds); });
    }
}

void ScrollContainer::drag(const Touch& touch) {
    if (_finger == Finger::Resting) {
        if (alongFreeAxes(touch.in(*this) - _grabbedAt).length() < DRAG_THRESHOLD) return;
        runtime().input().capture(touch.id, *this);
        _finger = Finger::Dragging;
        _grabbedPosition = _position;
        _lastMoveAt = touch.seconds - Runtime::FRAME_SECONDS;
    }
    const Point pulled = _grabbedPosition - alongFreeAxes(touch.in(*this) - _grabbedAt);
    const Point inside = clamped(pulled);
    const Point position = _options.elasticEdges ? lerp(inside, pulled, OVERPULL_SHARE) : inside;
    const double passed = std::max(touch.seconds - _lastMoveAt, Runtime::FRAME_SECONDS / 4);
    _velocity = lerp(_velocity, (position - _position) * float(1 / passed), 0.6f);
    _lastMoveAt = touch.seconds;
    show(position);
}

void ScrollContainer::glide(double seconds) {
    const Axis x = glided({_position.x, _velocity.x}, _max.x, float(seconds));
    const Axis y = glided({_position.y, _velocity.y}, _max.y, float(seconds));
    _velocity = {x.velocity, y.velocity};
    const Point position{x.position, y.position};
    show(_options.elasticEdges ? position : clamped(position));
    if (_velocity == Point{} && _position == clamped(_position)) _motion.end();
}

void ScrollContainer::show(Point position) {
    if (std::exchange(_position, position) == position) return;
    _content->setPosition(position * -1);
    if (_options.scrollBar && _max != Point{}) placeBar();
    send(SCROLL);
}

void ScrollContainer::placeBar() {
    const Size size = box();
    const bool upright = _max.y > 0;
    const float window = upright ? size.height : size.width;
    const float max = upright ? _max.y : _max.x;
    const float length = std::max(SHORTEST_BAR, window * window / (window + max));
    const float offset = (window - length) * (upright ? clamped(_position).y : clamped(_position).x) / max;
    _bar->setRotation(0);
    _bar->setSize(BAR_THICKNESS, length);
    _bar->setRotation(upright ? 0 : -PI / 2);
    _bar->setPosition(upright ? Point{size.width - BAR_THICKNESS, offset} : Point{offset, size.height});
    stopTweens(*_bar);
    _bar->setAlpha(1);
    tween(*_bar, BAR_FADE).alpha(0).delay(BAR_LINGER);
}

Point ScrollContainer::clamped(Point position) const {
    return {std::clamp(position.x, 0.f, _max.x), std::clamp(position.y, 0.f, _max.y)};
}

Point ScrollContainer::alongFreeAxes(Point way) const {
    return {_max.x > 0 ? way.x : 0, _max.y > 0 ? way.y : 0};
}

}  // namespace rt
