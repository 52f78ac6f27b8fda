#pragma once
#include "ui/boardview/sprites/GameSprite.h"

namespace game {

// Draws a piece as one picture, which depends on how many hits are left.
class MatchSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

protected:
    void setSprite(rt::Container& into) const override;
};

}  // namespace game
