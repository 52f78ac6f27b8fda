#pragma once
#include "board/definitions/ColorConfig.h"
#include "runtime/display/FrameClip.h"

namespace game {

// Returns an image of the texture's size, with its pivot in its middle.
rt::Ref<rt::Image> centredImage(std::string_view textureName, rt::Point at = {});

// Returns a stopped clip of all textures whose names start with `prefix`. It shows the first.
rt::Ref<rt::FrameClip> clipOf(std::string_view prefix, float fps);

// Returns a callback for the end of a tween, which removes the object from the display if it is still there.
rt::Action removalOf(rt::DisplayObject&);

// Random numbers for visuals only; the rules have their own generator.
float randomBetween(float low, float high);

rt::Color juiceColorOf(Color);                     // white for pieces that are not fruit
rt::Name inColor(std::string_view prefix, Color);  // "juice_drops_red"

struct Playing {
    bool multiple = true;
    bool interruptable = true;  // false: dropped while the same sound plays
};
void playSound(rt::Name, Playing = {});

}  // namespace game
