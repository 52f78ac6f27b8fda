#pragma once
#include "board/definitions/ColorConfig.h"
#include "runtime/display/FrameClip.h"

namespace game {

// A packed drawing at its own size, with its pivot in its middle.
rt::Ref<rt::Image> centredImage(std::string_view textureName, rt::Point at = {});

// A stopped clip of all textures whose names start with `prefix`, showing the first.
rt::Ref<rt::FrameClip> clipOf(std::string_view prefix, float fps);

// Callback for the end of a tween: takes the object off the display, if it is still there.
rt::Action removalOf(rt::DisplayObject&);

// Random numbers for visuals only; the rules have their own generator.
float randomBetween(float low, float high);

rt::Color juiceColorOf(Color);                     // white for what is no fruit
rt::Name inColor(std::string_view prefix, Color);  // "juice_drops_red"

struct Playing {
    bool multiple = true;
    bool interruptable = true;  // false: dropped while the same sound plays
};
void playSound(rt::Name, Playing = {});

}  // namespace game
