#pragma once
#include "data/Random.h"

#include <vector>

namespace game {

// A beta distribution, approximated by random samples. If a parameter is not above 0, the result is always 0.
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

// Says which share of a level's goals a player should have reached after a given share of the moves.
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
