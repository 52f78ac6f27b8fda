// What the pages of the developers' tools have in common.
#pragma once

#include "runtime/core/Function.h"

#include <string_view>

namespace game {

// Makes the stage `factor` times as large as in the game, so that everything on it looks smaller.
void scaleStage(float factor);

// Runs the asset loader with the level files of every world, and reads them into the level dictionary.
void loadAllLevels(std::string_view callerId, rt::Action loaded);

}  // namespace game
