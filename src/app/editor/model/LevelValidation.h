#pragma once

#include "board/definitions/LevelDef.h"

namespace game {

// Looks for mistakes that a designer easily makes. Returns a line for each, or an empty text.
std::string validateLevel(const LevelDef&);

}  // namespace game
