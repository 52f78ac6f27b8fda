#include "features/level/tuning/PIDManager.h"

#include "runtime/Runtime.h"

namespace game {

double PIDController::calculate(double setPoint, double measuredValue) {
    const double error = setPoint - measuredValue;
    _integral += error * _settings.dt;
    const double slope = (error - std::exchange(_previousError, error)) / _settings.dt;
    const double output = _settings.kp * error + _settings.ki * _integral + _settings.kd * slope;
    return output > _settings.max ? _settings.max : output < _settings.min ? _settings.min : output;
}

void PIDManager::registerPIDController(const std::string& registerKey, double alpha, double beta,
                                       const PIDObjectiveDef& objective) {
    _loops.insert_or_assign(registerKey,
                            Loop{{alpha, beta, rt::runtime().random()}, PIDController(objective)});
    _targetCompletionFraction = objective.pidTargetCompletionFraction;
}

double PIDManager::calculate(const std::string& registerKey, int currentMove, int totalMoves,
                             double completion) {
    const auto found = _loops.find(registerKey);
    if (found == _loops.end()) return 0;
    auto& [curve, controller] = found->second;
    const double setPoint = curve.evaluateMoves(currentMove, totalMoves) * _targetCompletionFraction;
    const double output = controller.calculate(setPoint, completion);
    return std::isnan(output) ? 0 : output;
}

}  // namespace game
