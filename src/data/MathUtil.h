// What the standard library lacks. Random functions take a generator, so equal seeds give equal results.
#pragma once
#include "data/Random.h"

#include <cmath>
#include <functional>
#include <optional>
#include <ranges>
#include <string>

namespace rt::MathUtil {

constexpr double distance2(double x1, double y1, double x2, double y2) {
    return (x1 - x2) * (x1 - x2) + (y1 - y2) * (y1 - y2);
}
inline double distance(double x1, double y1, double x2, double y2) {
    return std::sqrt(distance2(x1, y1, x2, y2));
}
inline int gridDistance(int x1, int y1, int x2, int y2) {
    return std::abs(x1 - x2) + std::abs(y1 - y2);
}

struct GridStep {
    int x = 0, y = 0;
    bool operator==(const GridStep&) const = default;
};
// A step of one cell towards x2, y2, along the longer axis; diagonal if both distances are equal.
GridStep gridUnitVector(int x1, int y1, int x2, int y2);

bool isPerfectSquare(int number, int rootBelow = 10);
std::uint32_t cantorPairing(std::uint32_t k1, std::uint32_t k2);
double roundDecimal(double number, int decimals);  // a half goes up

constexpr int sign(double number) {
    return (number > 0) - (number < 0);
}
constexpr double interpolate(double x0, double y0, double x1, double y1, double x) {
    return y0 + (x - x0) * (y1 - y0) / (x1 - x0);
}

// Unlike std::max and std::min, these return NaN if either number is NaN.
double max(double, double);
double min(double, double);

// Accurate to about 0.001, for angles of at most one and a half turns either way.
double sineFast(double radians);
double cosineFast(double radians);

inline double randomBetween(Random& random, double a, double b) {
    return random.between(min(a, b), max(a, b));
}

template <class List>
std::optional<std::ranges::range_value_t<List>> randomSelect(Random& random, const List& list) {
    if (std::empty(list)) return std::nullopt;
    return random.pick(list);
}

// A random index, its probability in proportion to its weight; none when all weights are 0.
template <class List, class WeightOf = std::identity>
std::optional<std::size_t> rouletteSelectFromArray(Random& random, const List& list, WeightOf weightOf = {}) {
    const auto weigh = [&](const auto& entry) {
        return std::fmax(0.0, double(std::invoke(weightOf, entry)));
    };
    double total = 0;
    for (const auto& entry : list) total += weigh(entry);

    const double ball = random.uniform() * total;
    double reached = 0;
    std::size_t index = 0;
    for (const auto& entry : list) {
        reached += weigh(entry);
        if (reached > ball) return index;
        ++index;
    }
    return std::nullopt;
}

// A random key of a map, its probability in proportion to its weight; none when all weights are 0.
template <class Map>
std::optional<typename Map::key_type> rouletteSelect(Random& random, const Map& weights) {
    const auto index =
        rouletteSelectFromArray(random, weights, [](const auto& entry) { return entry.second; });
    if (!index) return std::nullopt;
    return std::next(weights.begin(), *index)->first;
}

}  // namespace rt::MathUtil
