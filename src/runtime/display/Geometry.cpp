#include "runtime/display/Geometry.h"

namespace rt {

Color mix(Color from, Color to, float share) {
    Color mixed = 0;
    for (const int shift : {16, 8, 0}) {
        const float channel = std::lerp(float(from >> shift & 255), float(to >> shift & 255), share);
        mixed |= Color(std::clamp(channel, 0.f, 255.f) + 0.5f) << shift;
    }
    return mixed;
}

Matrix Matrix::placing(Point position, Point pivot, float scaleX, float scaleY, float angle) {
    Matrix m = scaling(scaleX, scaleY);
    if (angle != 0) {
        const float cosine = std::cos(angle), sine = std::sin(angle);
        m = {cosine * scaleX, sine * scaleX, -sine * scaleY, cosine * scaleY};
    }
    const Point offset = position - m.apply(pivot);
    m.tx = offset.x;
    m.ty = offset.y;
    return m;
}

Rect Matrix::apply(const Rect& rect) const {
    const Point center = apply(rect.center());
    const float width = std::abs(a * rect.width) + std::abs(c * rect.height);
    const float height = std::abs(b * rect.width) + std::abs(d * rect.height);
    return {center.x - width / 2, center.y - height / 2, width, height};
}

Matrix Matrix::inverted() const {
    const float det = determinant();
    if (det == 0) return {0, 0, 0, 0};
    return {d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
}

}  // namespace rt
