#include "ui/boardview/sprites/MatchSprite.h"

namespace game {
namespace {

constexpr float FRUIT_SIDE = 62, OTHER_SIDE = 66;

}  // namespace

void MatchSprite::setSprite(rt::Container& into) const {
    const rt::Name texture = model().textureName();
    if (texture.empty()) return;
    greyInEditor(addPicture(into, texture, model().definition->isMatchObject ? FRUIT_SIDE : OTHER_SIDE));
}

}  // namespace game
