#include "data/MathUtil.h"

#include <algorithm>
#include <numbers>

namespace rt::MathUtil {

using std::numbers::pi;

GridStep gridUnitVector(int x1, int y1, int x2, int y2) {
    const int dx = x2 - x1, dy = y2 - y1;
    const int longer = std::max(std::abs(dx), std::abs(dy));
    return longer == 0 ? GridStep{} : GridStep{dx / longer, dy / longer};
}

bool isPerfectSquare(int number, int rootBelow) {
    if (number < 1) return false;
    const int root = int(std::sqrt(number));
    return root < rootBelow && root * root == number;
}

std::uint32_t cantorPairing(std::uint32_t k1, std::uint32_t k2) {
    const std::uint64_t sum = std::uint64_t(k1) + k2;
    return std::uint32_t(sum * (sum + 1) / 2 + k2);
}

double roundDecimal(double number, int decimals) {
    const double factor = std::trunc(std::pow(10.0, decimals));
    return std::floor(number * factor + 0.5) / factor;
}

double max(double a, double b) {
    return std::isnan(b) ? b : std::max(a, b);
}

double min(double a, double b) {
    return std::isnan(b) ? b : std::min(a, b);
}

static double wrapOnce(double radians) {
    if (radians < -pi) return radians + 2 * pi;
    return radians > pi ? radians - 2 * pi : radians;
}

// A parabola through the sine's zeros and peaks; the last line brings it closer to the sine.
double sineFast(double radians) {
    const double x = wrapOnce(radians);
    const double y = 4 / pi * x - 4 / (pi * pi) * x * std::abs(x);
    return 0.225 * (y * std::abs(y) - y) + y;
}

double cosineFast(double radians) {
    return sineFast(wrapOnce(radians) + pi / 2);
}

}  // namespace rt::MathUtil
