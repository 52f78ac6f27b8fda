#pragma once
#include "runtime/display/Container.h"

#include <array>

namespace game {

// Where customers stop, in the coordinates of the layers. Each point is the middle of a customer, level with
// the top edge of the counter.
struct CounterPlaces {
    rt::Point ENTER_LOCATION;        // beyond the right edge of the screen
    std::array<rt::Point, 3> stops;  // from left to right

    rt::Point middle() const { return stops[1]; }
    rt::Point ofSlot(int slot) const { return stops[2 - slot]; }  // slot 0 is at the right
};

// The layers of a level screen in which characters appear, bottom to top. All have the same coordinates.
struct CastLayers {
    rt::Container& customers;  // behind the counter
    rt::Container& front;      // just in front of the counter
    rt::Container& topUI;      // glasses, orders and dancers
    rt::Container& effects;    // what flies over the board
};

}  // namespace game
