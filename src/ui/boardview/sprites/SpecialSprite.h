#pragma once
#include "ui/boardview/sprites/GameSprite.h"

namespace game {

// A special piece must stand out from plain fruit at a glance. So it lies in a glow, and keeps moving while
// plain fruit rests. Arrows, cross blasts and bombs are plates with a fruit on them; the plate stretches
// in the directions in which the piece will strike.
class SpecialSprite : public GameSprite {
public:
    using GameSprite::GameSprite;

private:
    void setSprite(rt::Container& into) const override;
    void startIdling(rt::Container& pictures) override;
};

}  // namespace game
