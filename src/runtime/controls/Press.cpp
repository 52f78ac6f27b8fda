#include "runtime/controls/Press.h"

namespace rt {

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
    case TouchPhase::Ended: return std::exchange(state, Up) == Down && !touch.cancelled;
    }
    return false;
}

}  // namespace rt
