#pragma once
#include "board/model/GameObject.h"

#include <optional>

namespace game {

// Where a runner may lie: its top left cell, and its columns and rows.
struct Hideout {
    static Hideout of(const GameObject& runner);

    Cell headCell() const;
    rt::Name headType() const;
    PieceData sizeKey() const;  // "3x2"
    FixedList<Cell, MAX_COLUMNS * MAX_COLUMNS> cells() const;

    Cell origin;
    Cell size;
};

// Returns the hideout that takes the most hits to uncover; none if a runner of this size fits nowhere.
std::optional<Hideout> findBestHideout(const Board&, Cell size);
bool hasGreaseOverKRZD(const Board&, const Hideout&);

}  // namespace game
