#pragma once
#include "ui/boardview/sprites/GameSprite.h"

namespace game {

// A special piece must be told from plain fruit out of the corner of an eye: it lies in a glow, and it is the
// only thing on a resting board that moves. One that was made from a fruit is a plate with that fruit on it,
// and the plate strains in the directions in which it will strike.
class SpecialSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
    void startIdling(rt::Container& pictures) override;
};

}  // namespace game
