// The shapes that can be cut out of a tutorial's dim layer, in whole pixels of the stage.
#pragma once
#include "runtime/display/Image.h"

#include <variant>

namespace game::hole {

struct Rectangle : rt::Rect {
    explicit Rectangle(const rt::Rect& area, bool clickable = true, bool drawable = true)
        : Rect{whole(area.x), whole(area.y), whole(area.width), whole(area.height)}, clickable(clickable),
          drawable(drawable) {}

    bool containsPoint(rt::Point point) const { return clickable && contains(point); }

    bool clickable;  // touches pass through it
    bool drawable;   // the shape is cut out

private:
    // Rounds towards zero, but a 68 that a matrix has changed slightly stays 68.
    static float whole(float pixels) { return std::trunc(pixels + std::copysign(0.001f, pixels)); }
};

struct Circle {
    int x = 0, y = 0;  // top left corner of its square
    int r = 0;
    bool clickable = true;

    bool containsPoint(rt::Point p) const {  // tests the whole square
        return clickable && p.x >= x && p.x <= x + 2 * r && p.y >= y && p.y <= y + 2 * r;
    }
};

// An image cuts out the shape of its drawing, but lets touches through its whole rectangle.
using Hole = std::variant<Rectangle, Circle, rt::Ref<rt::Image>>;
using Holes = std::vector<Hole>;

rt::Rect boundsOf(const Hole&);
bool letsThrough(const Hole&, rt::Point);
bool isClickable(const Hole&);

}  // namespace game::hole
