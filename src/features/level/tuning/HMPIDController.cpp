#include "features/level/tuning/HMPIDController.h"

#include "board/definitions/LevelDef.h"
#include "features/level/tuning/DTSClient.h"
#include "services/bus/BoardEventType.h"

namespace game {
namespace {

std::unique_ptr<PIDAbstractModeModule> initModule(const LevelDef& level, Board& board,
                                                  const Config<PIDConfigVO>& config) {
    const std::string& mode = level.mode;
    if (mode == "order_fulfillment") return std::make_unique<PIDOrderFulfillmentModule>(level, board, config);
    if (mode == "path" || mode == "collect_target" || mode == "clear_tiles")
        return std::make_unique<PIDTopColorsModule>(level, board, config);
    if (mode == "boss_battle") return std::make_unique<PIDBossModule>(level, board, config);
    if (mode == "krzd") return std::make_unique<PIDKRZDModule>(level, board, config);
    return std::make_unique<PIDAbstractModeModule>(level, board, config);
}

}  // namespace

HMPIDController::HMPIDController(const LevelDef& level, Board& board, const Config<PIDConfigVO>& config)
    : enabled(config->enabled), _module(initModule(level, board, config)) {
    const PIDLevelDef& tuning = *config->getLevel(level.numericId, true);
    setPidLevelDef({tuning.toJSONObject(), tuning.difficulty});
}

void HMPIDController::build() {
    Object::build();
    on(bus(), GameLoopEvent::BOARD_READY, [this] { calculate(); });
}

void HMPIDController::calculate() {
    if (enabled) _module->calculate();
}

// A value of -1 means "keep the game's value"; missing and absurd values are treated the same.
void HMPIDController::applyServerValues(const DTSValuesVO& values) {
    constexpr double FLATTEST_CURVE = 0.01, STEEPEST = 1000;
    rt::Value record = pidLevelDef().toJSONObject();
    const auto take = [&record](const char* name, double value, double lowest, double highest) {
        if (lowest <= value && value <= highest) record.set(name, value);
    };
    take("alpha", values.pidBetaDistAlpha, FLATTEST_CURVE, STEEPEST);
    take("beta", values.pidBetaDistBeta, FLATTEST_CURVE, STEEPEST);
    take("kp", values.pidKp, 0, STEEPEST);
    take("pidTargetCompletionFraction", values.pidTargetCompletionFraction, 0, 10);
    serverCall = true;
    setPidLevelDef({record, pidLevelDef().difficulty});
}

rt::Value HMPIDController::getValues() const {
    return rt::Value(_module->getValues()).set("serverCall", serverCall);
}

}  // namespace game
