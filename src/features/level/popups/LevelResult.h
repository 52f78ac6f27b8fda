#pragma once
#include "board/definitions/LevelDef.h"

namespace game {

// How a round was won. The popups after a win read this instead of the board, which may be gone by then.
struct LevelResult {
    LevelDef level;
    int score = 0;
    int stars = 0;
};

}  // namespace game
