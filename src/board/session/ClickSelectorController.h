#pragma once
#include "board/model/ObjectId.h"
#include "board/stage/BoardListener.h"

namespace game {

class Board;

// Swapping without a swipe: tap one piece, then its neighbour.
class ClickSelectorController : private BoardListener {
public:
    explicit ClickSelectorController(Board&);

    void select(GameObject*);
    void reset();  // also called when a booster starts

private:
    void onChange() override { reset(); }
    void onShuffling(bool) override { reset(); }
    void onUndoMove() override { reset(); }
    void onBoardReset() override { reset(); }

    Board& _board;
    ObjectId _selectedObject;
};

}  // namespace game
