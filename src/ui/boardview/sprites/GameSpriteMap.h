#pragma once
#include "ui/boardview/sprites/GameSprite.h"

namespace game::GameSpriteMap {

using SpriteClass = rt::Ref<GameSprite> (*)(const PieceLook&, const Board&);

SpriteClass getSpriteClassByName(rt::Name);  // null for a name that a definition may not use

// Of the class that its type has, else of the one that its "sprite_class" names, else a SpecialSprite or a
// MatchSprite.
rt::Ref<GameSprite> createSprite(const PieceLook&, const Board&);

std::string seasonalSkin();  // of the tokens that pieces carry; the story answers

}  // namespace game::GameSpriteMap
