// Points, rectangles and matrices of the stage: y runs down, angles run clockwise, in radians.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>

namespace rt {

inline constexpr float PI = 3.14159265358979f;
constexpr float radians(float degrees) {
    return degrees * PI / 180;
}

using Color = std::uint32_t;  // 0xRRGGBB
inline constexpr Color WHITE = 0xffffff;
Color mix(Color from, Color to, float share);

struct Point {
    float x = 0, y = 0;

    constexpr Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    constexpr Point operator-(Point other) const { return {x - other.x, y - other.y}; }
    constexpr Point operator*(float factor) const { return {x * factor, y * factor}; }
    constexpr bool operator==(const Point&) const = default;
    float length() const { return std::sqrt(x * x + y * y); }
    float angle() const { return std::atan2(y, x); }
};

constexpr Point lerp(Point from, Point to, float share) {
    return from + (to - from) * share;
}

struct Size {
    float width = 0, height = 0;

    constexpr bool operator==(const Size&) const = default;
};

struct Margins {
    float left = 0, top = 0, right = 0, bottom = 0;

    constexpr bool operator==(const Margins&) const = default;
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    static constexpr Rect between(float left, float top, float right, float bottom) {
        return {left, top, right - left, bottom - top};
    }
    static constexpr Rect of(Size size) { return {0, 0, size.width, size.height}; }

    constexpr float right() const { return x + width; }
    constexpr float bottom() const { return y + height; }
    constexpr Point origin() const { return {x, y}; }
    constexpr Point center() const { return {x + width / 2, y + height / 2}; }
    constexpr Size size() const { return {width, height}; }
    constexpr bool empty() const { return !(width > 0 && height > 0); }
    constexpr bool contains(Point p) const { return p.x >= x && p.x < right() && p.y >= y && p.y < bottom(); }
    constexpr Rect inflated(float by) const { return {x - by, y - by, width + 2 * by, height + 2 * by}; }
    constexpr Rect united(const Rect& other) const {
        return between(std::min(x, other.x), std::min(y, other.y), std::max(right(), other.right()),
                       std::max(bottom(), other.bottom()));
    }
    constexpr Rect intersected(const Rect& other) const {
        const float left = std::max(x, other.x), top = std::max(y, other.y);
        return {left, top, std::max(0.f, std::min(right(), other.right()) - left),
                std::max(0.f, std::min(bottom(), other.bottom()) - top)};
    }
    constexpr bool operator==(const Rect&) const = default;
};

// x' = a x + c y + tx, y' = b x + d y + ty. `outer * inner` applies inner first.
struct Matrix {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    static constexpr Matrix translation(Point by) { return {1, 0, 0, 1, by.x, by.y}; }
    static constexpr Matrix scaling(float x, float y) { return {x, 0, 0, y, 0, 0}; }
    // Scales and turns about `pivot`, which ends up at `position`.
    static Matrix placing(Point position, Point pivot, float scaleX, float scaleY, float angle);

    constexpr Matrix operator*(const Matrix& m) const {
        return {a * m.a + c * m.b, b * m.a + d * m.b,        a * m.c + c * m.d,
                b * m.c + d * m.d, a * m.tx + c * m.ty + tx, b * m.tx + d * m.ty + ty};
    }
    constexpr Point apply(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    Rect apply(const Rect&) const;  // the box around the transformed rectangle
    constexpr float determinant() const { return a * d - b * c; }
    Matrix inverted() const;  // if there is no inverse, everything maps to 0, 0
    constexpr bool operator==(const Matrix&) const = default;
};

}  // namespace rt
