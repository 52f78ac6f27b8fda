#pragma once
#include "board/model/AbstractBoard.h"

namespace game {

enum class GravityPass { Straight = 1, Diagonal = 2 };

// Gravity. BoardMerger.cpp explains the rules.
class BoardMerger {
public:
    explicit BoardMerger(AbstractBoard& board) : _board(board) {}

    bool merge(GravityPass);  // true when a piece moved

    Path getDropPath(Cell from, GravityPass) const;  // empty when a piece there could not move
    void moveObject(GameObject&, const Path&, int distance = 0);

    static bool letsIn(const AbstractBoard&, Cell, Direction side);  // no wall is in the way

private:
    // For each cell, the number of the piece that last came through it. The pieces of a row are numbered in
    // the order in which they fall; `position` is the number of the piece that is falling now.
    struct Footprint {
        std::array<std::int8_t, KEY_COUNT> positions;
        int position = 0;
    };
    using Frozen = std::bitset<KEY_COUNT>;

    bool fallStraight();
    bool fallThroughPortals();
    bool slide();
    bool sweep(Footprint&, Frozen&);
    FixedList<int, MAX_COLUMNS> rowOrder(int y) const;
    void freezeBelow(Cell, Frozen&) const;
    bool dropObject(Cell, GravityPass, Footprint* = nullptr);
    Path findPath(Cell from, GravityPass, Footprint*) const;
    Direction wayAround(Cell taken) const;

    bool isOpenSpot(Cell, Direction side) const;
    bool isPassable(Cell) const;
    bool canFallThrough(Cell) const;
    bool isSpawnLocation(Cell) const;

    AbstractBoard& _board;
};

}  // namespace game
