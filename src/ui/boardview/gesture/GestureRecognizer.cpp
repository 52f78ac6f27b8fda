#include "ui/boardview/gesture/GestureRecognizer.h"

namespace game {
namespace {

constexpr float SWIPE_MIN_DISTANCE = 5, AMBIGUOUS_SWIPE_MIN_DISTANCE = 50, TAP_MAX_DISTANCE = 50;

Direction directionOf(rt::Point stroke) {
    if (std::abs(stroke.y) > std::abs(stroke.x)) return stroke.y > 0 ? Direction::S : Direction::N;
    return stroke.x > 0 ? Direction::E : Direction::W;
}

}  // namespace

void GestureRecognizer::stop() {
    _recognized = true;
    _gesture.reset();
}

void GestureRecognizer::process(const rt::Touch& touch, rt::EventDispatcher& audience) {
    if (_recognized) return;
    if (touch.phase == rt::TouchPhase::Began) _gesture = {touch.target, touch.global, touch.global};
    if (!_gesture) return;
    if (touch.cancelled) return stop();

    GestureEvent gesture = *_gesture;
    gesture.endPoint = touch.global;
    if (touch.phase == rt::TouchPhase::Moved) processTouchMove(gesture, audience);
    if (touch.phase == rt::TouchPhase::Ended) processTouchEnd(gesture, audience);
}

void Match3SwipeGestureRecognizer::processTouchMove(GestureEvent& gesture, rt::EventDispatcher& audience) {
    const rt::Point stroke = gesture.displacement();
    const float across = std::abs(stroke.x), down = std::abs(stroke.y);
    const bool ambiguous = across < 2 * down && down < 2 * across;
    if (stroke.length() <= (ambiguous ? AMBIGUOUS_SWIPE_MIN_DISTANCE : SWIPE_MIN_DISTANCE)) return;
    stop();
    gesture.swipeDirection = directionOf(stroke);
    audience.send(GestureEvent::SWIPE, gesture);
}

void TapGestureRecognizer::processTouchEnd(GestureEvent& gesture, rt::EventDispatcher& audience) {
    const rt::Point stroke = gesture.displacement();
    if (std::abs(stroke.x) >= TAP_MAX_DISTANCE || std::abs(stroke.y) >= TAP_MAX_DISTANCE) return;
    stop();
    audience.send(GestureEvent::TAP, gesture);
}

void DragGestureRecognizer::processTouchMove(GestureEvent& gesture, rt::EventDispatcher& audience) {
    audience.send(GestureEvent::DRAG, gesture);
}

}  // namespace game
