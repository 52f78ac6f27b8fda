#pragma once
#include "board/stage/Happening.h"

namespace game {

class GameSprite;

namespace PieceMotion {

// Sends a sprite along the path of a Moved, and answers how many seconds that takes.
double start(GameSprite&, const happened::Moved&);

// There and back, where a magnet pulls at what it cannot break.
double resist(GameSprite&, const happened::Moved&);

}  // namespace PieceMotion
}  // namespace game
