// The client of the tuning service. A request names a function and the game's own default values. Its
// callback is called exactly once: with the service's values, with cached ones, or with the defaults.
#pragma once
#include "runtime/core/Object.h"

#include <map>

namespace game {

namespace UIDUtil {
std::string createUID();
}

struct DtsConfig {
    static DtsConfig createConfig(const rt::Value& record) { return rt::readRecord<DtsConfig>(record); }

    bool dtsEnabled = false;
    std::string dtsDomain, dtsPath;
    int dtsTimeoutMS = 0;
    std::vector<std::string> enabledFunctions;
    rt::Value functionSpecificConfigs, triggerToFunctionName;

    static const rt::FieldList& fields();
};

struct FunctionResponse {
    static constexpr std::string_view SERVICE = "SERVICE", CACHE = "CACHE", DEFAULT = "DEFAULT";

    static FunctionResponse buildFunctionResponse(rt::Value returnValue, std::string_view returnMethod,
                                                  std::string_view requestUUID,
                                                  const rt::Value& serviceResponse = {});
    void updateAnalyticsObjectAfterCopyFromClientCache(std::string_view method, std::string_view requestUUID);

    rt::Value returnValue;
    std::string returnMethod, RequestUuid;
    rt::Value AnalyticsObject;
};

struct FunctionRequest {
    std::string functionName;
    std::function<void(const FunctionResponse&)> onComplete;
    rt::Value defaultValues = rt::Value::object();  // a response may only contain these names
    rt::Value clientValues = rt::Value::object();
    bool returnCachedValueForFunctionIfExists = false;
    std::optional<std::string> cacheIdentifier;
    bool cacheOverride = false;
    bool useCacheIfTimeout = true;  // not used: after a timeout the result is always the defaults
    std::string uuid = UIDUtil::createUID();
};

class DynamicTuningService : public rt::Object {
public:
    virtual void requestFunctionEvaluation(FunctionRequest) = 0;
    virtual FunctionResponse tryGetValueFromResponseCacheFromUUID(const std::string& uuid) const = 0;
    FunctionResponse tryGetValueFromResponseCache(const FunctionRequest& request) const {
        return tryGetValueFromResponseCacheFromUUID(request.uuid);
    }
    static bool dtsFunctionIsEnabled(std::string_view functionName, const DtsConfig&);
    virtual rt::Value getDTSFunctionSpecificConfig(std::string_view functionName) const = 0;
};

class DefaultDynamicTuningService : public DynamicTuningService {
public:
    static constexpr std::string_view DTS_VERSION = "1.2.0";

    DefaultDynamicTuningService(std::string_view gameId, DtsConfig, std::string_view judi,
                                std::string_view deviceId);

    const DtsConfig& dtsConfig() const { return _config; }  // disabled if it has no address
    void requestFunctionEvaluation(FunctionRequest) override;
    FunctionResponse tryGetValueFromResponseCacheFromUUID(const std::string& uuid) const override;
    rt::Value getDTSFunctionSpecificConfig(std::string_view functionName) const override {
        return _config.functionSpecificConfigs[functionName];
    }
    std::string getFunctionNameForTrigger(std::string_view triggerName) const {
        return _config.triggerToFunctionName[triggerName].toString(triggerName);
    }

private:
    using Slot = std::pair<std::string, std::string>;  // function, cache identifier

    void returnCachedValue(const FunctionRequest&, FunctionResponse&);
    void dtsNetworkCallback(const FunctionRequest&, std::string_view responseJson);
    void returnFailImmediately(const FunctionRequest&, const rt::Value& serviceResponse = {});
    void deliver(const FunctionRequest&, const FunctionResponse&);

    void addFunctionResponseToCache(const FunctionResponse&);
    void addToClientDrivenCache(const FunctionRequest&, const FunctionResponse&);
    FunctionResponse* tryGetFromClientDrivenCache(const FunctionRequest&);

    DtsConfig _config;
    rt::Value _identifiers;
    std::map<std::string, FunctionResponse> _responsesByUuid;
    std::map<Slot, FunctionResponse> _clientDrivenCache;
};

}  // namespace game
