#pragma once
#include <algorithm>
#include <span>
#include <vector>

namespace game {

// The binomial coefficient.
constexpr double chooses(int n, int k) {
    double product = 1;
    for (int i = 1; i <= std::min(k, n - k); ++i) product = product * (n - i + 1) / i;
    return product;
}

// A Bezier curve of any degree over numbers or points.
template <class T> class BezierCurve {
public:
    BezierCurve() = default;
    explicit BezierCurve(std::span<const T> controls) {
        const int degree = int(controls.size()) - 1;
        for (int i = 0; i <= degree; ++i) _weighted.push_back(controls[i] * float(chooses(degree, i)));
    }

    bool empty() const { return _weighted.empty(); }
    T getBezier(float t) const {
        T sum{};
        float power = 1;
        for (const T& control : _weighted) {
            sum = sum * (1 - t) + control * power;
            power *= t;
        }
        return sum;
    }

private:
    std::vector<T> _weighted;  // each control value times its binomial coefficient
};

}  // namespace game
