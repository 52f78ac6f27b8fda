#include "runtime/display/Shape.h"

#include "runtime/paint/Painter.h"

namespace rt {

// A point on a rounded corner of the rectangle, after the outline has been moved outwards by `distance`.
// `quarter` is the corner (0: bottom right, then clockwise), `angle` the direction from the corner's centre.
static Point outline(const Rect& rect, float radius, float distance, int quarter, float angle) {
    const float rounding = std::max(radius + distance, 0.f);
    const Rect core = rect.inflated(distance - rounding);
    const Point hubs[] = {
        {core.right(), core.bottom()}, {core.x, core.bottom()}, core.origin(), {core.right(), core.y}};
    return hubs[quarter] + Point{std::cos(angle), std::sin(angle)} * rounding;
}

void Shape::addCircle(Point center, float radius, Fill fill) {
    addRect(Rect{center.x, center.y}.inflated(radius), fill, radius);
}

void Shape::addRect(const Rect& rect, Fill fill, float cornerRadius) {
    if (rect.empty()) return;
    _figures.push_back({rect, std::clamp(cornerRadius, 0.f, std::min(rect.width, rect.height) / 2), fill});
}

void Shape::addFrame(const Rect& rect, float thickness, Fill fill, float cornerRadius) {
    addRect(rect, fill, cornerRadius);
    if (!rect.empty()) _figures.back().frame = thickness;
}

DisplayObject* Shape::hitTest(Point local) {
    for (const auto& [rect, radius, fill, frame] : _figures) {
        const Rect core = rect.inflated(-radius);
        const Point nearest{std::max(core.x, std::min(local.x, core.right())),
                            std::max(core.y, std::min(local.y, core.bottom()))};
        if ((local - nearest).length() <= radius) return this;
    }
    return nullptr;
}

Rect Shape::ownBounds() const {
    Rect all = _figures.empty() ? Rect{} : _figures[0].rect;
    for (const Figure& figure : _figures)
        all = all.united(figure.rect.inflated(figure.frame.value_or(0) / 2));
    return all;
}

// Draws a filled figure as a fan from its middle, and a frame as a band along its outline. At the edges, the
// colour fades out over one pixel.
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
        const float halfFrame = std::max(figure.frame.value_or(0) / 2, halfPixel);
        const std::pair<float, Look> rings[] = {{-halfFrame - halfPixel, shade(0)},
                                                {-halfFrame + halfPixel, edge},
                                                {halfFrame - halfPixel, edge},
                                                {halfFrame + halfPixel, shade(0)},
                                                {-halfPixel, edge},
                                                {halfPixel, shade(0)}};
        const auto drawn = figure.frame ? std::span(rings).first(4) : std::span(rings).last(2);
        const int steps = std::clamp(int(std::sqrt(figure.radius * pixelsPerUnit) * 1.5f), 1, 32);

        std::array<Painter::Corner, 4> last, now;
        for (int i = 0; i <= 4 * (steps + 1); ++i) {
            const int quarter = i / (steps + 1) % 4;
            const float angle = (float(quarter) + float(i % (steps + 1)) / float(steps)) * PI / 2;
            for (std::size_t ring = 0; ring < drawn.size(); ++ring)
                now[ring] = {outline(figure.rect, figure.radius, drawn[ring].first, quarter, angle),
                             drawn[ring].second};
            if (i > 0 && !figure.frame) painter.fill({middle, last[0], now[0], now[0]}, toScreen);
            for (std::size_t ring = 1; i > 0 && ring < drawn.size(); ++ring)
                painter.fill({last[ring - 1], last[ring], now[ring], now[ring - 1]}, toScreen);
            last = now;
        }
    }
}

}  // namespace rt
