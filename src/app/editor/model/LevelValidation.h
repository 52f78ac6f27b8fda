#pragma once

#include "board/definitions/LevelDef.h"

namespace game {

// Returns the mistakes that a designer easily makes, one in each line, or an empty text.
std::string validateLevel(const LevelDef&);

}  // namespace game
