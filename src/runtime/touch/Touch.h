#pragma once
#include "runtime/display/DisplayObject.h"

namespace rt {

// Left: the hovering pointer went from this object to another, or out of the window.
enum class TouchPhase { Hover, Began, Moved, Ended, Left };

// One finger, or the mouse. From Began to Ended it stays with the object that it began on; if that leaves the
// stage meanwhile, its nearest former ancestor gets the rest of the touch.
struct Touch {
    int id = 0;
    TouchPhase phase = TouchPhase::Hover;
    bool cancelled = false;           // with Ended: interrupted, for example by a lock or `Input::capture`
    bool strayed = false;             // the finger has moved too far for a tap
    Point global, previous, start;    // on the stage
    double seconds = 0;               // since it began
    DisplayObject* target = nullptr;  // valid only while the message is delivered

    bool isOn(const DisplayObject& object) const { return target && target->isWithin(object); }
    Point in(const DisplayObject& space) const { return space.globalToLocal(global); }
};

// TOUCH and TAPPED bubble from the target of the touch, WHEEL from the object under the pointer.
inline constexpr Message<Touch> TOUCH{"touch"};
inline constexpr Message<Touch> TAPPED{"tapped"};  // sent after Ended, if the finger has not strayed
inline constexpr Message<float> WHEEL{"wheel"};    // notches; positive is away from the player

}  // namespace rt
