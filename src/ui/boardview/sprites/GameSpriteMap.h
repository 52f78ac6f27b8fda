#pragma once
#include "ui/boardview/sprites/GameSprite.h"

namespace game::GameSpriteMap {

using SpriteClass = rt::Ref<GameSprite> (*)(const PieceLook&, const Board&);

SpriteClass getSpriteClassByName(rt::Name);  // null for a name that a definition may not use

// The piece's type decides the class, or else its "sprite_class". If neither does, special pieces get a
// SpecialSprite, and all others a MatchSprite.
rt::Ref<GameSprite> createSprite(const PieceLook&, const Board&);

std::string seasonalSkin();  // skin of the tokens that pieces carry; defined in features/story

}  // namespace game::GameSpriteMap
