#pragma once
#include "board/model/Direction.h"

#include <cmath>
#include <cstdlib>
#include <optional>
#include <string>
#include <string_view>

namespace game {

inline constexpr int MAX_COLUMNS = 9;
inline constexpr int MAX_ROWS = 8;
inline constexpr int MAX_CELLS = MAX_COLUMNS * MAX_ROWS;

// A key is a cell's index in the array of each layer. Keys leave an empty border of two cells round the
// largest board, and two more rows above it for arriving pieces, so a neighbour's key never needs a check and
// never runs into the next row. Keys rise from left to right and from bottom to top.
inline constexpr int KEY_BORDER = 2;
inline constexpr int KEY_STRIDE = 16;
inline constexpr int KEY_ROWS = MAX_ROWS + 2;
inline constexpr int KEY_COUNT = KEY_STRIDE * (KEY_ROWS + 2 * KEY_BORDER);

// Column 0 is the left one, row 0 the bottom one.
struct Cell {
    int x = 0;
    int y = 0;

    static std::optional<Cell> parse(std::string_view position);  // "3_0"

    constexpr int key() const { return (y + KEY_BORDER) * KEY_STRIDE + x + KEY_BORDER; }
    std::string position() const { return std::to_string(x) + "_" + std::to_string(y); }

    constexpr Cell towards(Direction direction) const {
        constexpr int DX[]{0, 0, 0, 1, -1, 1, -1, 1, -1};
        constexpr int DY[]{0, 1, -1, 0, 0, 1, 1, -1, -1};
        return {x + DX[int(direction)], y + DY[int(direction)]};
    }
    double distanceTo(Cell other) const {
        return std::sqrt((x - other.x) * (x - other.x) + (y - other.y) * (y - other.y));
    }
    int stepsTo(Cell other) const { return std::abs(x - other.x) + std::abs(y - other.y); }

    constexpr Cell operator+(Cell offset) const { return {x + offset.x, y + offset.y}; }
    constexpr Cell operator-(Cell offset) const { return {x - offset.x, y - offset.y}; }
    constexpr bool operator==(const Cell&) const = default;
};

// Returns NONE unless the cells share a side.
Direction getDirectionFromAdjacent(Cell starting, Cell adjacent);

}  // namespace game
