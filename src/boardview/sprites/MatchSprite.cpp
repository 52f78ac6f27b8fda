#include "boardview/sprites/MatchSprite.h"

namespace game {
namespace {

constexpr float FRUIT_SIDE = 62, FRUIT_ON_PLATE_SIDE = 50, OTHER_SIDE = 66;

}  // namespace

void MatchSprite::setSprite(rt::Container& into) const {
    const GameObjectDef& definition = *model().definition;
    const rt::Name texture = model().textureName();
    if (texture.empty()) return;
    greyInEditor(addPicture(into, texture, definition.isMatchObject ? FRUIT_SIDE : OTHER_SIDE));
    if (const rt::Name fruit = definition.textures["fruit"].asName(); !fruit.empty())
        greyInEditor(addPicture(into, fruit, FRUIT_ON_PLATE_SIDE));
}

}  // namespace game
