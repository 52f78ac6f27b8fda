#include "runtime/display/Shape.h"

#include "runtime/paint/Painter.h"

namespace rt {

void Shape::addCircle(Point center, float radius, Fill fill) {
    addRect(Rect{center.x, center.y}.inflated(radius), fill, radius);
}

void Shape::addRect(const Rect& rect, Fill fill, float cornerRadius) {
    if (rect.empty()) return;
    _figures.push_back({rect, std::clamp(cornerRadius, 0.f, std::min(rect.width, rect.height) / 2), fill});
}

DisplayObject* Shape::hitTest(Point local) {
    for (const auto& [rect, radius, fill] : _figures) {
        const Rect core = rect.inflated(-radius);
        const Point nearest{std::max(core.x, std::min(local.x, core.right())),
                            std::max(core.y, std::min(local.y, core.bottom()))};
        if ((local - nearest).length() <= radius) return this;
    }
    return nullptr;
}

Rect Shape::ownBounds() const {
    Rect all = _figures.empty() ? Rect{} : _figures[0].rect;
    for (const Figure& figure : _figures) all = all.united(figure.rect);
    return all;
}

// A fan from the middle to the outline, and a fringe of one pixel in which the colour fades.
void Shape::draw(Painter& painter, const Matrix& toScreen, Look look) {
    const float pixelsPerUnit = std::sqrt(std::abs(toScreen.determinant()));
    if (pixelsPerUnit == 0) return;
    const float halfPixel = 0.5f / pixelsPerUnit;

    for (const Figure& figure : _figures) {
        const auto shade = [&](float alpha) {
            return look * Look{alpha, figure.fill.color, BlendMode::Inherit};
        };
        const Look edge = shade(figure.fill.edgeAlpha.value_or(figure.fill.alpha));
        const Painter::Corner middle{figure.rect.center(), shade(figure.fill.alpha)};
        const float radius = std::max(figure.radius, halfPixel);
        const Rect core = figure.rect.inflated(-radius);
        const Point hubs[] = {
            {core.right(), core.bottom()}, {core.x, core.bottom()}, core.origin(), {core.right(), core.y}};
        const int steps = std::clamp(int(std::sqrt(radius * pixelsPerUnit) * 1.5f), 1, 32);

        Painter::Corner lastInner, lastOuter;
        for (int i = 0; i <= 4 * (steps + 1); ++i) {
            const int quarter = i / (steps + 1) % 4;
            const float angle = (float(quarter) + float(i % (steps + 1)) / float(steps)) * PI / 2;
            const Point outwards{std::cos(angle), std::sin(angle)};
            const Painter::Corner inner{hubs[quarter] + outwards * (radius - halfPixel), edge};
            const Painter::Corner outer{hubs[quarter] + outwards * (radius + halfPixel), shade(0)};
            if (i > 0) {
                painter.fill({middle, lastInner, inner, inner}, toScreen);
                painter.fill({lastInner, lastOuter, outer, inner}, toScreen);
            }
            lastInner = inner;
            lastOuter = outer;
        }
    }
}

}  // namespace rt
