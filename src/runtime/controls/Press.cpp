#include "runtime/controls/Press.h"

#include "runtime/display/Container.h"

namespace rt {

// A finger may still rest on a button when it is hidden, or when the back key closes its popup.
static bool isWithinReach(const DisplayObject& object) {
    return object.answersTouch() && (!object.parent() || isWithinReach(*object.parent()));
}

bool Press::follow(const Touch& touch, const DisplayObject& button) {
    using enum ButtonState;
    if (state == Disabled) return false;
    switch (touch.phase) {
    case TouchPhase::Left: state = Up; break;
    case TouchPhase::Hover: state = Over; break;
    case TouchPhase::Began:
        _triggerBounds = button.globalBounds().inflated(MAX_DRAG_DIST);
        state = Down;
        break;
    case TouchPhase::Moved: state = _triggerBounds.contains(touch.global) ? Down : Up; break;
    case TouchPhase::Ended:
        return std::exchange(state, Up) == Down && !touch.cancelled && isWithinReach(button);
    }
    return false;
}

}  // namespace rt
