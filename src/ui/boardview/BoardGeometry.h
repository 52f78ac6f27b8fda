// The board's own space: pixels from its top left corner, with y downwards. Cells count rows from the bottom.
#pragma once
#include "board/model/AbstractBoard.h"
#include "runtime/display/Geometry.h"

namespace game {

inline constexpr float CELL = 68;
inline constexpr float HALF_CELL = CELL / 2;
inline constexpr rt::Point CELL_CENTRE{HALF_CELL, HALF_CELL};

inline rt::Rect areaOf(const AbstractBoard& board) {
    return {0, 0, float(board.width()) * CELL, float(board.height()) * CELL};
}

inline rt::Rect areaOf(Cell cell, const AbstractBoard& board) {
    return {float(cell.x) * CELL, float(board.height() - 1 - cell.y) * CELL, CELL, CELL};
}

inline rt::Point centreOf(Cell cell, const AbstractBoard& board) {
    return areaOf(cell, board).center();
}

inline Cell cellAt(rt::Point point, const AbstractBoard& board) {
    return {int(std::floor(point.x / CELL)), board.height() - 1 - int(std::floor(point.y / CELL))};
}

inline bool isPlayable(Cell cell, const AbstractBoard& board) {
    return board.contains(cell) && !board.isHole(cell);
}

// In radians, clockwise from east.
inline float angleOf(Direction direction) {
    const Cell step = Cell{}.towards(direction);
    return rt::Point{float(step.x), float(-step.y)}.angle();
}

}  // namespace game
