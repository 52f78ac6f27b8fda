#pragma once
#include "board/stage/Happening.h"

namespace game {

class GameView;

// Whatever one piece sends to another, on its way; answers how long the board waits for it.
// A rocket may carry the shape of the special piece that it was swapped with.
double startFlight(GameView&, const happened::Flight&, BreakType cargo);

}  // namespace game
