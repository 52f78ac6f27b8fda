#include "runtime/clock/Path.h"

#include <array>

namespace rt {

Path Path::through(const std::vector<Point>& points) {
    if (points.size() < 3) return bezier(points);
    Path path;
    for (std::size_t i = 0; i + 1 < points.size(); ++i) {
        const Point before = points[i ? i - 1 : 0], from = points[i], to = points[i + 1];
        const Point beyond = points[std::min(i + 2, points.size() - 1)];
        path.addCurve(
            std::array{from, from + (to - before) * (1 / 6.f), to - (beyond - from) * (1 / 6.f), to});
    }
    return path;
}

Path Path::bezier(const std::vector<Point>& points) {
    Path path;
    if (!points.empty()) path.addCurve(points);
    return path;
}

Path Path::soft(const std::vector<Point>& points) {
    if (points.size() < 4) return bezier(points);
    Path path;
    Point from = points.front();
    for (std::size_t i = 1; i + 1 < points.size(); ++i) {
        const Point to = i + 2 == points.size() ? points.back() : lerp(points[i], points[i + 1], 0.5f);
        path.addCurve(std::array{from, points[i], to});
        from = to;
    }
    return path;
}

void Path::addCurve(std::span<const Point> controls) {
    constexpr int LEGS = 32;
    std::vector<Point> work;
    for (int leg = 0; leg <= LEGS; ++leg) {
        work.assign(controls.begin(), controls.end());
        for (std::size_t count = work.size() - 1; count > 0; --count)
            for (std::size_t i = 0; i < count; ++i) work[i] = lerp(work[i], work[i + 1], float(leg) / LEGS);

        const float step = _points.empty() ? 0 : (work[0] - _points.back()).length();
        if (!_points.empty() && step < 1e-4f) continue;
        _distances.push_back(length() + step);
        _points.push_back(work[0]);
    }
}

std::size_t Path::legAt(float distance) const {
    return std::size_t(std::upper_bound(_distances.begin() + 1, _distances.end() - 1, distance) -
                       _distances.begin() - 1);
}

Point Path::at(float share) const {
    if (_points.size() < 2) return _points.empty() ? Point{} : _points[0];
    const float distance = share * length();
    const std::size_t leg = legAt(distance);
    const float legLength = _distances[leg + 1] - _distances[leg];
    return lerp(_points[leg], _points[leg + 1], legLength > 0 ? (distance - _distances[leg]) / legLength : 0);
}

float Path::angleAt(float share) const {
    if (_points.size() < 2) return 0;
    const std::size_t leg = legAt(share * length());
    return (_points[leg + 1] - _points[leg]).angle();
}

}  // namespace rt
