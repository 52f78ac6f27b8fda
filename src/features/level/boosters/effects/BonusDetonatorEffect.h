#pragma once
#include "features/level/boosters/effects/BoosterAnimationEffect.h"

namespace game {

// A detonator appears in the middle of the board, and a spark flies from it to every special piece.
class BonusDetonatorEffect : public BoosterAnimationEffect {
public:
    explicit BonusDetonatorEffect(GameView& board) : BoosterAnimationEffect(board) {}
    void begin();

private:
    void lightFuses();
};

}  // namespace game
