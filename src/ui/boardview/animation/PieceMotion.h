#pragma once
#include "board/stage/Happening.h"

namespace game {

class GameSprite;

namespace PieceMotion {

// Sends a sprite along the path of a Moved; returns the duration in seconds.
double start(GameSprite&, const happened::Moved&);

// Moves it there and back, when a magnet pulls at a piece that it cannot break.
double resist(GameSprite&, const happened::Moved&);

}  // namespace PieceMotion
}  // namespace game
