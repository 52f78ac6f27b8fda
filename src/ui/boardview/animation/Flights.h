#pragma once
#include "board/stage/Happening.h"

namespace game {

class GameView;

// Shows what one piece sends to another, and returns the seconds that the board must wait. `cargo`: a rocket
// may carry the shape of the special piece that it was swapped with.
double startFlight(GameView&, const happened::Flight&, BreakType cargo);

}  // namespace game
