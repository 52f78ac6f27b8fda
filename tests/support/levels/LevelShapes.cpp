/*
 * Reduces a level to two bitsets with one bit for each cell key, so that boards can be compared by
 * bit operations. LevelShape::of fills them from the level's data. Likeness::of then counts the
 * cells in which two outlines differ and the share of pieces that agree, once with the boards as
 * they lie and once with both moved to the corner, and keeps the better match.
 */
#include "support/levels/LevelShapes.h"

namespace test {

using game::Cell;
using game::Direction;

LevelShape LevelShape::of(const rt::Value& level) {
    LevelShape shape;
    const auto typeOf = [&](const rt::Value& index) {
        return level["object_db"][index.toInt()]["type"].text();
    };
    for (const auto& [cell, index] : level["objects"].members()) {
        const std::string_view type = typeOf(index);
        const int key = Cell::parse(cell).value_or(Cell{}).key();
        shape.outline[key] = type != "empty" && type != "invisible_brick";
        shape.pieces[key] = shape.outline[key] && type != "match_object";
    }
    // Layers only add pieces: a cell with plain fruit becomes a piece once a layer other than a
    // spawner lies on it.
    for (const auto& [layer, cells] : level["layers"].members())
        for (const auto& [cell, index] : cells.members())
            if (typeOf(index) != "spawner") shape.pieces.set(Cell::parse(cell).value_or(Cell{}).key());
    return shape;
}

std::vector<Cell> LevelShape::teeth() const {
    std::vector<Cell> found;
    for (int x = 0; x < game::MAX_COLUMNS; ++x) {
        for (int y = 0; y < game::MAX_ROWS; ++y) {
            const Cell cell{x, y};
            int neighbors = 0;
            for (const Direction side : {Direction::N, Direction::E, Direction::S, Direction::W})
                neighbors += outline[cell.towards(side).key()];
            if (outline[cell.key()] && neighbors == 1) found.push_back(cell);
        }
    }
    return found;
}

namespace {

// Moves the shape to the lower left corner.
LevelShape inTheCorner(LevelShape shape) {
    Cell corner{game::MAX_COLUMNS, game::MAX_ROWS};
    for (int x = 0; x < game::MAX_COLUMNS; ++x)
        for (int y = 0; y < game::MAX_ROWS; ++y)
            if (shape.outline[Cell{x, y}.key()]) corner = {std::min(corner.x, x), std::min(corner.y, y)};
    // Both sets shift by the same difference of keys, so the pieces keep their places within the
    // outline.
    const int shift = corner.key() - Cell{}.key();
    return {shape.outline >> std::size_t(shift), shape.pieces >> std::size_t(shift)};
}

Likeness compare(const LevelShape& one, const LevelShape& other) {
    // The whole is every cell with a piece in either level: 7 shared out of 9 give 700 / 9 = 77,
    // rounded down. Two levels without pieces get 0, not a division by zero.
    const int places = int((one.pieces | other.pieces).count());
    const int shared = int((one.pieces & other.pieces).count());
    return {int((one.outline ^ other.outline).count()), places == 0 ? 0 : 100 * shared / places};
}

}  // namespace

// A board that lies elsewhere on the grid is still the same board.
Likeness Likeness::of(const LevelShape& one, const LevelShape& other) {
    // Only the outlines decide which comparison counts, and a tie keeps the one in place.
    const Likeness inPlace = compare(one, other), moved = compare(inTheCorner(one), inTheCorner(other));
    return moved.cells < inPlace.cells ? moved : inPlace;
}

}  // namespace test
