#include "features/story/player/NarrativeInterferenceAnimation.h"

#include "runtime/clock/Tween.h"

namespace game {
namespace {

using namespace rt::ease;

constexpr rt::Ease BackOutIn =
    custom([](float t) { return t < 0.5f ? BackOut(2 * t) / 2 : 0.5f + BackIn(2 * t - 1) / 2; });

struct Motion {
    enum { To, By } kind;
    float y;
    double seconds;
    rt::Ease ease;
    bool fadesAway = false;  // otherwise, the strip moves back and forth
};

constexpr Motion MOTIONS[] = {{Motion::To, 233, 2, BackOutIn},       {Motion::By, -220, 2.5, CubicInOut},
                              {Motion::By, -100, 3.5, BackIn},       {Motion::To, 233, 1.9, CubicInOut},
                              {Motion::To, 130, 3.5, BackIn},        {Motion::By, -600, 4, BackOutIn, true},
                              {Motion::By, -600, 4, BackOutIn, true}};

}  // namespace

void NarrativeInterferenceAnimation::playAnimation() {
    _container.setVisible(true);
    tween(_container, 0.5).from(rt::Property::Alpha, 0).alpha(1);
    for (const Motion* motion = MOTIONS; rt::DisplayObject * strip : _strips) {
        rt::Tween& move = _moving.tween(*strip, motion->seconds).ease(motion->ease);
        move.y(motion->y + (motion->kind == Motion::By ? strip->y() : 0));
        motion->fadesAway ? move.alpha(0) : move.endless().yoyo();
        ++motion;
    }
}

}  // namespace game
