#pragma once
#include "runtime/touch/Touch.h"

namespace rt {

enum class ButtonState { Up, Down, Over, Disabled };

// What a finger does to a button: it may slide off and back on, and clicks only if it is lifted nearby.
class Press {
public:
    static constexpr float MAX_DRAG_DIST = 50;

    ButtonState state = ButtonState::Up;

    bool follow(const Touch&, const DisplayObject& button);  // true: it was a click

private:
    Rect _triggerBounds;
};

}  // namespace rt
