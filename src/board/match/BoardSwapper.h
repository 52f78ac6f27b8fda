#pragma once
#include "board/model/AbstractBoard.h"

namespace game {

// Decides whether two pieces may swap, and swaps them.
class BoardSwapper {
public:
    explicit BoardSwapper(AbstractBoard& board) : _board(board) {}

    // The direction leads from the first piece to the second. Without a direction, walls are ignored.
    bool canSwap(const GameObject&, const GameObject&, Direction = Direction::NONE) const;
    // Whether this is a legal move: canSwap allows it, and it makes a match or sets something off.
    bool testSwap(const GameObject&, const GameObject&, Direction) const;

    void swap(GameObject&, GameObject&);
    void swapFailed(const GameObject&, const GameObject&);

private:
    bool isWalled(const GameObject&, Direction side) const;

    AbstractBoard& _board;
};

}  // namespace game
