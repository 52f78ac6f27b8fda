#pragma once
#include "runtime/display/Container.h"

namespace game::LoadingGameScreenBackground {

// The background's layers, in the theme's colours: a plain ground, a glow, and a drifting pattern of fruit.
struct Parts {
    rt::DisplayObject& quad;
    rt::DisplayObject& glow;
    rt::DisplayObject& icons;
};
enum class OldChildren { Remove, Keep };
Parts createBackground(rt::Container&, OldChildren = OldChildren::Remove);

void createTitleBackground(rt::Container&);  // replaces the container's children

}  // namespace game::LoadingGameScreenBackground
