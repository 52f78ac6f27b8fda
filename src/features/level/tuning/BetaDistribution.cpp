#include "features/level/tuning/BetaDistribution.h"

#include <algorithm>
#include <cmath>

namespace game {

BetaDistribution::BetaDistribution(double alpha, double beta, rt::Random& random) {
    if (!(alpha > 0 && beta > 0 && std::isfinite(alpha + beta))) return;
    _samples.resize(_maxSampleSize);
    for (double& each : _samples) each = sample(alpha, beta, random);
}

// Cheng's rejection algorithm BA.
double BetaDistribution::sample(double a, double b, rt::Random& random) {
    constexpr double LN_4 = 1.3862944;
    const double s = a + b;
    const double q = std::min(a, b) <= 1 ? std::max(1 / a, 1 / b) : std::sqrt((s - 2) / (2 * a * b - s));
    const double g = a + 1 / q;
    double w = 0;
    for (int attempt = 0; attempt < _sanityCounterMaxValue; ++attempt) {
        const double u1 = random.uniform(), u2 = random.uniform();
        const double v = q * std::log(u1 / (1 - u1));
        w = a * std::exp(v);
        if (s * std::log(s / (b + w)) + g * v - LN_4 >= std::log(u1 * u1 * u2)) break;
    }
    return w / (b + w);
}

double BetaDistribution::cumulativeDistribution(double x) const {
    return double(std::ranges::count_if(_samples, [x](double each) { return each < x; })) / _maxSampleSize;
}

double BetaDistributionProgressionCurve::evaluate(double t) const {
    return _distribution.cumulativeDistribution(std::clamp(t, 0.0, 1.0));
}

double BetaDistributionProgressionCurve::evaluateMoves(int currentMove, int totalMove) const {
    return evaluate(double(currentMove) / totalMove);
}

}  // namespace game
