#pragma once
#include "runtime/display/Container.h"

namespace game {

struct GameObjectDef;

// A picture of a piece, for use outside the board, with its middle at the origin. If the definition names a
// fruit, as it does for arrows, the fruit is drawn on top of the texture.
rt::Ref<rt::Container> pictureOfPiece(rt::Name texture, const GameObjectDef* = nullptr);

}  // namespace game
