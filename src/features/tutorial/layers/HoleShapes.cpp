#include "features/tutorial/layers/HoleShapes.h"

namespace game::hole {

rt::Rect boundsOf(const Hole& hole) {
    if (const auto* rectangle = std::get_if<Rectangle>(&hole)) return *rectangle;
    if (const auto* circle = std::get_if<Circle>(&hole))
        return {float(circle->x), float(circle->y), float(2 * circle->r), float(2 * circle->r)};
    return std::get<rt::Ref<rt::Image>>(hole)->bounds();
}

bool letsThrough(const Hole& hole, rt::Point point) {
    if (const auto* rectangle = std::get_if<Rectangle>(&hole)) return rectangle->containsPoint(point);
    if (const auto* circle = std::get_if<Circle>(&hole)) return circle->containsPoint(point);
    const rt::Rect area = boundsOf(hole);
    return point.x >= area.x && point.x <= area.right() && point.y >= area.y && point.y <= area.bottom();
}

bool isClickable(const Hole& hole) {
    return letsThrough(hole, boundsOf(hole).center());
}

}  // namespace game::hole
