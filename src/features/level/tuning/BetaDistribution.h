#pragma once
#include "data/Random.h"

#include <vector>

namespace game {

// Approximated by random samples. With a parameter that is not above 0 there are none, and the result is 0.
class BetaDistribution {
public:
    BetaDistribution(double alpha, double beta, rt::Random&);

    double cumulativeDistribution(double x) const;

private:
    static constexpr int _maxSampleSize = 2000;
    static constexpr int _sanityCounterMaxValue = 1000;  // most attempts to draw one sample

    static double sample(double a, double b, rt::Random&);

    std::vector<double> _samples;
};

// How much of a level a player should have done, by the share of the moves that is used up.
class BetaDistributionProgressionCurve {
public:
    BetaDistributionProgressionCurve(double alpha, double beta, rt::Random& random)
        : _distribution(alpha, beta, random) {}

    double evaluate(double t) const;
    double evaluateMoves(int currentMove, int totalMove) const;

private:
    BetaDistribution _distribution;
};

}  // namespace game
