#pragma once
#include "support/Game.h"

namespace shot {

// Plays on for that long, prints when each sound starts, and writes what a player would hear.
void listenTo(test::Game&, double seconds, const std::string& wavFile);

}  // namespace shot
