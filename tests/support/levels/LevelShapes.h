// How alike two levels look: the outlines of their boards, and the places of their pieces.
#pragma once
#include "board/model/Cell.h"
#include "data/Value.h"

#include <bitset>
#include <vector>

namespace test {

using Shape = std::bitset<game::KEY_COUNT>;

struct LevelShape {
    static LevelShape of(const rt::Value& level);

    // Cells of the board that have a neighbour on one side only.
    std::vector<game::Cell> teeth() const;

    Shape outline;
    Shape pieces;  // cells with anything but fruit
};

struct Likeness {
    static Likeness of(const LevelShape&, const LevelShape&);

    bool sameOutline() const { return cells <= 2; }
    // True if both look like one board, with pieces in nearly the same places.
    bool twins() const { return (sameOutline() && pieces >= 70) || (cells <= 7 && pieces >= 90); }

    int cells = 0;   // cells that only one of the outlines has
    int pieces = 0;  // of the cells with a piece in at least one level, the percentage with a piece in both
};

}  // namespace test
