#pragma once
#include "board/model/Direction.h"
#include "runtime/touch/Touch.h"

namespace game {

// The points are in stage coordinates.
struct GestureEvent {
    static constexpr rt::Message<GestureEvent> SWIPE{"swipe"}, TAP{"tap"}, DRAG{"drag"};

    rt::Weak<rt::DisplayObject> beginTarget;
    rt::Point beginPoint, endPoint;
    Direction swipeDirection = Direction::NONE;

    rt::Point displacement() const { return endPoint - beginPoint; }
};

// Follows one touch, and recognises one kind of gesture.
class GestureRecognizer : public rt::Object {
public:
    bool isRecognized() const { return _recognized; }
    void start() { _recognized = false; }
    void stop();
    void process(const rt::Touch&, rt::EventDispatcher& audience);

protected:
    virtual void processTouchMove(GestureEvent&, rt::EventDispatcher&) {}
    virtual void processTouchEnd(GestureEvent&, rt::EventDispatcher&) {}

private:
    std::optional<GestureEvent> _gesture;  // set when a touch begins; empty after stop()
    bool _recognized = false;
};

// Reports a swipe while the finger still moves. A diagonal stroke must be longer before it is reported.
class Match3SwipeGestureRecognizer : public GestureRecognizer {
    void processTouchMove(GestureEvent&, rt::EventDispatcher&) override;
};

class TapGestureRecognizer : public GestureRecognizer {
    void processTouchEnd(GestureEvent&, rt::EventDispatcher&) override;
};

// Reports every move. Other recognizers can still claim the touch until it ends.
class DragGestureRecognizer : public GestureRecognizer {
    void processTouchMove(GestureEvent&, rt::EventDispatcher&) override;
    void processTouchEnd(GestureEvent&, rt::EventDispatcher&) override { stop(); }
};

}  // namespace game
