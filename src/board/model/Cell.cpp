#include "board/model/Cell.h"

#include <charconv>

namespace game {

std::optional<Cell> Cell::parse(std::string_view position) {
    const char* const end = position.data() + position.size();
    Cell cell;
    const auto column = std::from_chars(position.data(), end, cell.x);
    if (column.ec != std::errc() || column.ptr == end || *column.ptr != '_') return std::nullopt;
    const auto row = std::from_chars(column.ptr + 1, end, cell.y);
    if (row.ec != std::errc() || row.ptr != end) return std::nullopt;
    return cell;
}

Direction getDirectionFromAdjacent(Cell starting, Cell adjacent) {
    for (const Direction side : SIDES)
        if (starting.towards(side) == adjacent) return side;
    return Direction::NONE;
}

}  // namespace game
