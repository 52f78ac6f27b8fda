#pragma once
#include "runtime/display/Container.h"

namespace game {

struct GameObjectDef;

// A piece as it is shown away from the board, with its middle at the origin. A special piece is only a plate;
// its definition says which fruit lies on it.
rt::Ref<rt::Container> pictureOfPiece(rt::Name texture, const GameObjectDef* = nullptr);

}  // namespace game
