#pragma once
#include "board/model/BreakType.h"
#include "board/model/ColorConfig.h"
#include "board/model/FixedList.h"

namespace game {

// What the components and the class of one piece remember. It lies inside the piece, so it is small and
// plain: nothing on the heap, and an ObjectId in place of a pointer to another piece.
struct ComponentState {
    struct Breaker {
        FixedList<BreakType, 4> shapes;
        Color color = Color::ANY;
        FixedList<rt::Name, 4> morphTypes;
    } breaker;

    rt::Name morphType;
    bool collected = false;
};

}  // namespace game
