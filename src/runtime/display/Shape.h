#pragma once
#include "runtime/display/DisplayObject.h"

#include <vector>

namespace rt {

// Circles, rectangles and frames with smooth edges, drawn in the order in which they were added.
class Shape : public DisplayObject {
public:
    struct Fill {
        Color color = WHITE;
        float alpha = 1;
        std::optional<float> edgeAlpha;  // a gradient from the middle outwards
    };

    void addCircle(Point center, float radius, Fill);
    void addRect(const Rect&, Fill, float cornerRadius = 0);
    void addFrame(const Rect&, float thickness, Fill, float cornerRadius = 0);  // centred on the rect's edge
    void clear() { _figures.clear(); }

    DisplayObject* hitTest(Point local) override;

protected:
    Rect ownBounds() const override;
    void draw(Painter&, const Matrix& toScreen, Look) override;

private:
    struct Figure {
        Rect rect;
        float radius;
        Fill fill;
        std::optional<float> frame = {};  // the frame's thickness; if empty, the figure is filled
    };
    std::vector<Figure> _figures;
};

}  // namespace rt
