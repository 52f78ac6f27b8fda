#pragma once
#include "ui/boardview/sprites/GameSprite.h"

namespace game {

// The sprite of every piece without a class of its own. It has one picture for each number of hits that are
// left.
class MatchSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

protected:
    void setSprite(rt::Container& into) const override;
};

}  // namespace game
