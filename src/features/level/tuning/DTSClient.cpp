#include "features/level/tuning/DTSClient.h"

#include "data/StringUtil.h"
#include "features/level/tuning/PIDConfigVO.h"
#include "services/device/VantorMobileWrapper.h"

#include <charconv>

namespace game {

using rt::Value;

namespace {

template <class Number> Number leadingNumber(const Value& value, Number otherwise) {
    const std::string whole = value.toString();
    const std::string_view text = rt::StringUtil::trim(whole);
    std::from_chars(text.data(), text.data() + text.size(), otherwise);
    return otherwise;
}

}  // namespace

Config<DtsConfigVO> DtsConfigVO::get() {
    return BootstrapConfig::getConfig<DtsConfigVO>(ConfigsNames::DTS_CONFIG);
}

Value DTSValuesVO::getDTSRequest() const {
    const auto text = [](const Value& number) { return number.toString(); };
    return Value::object({{"levelIndex", text(levelIndex)},
                          {"moveCountInt", text(moveCountInt)},
                          {"pidBetaDistAlpha", text(pidBetaDistAlpha)},
                          {"pidBetaDistBeta", text(pidBetaDistBeta)},
                          {"pidTargetCompletionFraction", text(pidTargetCompletionFraction)},
                          {"pidKp", text(pidKp)}});
}

void DTSValuesVO::setDTSResponse(const Value& data, Value analytics) {
    const double unread = std::nan("");
    levelIndex = leadingNumber(data["levelIndex"], 0);
    moveCountInt = leadingNumber(data["moveCountInt"], 0);
    pidBetaDistAlpha = leadingNumber(data["pidBetaDistAlpha"], unread);
    pidBetaDistBeta = leadingNumber(data["pidBetaDistBeta"], unread);
    pidTargetCompletionFraction = leadingNumber(data["pidTargetCompletionFraction"], unread);
    pidKp = leadingNumber(data["pidKp"], unread);
    analyticsObject = std::move(analytics);
}

DTSClient::DTSClient(rt::EventDispatcher& notificationDispatcher, const DtsConfigVO& config)
    : _bus(notificationDispatcher) {
    const auto device = Singleton::vantorMobile().deviceInfo();
    _service = rt::make<DefaultDynamicTuningService>(GAME_ID, config, device.judi, device.deviceId);
}

void DTSClient::roundStart(int levelId, int moveCount, const PIDLevelDef& tuning) {
    const std::string functionName = getFunctionName();
    if (functionName.empty()) return;
    const PIDObjectiveDef first = tuning.firstObjective();
    _defaultValues = {.levelIndex = levelId,
                      .moveCountInt = moveCount,
                      .pidBetaDistAlpha = tuning.alpha,
                      .pidBetaDistBeta = tuning.beta,
                      .pidTargetCompletionFraction = first.pidTargetCompletionFraction,
                      .pidKp = first.kp};
    if (!_service->dtsConfig().dtsEnabled || !checkIfLevelIsValid(functionName, levelId) ||
        !Singleton::networkAvailable())
        return;
    _service->requestFunctionEvaluation({
        .functionName = functionName,
        .onComplete =
            [client = rt::Weak<DTSClient>(this)](const FunctionResponse& response) {
                client.with([&](DTSClient& self) { self.onComplete(response); });
            },
        .defaultValues = _defaultValues->getDTSRequest(),
        .clientValues = _defaultValues->getDTSRequest(),
        .returnCachedValueForFunctionIfExists = true,
        .cacheIdentifier = std::to_string(levelId),
    });
}

std::string DTSClient::getFunctionName() const {
    const std::vector<std::string>& functions = _service->dtsConfig().enabledFunctions;
    return functions.empty() ? "" : functions.front();
}

// The service tunes only the levels in the function's first range, whose upper end is excluded.
bool DTSClient::checkIfLevelIsValid(std::string_view functionName, int levelId) const {
    const Value range = _service->getDTSFunctionSpecificConfig(functionName)["enabledLevelFunctions"][0];
    return range.isArray() && range[0].toInt(0) <= levelId && levelId < range[1].toInt(999999);
}

void DTSClient::onComplete(const FunctionResponse& response) {
    DTSValuesVO values;
    values.setDTSResponse(response.returnValue, response.AnalyticsObject);
    _bus.send(NotificationType::DTS_RESPONSE_RECEIVED, values);
}

}  // namespace game
