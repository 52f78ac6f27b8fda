#pragma once
#include "board/model/AbstractBoard.h"

namespace game {

// Sorts cells from the bottom up. With portals, "lower" means nearer to the end of the fall.
class AltitudeLocator {
public:
    explicit AltitudeLocator(const AbstractBoard& board) : _board(board) {}

    FixedList<Cell, MAX_CELLS> getPositionsByAltitude();  // the lowest first

private:
    int altitudeOf(Cell);
    std::optional<Cell> successorOf(Cell) const;

    const AbstractBoard& _board;
    std::array<int, KEY_COUNT> _altitudes{};
};

}  // namespace game
