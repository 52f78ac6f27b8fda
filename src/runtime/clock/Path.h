#pragma once
#include "runtime/display/Geometry.h"

#include <span>
#include <vector>

namespace rt {

// A curve that is followed at constant speed.
class Path {
public:
    Path() = default;
    static Path through(const std::vector<Point>& points);  // smooth, touching every point
    static Path bezier(const std::vector<Point>& points);   // one curve: start, any number of controls, end
    static Path soft(const std::vector<Point>& points);     // from first to last, pulled towards the others

    Point at(float share) const;  // after this share of the length; beyond 0..1 the path goes on straight
    float angleAt(float share) const;
    float length() const { return _distances.empty() ? 0 : _distances.back(); }
    Point end() const { return at(1); }

private:
    void addCurve(std::span<const Point> controls);
    std::size_t legAt(float distance) const;

    std::vector<Point> _points;
    std::vector<float> _distances;  // from the start to each point
};

}  // namespace rt
