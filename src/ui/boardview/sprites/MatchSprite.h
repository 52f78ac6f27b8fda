#pragma once
#include "ui/boardview/sprites/GameSprite.h"

namespace game {

// The sprite of every piece that has none of its own: one picture for the hits that it has left.
class MatchSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

protected:
    void setSprite(rt::Container& into) const override;
};

}  // namespace game
