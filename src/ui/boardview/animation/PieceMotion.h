#pragma once
#include "board/stage/Happening.h"

namespace game {

class GameSprite;

namespace PieceMotion {

// Moves a sprite along the path of a Moved, and returns the duration in seconds.
double start(GameSprite&, const happened::Moved&);

// Moves a sprite towards a magnet and back, when the magnet pulls at a piece that it cannot break.
double resist(GameSprite&, const happened::Moved&);

}  // namespace PieceMotion
}  // namespace game
