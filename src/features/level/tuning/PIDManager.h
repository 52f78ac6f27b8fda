#pragma once
#include "features/level/tuning/BetaDistribution.h"
#include "features/level/tuning/PIDConfigVO.h"

namespace game {

// The control law. The further the measured value lags behind the set point, the higher is the output.
class PIDController {
public:
    explicit PIDController(PIDObjectiveDef settings) : _settings(std::move(settings)) {}

    double calculate(double setPoint, double measuredValue);
    void reset() { _previousError = _integral = 0; }

private:
    PIDObjectiveDef _settings;
    double _previousError = 0, _integral = 0;
};

// Has a controller and a progression curve for each key, that is, for each colour or piece that is adjusted.
class PIDManager {
public:
    void registerPIDController(const std::string& registerKey, double alpha, double beta,
                               const PIDObjectiveDef&);  // replaces an earlier one for the same key
    double calculate(const std::string& registerKey, int currentMove, int totalMoves, double completion);

private:
    struct Loop {
        BetaDistributionProgressionCurve curve;
        PIDController controller;
    };

    std::map<std::string, Loop> _loops;
    double _targetCompletionFraction = 1;  // shared by all keys; each registration replaces it
};

}  // namespace game
