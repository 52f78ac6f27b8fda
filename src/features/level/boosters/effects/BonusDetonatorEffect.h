#pragma once
#include "features/level/boosters/effects/BoosterAnimationEffect.h"

namespace game {

// The plunger comes down over the board, and a spark runs from it to every special piece.
class BonusDetonatorEffect : public BoosterAnimationEffect {
public:
    explicit BonusDetonatorEffect(GameView& board) : BoosterAnimationEffect(board) {}
    void begin();

private:
    void lightFuses();
};

}  // namespace game
