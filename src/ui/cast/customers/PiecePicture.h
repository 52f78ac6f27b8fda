#pragma once
#include "runtime/display/Container.h"

namespace game {

struct GameObjectDef;

// The picture of a piece away from the board, with its middle at the origin. The texture of a special piece
// is only a plate; its definition tells which fruit lies on it.
rt::Ref<rt::Container> pictureOfPiece(rt::Name texture, const GameObjectDef* = nullptr);

}  // namespace game
