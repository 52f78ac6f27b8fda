#pragma once
#include "support/Game.h"

namespace shot {

// Runs the game for `seconds`, prints when each sound starts, and writes what a player hears to `wavFile`.
void listenTo(test::Game&, double seconds, const std::string& wavFile);

}  // namespace shot
