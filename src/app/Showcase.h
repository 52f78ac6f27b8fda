#pragma once
#include "app/LaunchOptions.h"
#include "runtime/Runtime.h"

namespace game {

// The game at work without a window, on a virtual clock: a new player looks at the title, presses play,
// watches the first level play itself, and goes home. It saves pictures in `folder` and prints their names.
// Unless the options name a saved game, it uses its own. Throws if the game does not get that far.
void runShowcase(rt::RuntimeOptions, const LaunchOptions&, const std::string& folder);

}  // namespace game
