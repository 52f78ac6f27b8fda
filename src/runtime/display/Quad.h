#pragma once
#include "runtime/display/DisplayObject.h"

#include <array>

namespace rt {

// A rectangle of one colour, or with a gradient from top to bottom.
class Quad : public DisplayObject {
public:
    struct Shade {
        Color color = WHITE;
        float alpha = 1;
    };
    enum Corner { TopLeft, TopRight, BottomRight, BottomLeft };

    explicit Quad(float width = 1, float height = 1, Color color = WHITE);

    Color color() const { return _corners[TopLeft].color; }
    void setColor(Color);
    void setVerticalGradient(Shade top, Shade bottom) { _corners = {top, top, bottom, bottom}; }

protected:
    Rect ownBounds() const override { return Rect::of(_size); }
    void draw(Painter&, const Matrix& toScreen, Look) override;

private:
    Size _size;
    std::array<Shade, 4> _corners;
};

}  // namespace rt
