#pragma once
#include "board/stage/Happening.h"

namespace game {

class GameView;

// A rocket, a rainbow's beam or a charge of chocolate on its way; answers how long the board waits for it.
double startFlight(GameView&, const happened::Flight&);

}  // namespace game
