#pragma once
#include "runtime/display/DisplayObject.h"

#include <vector>

namespace rt {

// Filled circles and rectangles with smooth edges, drawn in the order in which they were added.
class Shape : public DisplayObject {
public:
    struct Fill {
        Color color = WHITE;
        float alpha = 1;
        std::optional<float> edgeAlpha;  // a gradient from the middle outwards
    };

    void addCircle(Point center, float radius, Fill);
    void addRect(const Rect&, Fill, float cornerRadius = 0);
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
    };
    std::vector<Figure> _figures;
};

}  // namespace rt
