#pragma once
#include "features/level/tuning/DynamicTuningService.h"
#include "services/config/BootstrapConfig.h"

namespace game {

struct PIDLevelDef;

struct DtsConfigVO : DtsConfig {
    static Config<DtsConfigVO> get();
};

// What the game sends to the tuning service about a round, and its response. A number that cannot be parsed
// is NaN, or 0 in an int.
struct DTSValuesVO {
    rt::Value getDTSRequest() const;  // all values as strings
    void setDTSResponse(const rt::Value& data, rt::Value analytics);
    bool setsMoves() const { return moveCountInt >= 1 && moveCountInt <= 999; }

    int levelIndex = 0;
    int moveCountInt = 0;
    double pidBetaDistAlpha = 0, pidBetaDistBeta = 0;
    double pidTargetCompletionFraction = 0;
    double pidKp = 0;
    rt::Value analyticsObject;
};

namespace NotificationType {
constexpr rt::Message<DTSValuesVO> DTS_RESPONSE_RECEIVED{"dts_response_received"};
}

// Asks the tuning service about one round. If the request is sent, DTS_RESPONSE_RECEIVED follows exactly
// once.
class DTSClient : public rt::Object {
public:
    static constexpr std::string_view GAME_ID = "hollow-mere";

    DTSClient(rt::EventDispatcher& notificationDispatcher, const DtsConfigVO&);

    void roundStart(int levelId, int moveCount, const PIDLevelDef&);
    const std::optional<DTSValuesVO>& getDefaultValues() const { return _defaultValues; }

private:
    std::string getFunctionName() const;
    bool checkIfLevelIsValid(std::string_view functionName, int levelId) const;
    void onComplete(const FunctionResponse&);

    rt::EventDispatcher& _bus;
    rt::Ref<DefaultDynamicTuningService> _service;
    std::optional<DTSValuesVO> _defaultValues;
};

}  // namespace game
