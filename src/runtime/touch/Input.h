#pragma once
#include "runtime/clock/TimeSource.h"
#include "runtime/touch/Keyboard.h"
#include "runtime/touch/Touch.h"

#include <vector>

namespace rt {

inline constexpr Message<Point> LOCKED_PRESS{"lockedPress"};  // on the stage: a press that a lock swallowed

// Delivers touches and keys, from the window or from a test, to the objects that they are meant for. Points
// are on the stage.
class Input {
public:
    explicit Input(Stage& stage) : _stage(stage) {}
    Input(const Input&) = delete;

    void press(Point, int finger = 0);
    void move(Point, int finger = 0);  // hovers if that finger is not down
    void release(Point, int finger = 0);
    void leave();  // the pointer left the window
    void wheel(Point, float notches);
    void cancelTouches();
    bool pointsAtButton() const;  // true over an object that shows the hand cursor

    struct Tap {
        Point at;
        Milliseconds when;  // since the runtime started
    };
    const std::optional<Tap>& lastTap() const { return _lastTap; }

    // For a scroller that finds it is being dragged: the object that had the touch gets a cancelled Ended,
    // and from then on the touch belongs to `owner`.
    void capture(int finger, DisplayObject& owner);

    bool keyDown(KeyPress);  // true: a listener consumed it
    void keyUp(KeyPress);
    void type(const std::string& text);
    DisplayObject* focus() const { return _focus.get(); }
    void setFocus(DisplayObject* object) { _focus = object; }

    Handle lock(Scope&);  // objects use their function lockInput
    // Locks have no effect while that scope lasts. For overlays that are not a part of the game.
    void overruleLocks(Scope&);
    bool locked() const;
    void update();  // once a frame

private:
    struct Finger {
        Touch touch;
        double beganAt = 0;
        std::vector<Weak<DisplayObject>> chain;  // the target, then its ancestors
    };

    Finger* fingerWith(int id);
    void bind(Finger&, DisplayObject& target);
    void finish(int id, Point, bool cancelled);
    void hover(Point, DisplayObject* target);
    void moveHoverTo(Point, DisplayObject* target);
    DisplayObject* objectAt(Point) const;
    Ref<DisplayObject> receiverOf(const Finger&) const;
    Ref<DisplayObject> keyReceiver() const;
    double now() const;

    Stage& _stage;
    std::vector<Finger> _fingers;
    std::optional<Tap> _lastTap;
    Weak<DisplayObject> _hovered, _focus;
    std::optional<Point> _pointer;  // none while it is outside the window
    std::vector<Handle> _locks;
    Handle _overruled;
};

}  // namespace rt
