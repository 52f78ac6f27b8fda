#pragma once
#include "board/model/AbstractBoard.h"

namespace game {

// Decides whether two pieces may swap, and swaps them.
class BoardSwapper {
public:
    explicit BoardSwapper(AbstractBoard& board) : _board(board) {}

    // The direction leads from the first piece to the second. Without a direction, walls are ignored.
    bool canSwap(const GameObject&, const GameObject&, Direction = Direction::NONE) const;
    bool testSwap(const GameObject&, const GameObject&, Direction) const;  // is it a legal move?

    void swap(GameObject&, GameObject&);
    void swapFailed(const GameObject&, const GameObject&);

private:
    bool isWalled(const GameObject&, Direction side) const;

    AbstractBoard& _board;
};

}  // namespace game
