#pragma once
#include "runtime/display/DisplayObject.h"

namespace game {

// Shakes an object around position (0, 0), less and less. A second shake adds to one that is still running.
class ScreenShake : public rt::Object {
public:
    void setTarget(rt::DisplayObject& target) { _target = target; }
    void add(double magnitude, double seconds);

private:
    void step(double seconds);

    rt::Weak<rt::DisplayObject> _target;
    rt::Scope _shaking{*this};
    double _magnitude = 0;  // a share of the stage's width
    double _secondsLeft = 0;
    double _decay = 0;  // how much the magnitude shrinks in a second
};

}  // namespace game
