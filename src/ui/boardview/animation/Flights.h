#pragma once
#include "board/stage/Happening.h"

namespace game {

class GameView;

// Shows what one piece sends to another, and returns the seconds that the board must wait. A rocket that was
// swapped with a special piece carries it: `cargo` is the shape in which that piece breaks others.
double startFlight(GameView&, const happened::Flight&, BreakType cargo);

}  // namespace game
