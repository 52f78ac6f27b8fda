#pragma once
#include "ui/boardview/sprites/GameSprite.h"

namespace game::GameSpriteMap {

using SpriteClass = rt::Ref<GameSprite> (*)(const PieceLook&, const Board&);

SpriteClass getSpriteClassByName(rt::Name);  // the class that a "sprite_class" names; null if unknown

// Many types of pieces have a fixed sprite class. Other pieces get the class that their "sprite_class" names.
// If it names none, special pieces get a SpecialSprite, and the rest a MatchSprite.
rt::Ref<GameSprite> createSprite(const PieceLook&, const Board&);

std::string seasonalSkin();  // skin of the tokens that pieces carry; defined in features/story

}  // namespace game::GameSpriteMap
