#pragma once
#include "features/level/boosters/effects/BoosterAnimationEffect.h"

namespace game {

class GameSprite;

// A ring marks the first piece. Then a hand carries both pieces to each other's cells. It only carries
// copies, so the pieces themselves stay in their cells if the swap is cancelled.
class SwapGemsEffect : public BoosterAnimationEffect {
public:
    explicit SwapGemsEffect(GameView& board) : BoosterAnimationEffect(board) {}

    void selectGem(Cell);
    void deselect() { removeChildren(); }
    void beginSwap(Cell first, Cell second);

    enum class Flight { There, Back };
    static rt::Point middleOf(Flight, rt::Point first, rt::Point second);  // the middle point of the curve

private:
    void ending() override { showPieces(); }
    rt::DisplayObject& lift(Cell);
    void carry(rt::DisplayObject& piece, const std::vector<rt::Point>& way);
    void showPieces();

    rt::DisplayObject* _hand = nullptr;
    std::vector<rt::Weak<GameSprite>> _hidden;
};

}  // namespace game
