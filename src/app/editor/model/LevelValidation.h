#pragma once

#include "board/definitions/LevelDef.h"

namespace game {

// The mistakes that a designer easily makes, a line for each; empty for a level without any.
std::string validateLevel(const LevelDef&);

}  // namespace game
