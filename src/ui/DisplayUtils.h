#pragma once
#include "runtime/display/DisplayObject.h"

namespace game::DisplayUtils {

constexpr rt::Color combineRGB(unsigned red, unsigned green, unsigned blue) {
    return red << 16 | green << 8 | blue;
}

// These change the pivot without moving the object on screen, provided that it is neither scaled nor rotated.
// If the object already has a pivot whose x is not 0, movePivot and movePivotToCenter do nothing.
void movePivot(rt::DisplayObject&, rt::Point pivot);
void movePivotToCenter(rt::DisplayObject&);
void resetPivot(rt::DisplayObject&);

// Copies size, pivot and position.
void copyDisplayProperties(const rt::DisplayObject& source, rt::DisplayObject& target);
// Moves the object to the stage, where it keeps its place and its size on screen.
void addToStage(rt::DisplayObject&, float scaleMultiplier = 1);

}  // namespace game::DisplayUtils
