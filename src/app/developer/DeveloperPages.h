// What the pages of the developers' tools have in common.
#pragma once

#include "runtime/core/Function.h"

#include <string_view>

namespace game {

// Makes the stage that many times as large as the game's, so that all on it shows smaller.
void scaleStage(float factor);

// Runs the asset loader with the level files of every world, and reads them into the level dictionary.
void loadAllLevels(std::string_view callerId, rt::Action loaded);

}  // namespace game
