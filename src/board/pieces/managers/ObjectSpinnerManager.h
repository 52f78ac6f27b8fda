#pragma once
#include "board/model/GameObject.h"
#include "board/session/SpecialObjectManager.h"

namespace game {

// After every move each spinner turns the rings of its square by one cell. The spinner lies in the square's
// top left cell; its data is {"index": "3x3", "direction": ["counter_clockwise"]}.
class ObjectSpinnerManager : public SpecialObjectManager {
public:
    explicit ObjectSpinnerManager(Board& board) : _board(board) {}

    static int sizeOf(PieceData spinner);
    static bool turnsClockwise(PieceData spinner);

    bool doPostMoveEffect() override { return onMoveComplete(); }
    bool onMoveComplete();  // true: a spinner has turned

private:
    using Ring = FixedList<Cell, 4 * MAX_COLUMNS>;

    static Ring clockwiseRing(Cell topLeft, int side);
    bool turn(const GameObject& spinner);
    bool isHeld(const Ring&, int layer) const;
    void turnRing(const Ring&);

    Board& _board;
};

}  // namespace game
