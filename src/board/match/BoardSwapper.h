#pragma once
#include "board/model/AbstractBoard.h"

namespace game {

// Decides whether two pieces may swap, and swaps them.
class BoardSwapper {
public:
    explicit BoardSwapper(AbstractBoard& board) : _board(board) {}

    // The direction leads from the first to the second; without one, walls do not count.
    bool canSwap(const GameObject&, const GameObject&, Direction = Direction::NONE) const;
    bool testSwap(const GameObject&, const GameObject&, Direction) const;  // is it a legal move?

    void swap(GameObject&, GameObject&);
    void swapFailed(const GameObject&, const GameObject&);

private:
    bool isWalled(const GameObject&, Direction side) const;

    AbstractBoard& _board;
};

}  // namespace game
