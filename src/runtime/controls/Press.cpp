#include "runtime/controls/Press.h"

#include "runtime/display/Container.h"

namespace rt {

// False if the button was hidden while the finger was on it, or if the back key closed its popup. A closing
// popup is not touchable, but stays on the stage until its animation ends.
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
