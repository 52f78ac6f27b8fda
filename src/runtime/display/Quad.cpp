#include "runtime/display/Quad.h"

#include "runtime/paint/Painter.h"

namespace rt {

Quad::Quad(float width, float height, Color color) : _size{width, height} {
    setColor(color);
}

void Quad::setColor(Color color) {
    for (Shade& corner : _corners) corner.color = color;
}

void Quad::draw(Painter& painter, const Matrix& toScreen, Look look) {
    const auto corner = [&](Corner which, float x, float y) {
        return Painter::Corner{{x, y},
                               look * Look{_corners[which].alpha, _corners[which].color, BlendMode::Inherit}};
    };
    painter.fill({corner(TopLeft, 0, 0), corner(TopRight, _size.width, 0),
                  corner(BottomRight, _size.width, _size.height), corner(BottomLeft, 0, _size.height)},
                 toScreen);
}

}  // namespace rt
