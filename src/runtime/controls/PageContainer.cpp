#include "runtime/controls/PageContainer.h"

#include "runtime/Runtime.h"
#include "runtime/clock/Tween.h"
#include "runtime/touch/Input.h"

namespace rt {

namespace {

constexpr float DRAG_THRESHOLD = 16;
constexpr float THROW_SPEED = 350;   // units a second; a faster finger turns the page, however short its way
constexpr double THROW_PAUSE = 0.1;  // if the finger rests longer before it lifts, its speed is ignored
constexpr double SNAP_SECONDS = 0.3;

}  // namespace

void PageContainer::build() {
    Container::build();
    on(*this, TOUCH, [this](const Touch& touch) { onTouch(touch); });
    on(*this, WHEEL, [this](float notches) {
        if (isVertical() && _swipeEnabled && !_scrolling)
            scrollToPage(_index + (notches < 0 ? 1 : -1), SNAP_SECONDS);
    });
}

Container& PageContainer::addPage() {
    auto& page = add<Container>();
    setPageSize(_pageSize);
    return page;
}

void PageContainer::removePages() {
    removeChildren();
    _scrolling = false;
    scrollToPage(0);
}

void PageContainer::setPageSize(Size size) {
    _pageSize = size;
    if (isVertical()) return show(_position);
    setClipRect(Rect::of(size));
    for (const Ref<DisplayObject>& page : children())
        static_cast<Container&>(*page).setClipRect(Rect::of(size));
    show(_position);
}

void PageContainer::scrollToPage(int index, double seconds) {
    _index = std::clamp(index, 0, lastIndex());
    _finger = Finger::Away;
    _motion.end();
    if (seconds <= 0) return comeToRest();
    _motion.tween(seconds)
        .count(_position, _index, [this](double position) { show(float(position)); })
        .ease(ease::QuartOut)
        .then([this] { comeToRest(); });
    beginScroll();
}

void PageContainer::setSwipeEnabled(bool enabled) {
    _swipeEnabled = enabled;
    if (!enabled && std::exchange(_finger, Finger::Away) == Finger::Dragging)
        scrollToPage(_index, SNAP_SECONDS);
}

DisplayObject* PageContainer::hitTest(Point local) {
    if (DisplayObject* child = Container::hitTest(local)) return child;
    return Rect::of(_pageSize).contains(local) ? this : nullptr;
}

void PageContainer::onTouch(const Touch& touch) {
    if (!_swipeEnabled) return;
    if (touch.phase == TouchPhase::Began && _finger != Finger::Dragging) _finger = Finger::Resting;
    if (_finger == Finger::Away) return;
    if (touch.phase == TouchPhase::Moved) drag(touch);
    if (touch.phase == TouchPhase::Ended) release(touch);
}

void PageContainer::drag(const Touch& touch) {
    const float at = along(touch.in(*this));
    if (_finger == Finger::Resting) {
        const Point way = touch.global - touch.start;
        if (std::abs(along(way)) < std::max(DRAG_THRESHOLD, std::abs(along({way.y, way.x})))) return;
        runtime().input().capture(touch.id, *this);
        _motion.end();
        _finger = Finger::Dragging;
        _grabbedAt = along(globalToLocal(touch.start));
        _grabbedPosition = _position;
        _velocity = 0;
        _lastMoveAt = touch.seconds - Runtime::FRAME_SECONDS;
        beginScroll();
    }
    const float position =
        std::clamp(_grabbedPosition - (at - _grabbedAt) / pageLength(), 0.f, float(lastIndex()));
    const double passed = std::max(touch.seconds - _lastMoveAt, Runtime::FRAME_SECONDS / 4);
    _velocity = std::lerp(_velocity, (position - _position) / float(passed), 0.6f);
    _lastMoveAt = touch.seconds;
    show(position);
}

void PageContainer::release(const Touch& touch) {
    if (std::exchange(_finger, Finger::Away) != Finger::Dragging) return;
    if (touch.cancelled) return scrollToPage(_index, SNAP_SECONDS);
    const bool thrown =
        touch.seconds - _lastMoveAt <= THROW_PAUSE && std::abs(_velocity) * pageLength() > THROW_SPEED;
    const float page = !thrown         ? std::round(_position)
                       : _velocity > 0 ? std::ceil(_position)
                                       : std::floor(_position);
    scrollToPage(int(page), SNAP_SECONDS);
}

void PageContainer::beginScroll() {
    if (!std::exchange(_scrolling, true)) send(SCROLL_START);
}

void PageContainer::comeToRest() {
    show(float(_index));
    if (std::exchange(_scrolling, false)) send(SCROLL_COMPLETE);
}

void PageContainer::show(float position) {
    _position = position;
    for (int index = 0; index < numChildren(); ++index) {
        const float offset = float(index) - position;
        const float distance = offset * pageLength();
        childAt(index).setPosition(isVertical() ? Point{0, distance} : Point{distance, 0});
        childAt(index).setVisible(std::abs(offset) < (isVertical() ? 1.5f : 1));
    }
}

}  // namespace rt
