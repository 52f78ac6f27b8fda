#include "features/level/tuning/DynamicTuningService.h"

#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "runtime/net/Http.h"

namespace game {

using rt::Value;

namespace {

Value textOrNull(std::string_view text) {
    return text.empty() ? Value(nullptr) : Value(text);
}

bool isAcceptable(const Value& answer, const Value& defaultValues) {
    const std::string status = answer["status"].toString();
    if (!status.starts_with("OK") && !status.starts_with("2")) return false;
    return std::ranges::all_of(answer["returnValueMap"].members(), [&](const auto& member) {
        const auto& [name, value] = member;
        const Value& fallback = defaultValues[name];
        return fallback.isNumber() || fallback.isBool() || fallback.isText();
    });
}

}  // namespace

std::string UIDUtil::createUID() {
    std::string uid = "xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx";
    for (char& place : uid)
        if (place == 'x') place = rt::runtime().random().pick(std::string_view("ABCDEF0123456789"));
    return uid;
}

const rt::FieldList& DtsConfig::fields() {
    using T = DtsConfig;
    static const rt::FieldList list{{"dtsEnabled", &T::dtsEnabled},
                                    {"dtsDomain", &T::dtsDomain},
                                    {"dtsPath", &T::dtsPath},
                                    {"dtsTimeoutMS", &T::dtsTimeoutMS},
                                    {"enabledFunctions", &T::enabledFunctions},
                                    {"functionSpecificConfigs", &T::functionSpecificConfigs},
                                    {"triggerToFunctionName", &T::triggerToFunctionName}};
    return list;
}

FunctionResponse FunctionResponse::buildFunctionResponse(Value returnValue, std::string_view returnMethod,
                                                         std::string_view requestUUID,
                                                         const Value& serviceResponse) {
    constexpr std::pair<const char*, const char*> REPORTED[] = {
        {"functionName", "functionName"}, {"configName", "configName"},
        {"inputs", "inputValueMap"},      {"serviceOutputs", "returnValueMap"},
        {"modelVersion", "version"},      {"miscIdentifiers", "miscIdentifiers"}};

    FunctionResponse response{.returnValue = returnValue, .AnalyticsObject = Value::object()};
    response.updateAnalyticsObjectAfterCopyFromClientCache(returnMethod, requestUUID);
    Value& analytics = response.AnalyticsObject.set("returnValue", returnValue);
    if (serviceResponse.has("serverTimeStamp")) analytics.set("serverTS", serviceResponse["serverTimeStamp"]);
    for (const auto& [name, source] : REPORTED)
        analytics.set(name, serviceResponse[source].toBool() ? serviceResponse[source] : Value(""));
    return response;
}

void FunctionResponse::updateAnalyticsObjectAfterCopyFromClientCache(std::string_view method,
                                                                     std::string_view requestUUID) {
    returnMethod = method;
    RequestUuid = requestUUID;
    AnalyticsObject.set("clientTS", rt::now()).set("requestUUID", requestUUID).set("returnMethod", method);
}

bool DynamicTuningService::dtsFunctionIsEnabled(std::string_view functionName, const DtsConfig& config) {
    return std::ranges::count(config.enabledFunctions, functionName);
}

DefaultDynamicTuningService::DefaultDynamicTuningService(std::string_view gameId, DtsConfig config,
                                                         std::string_view judi, std::string_view deviceId)
    : _config(std::move(config)), _identifiers(Value::object({{"gameId", gameId},
                                                              {"deviceId", textOrNull(deviceId)},
                                                              {"judi", textOrNull(judi)},
                                                              {"dtsVersion", DTS_VERSION}})) {
    if (_config.dtsDomain.empty() || _config.dtsPath.empty()) _config.dtsEnabled = false;
}

void DefaultDynamicTuningService::requestFunctionEvaluation(FunctionRequest asked) {
    if (FunctionResponse* cached = tryGetFromClientDrivenCache(asked);
        cached && asked.returnCachedValueForFunctionIfExists)
        return returnCachedValue(asked, *cached);
    if (!_config.dtsEnabled || !dtsFunctionIsEnabled(asked.functionName, _config))
        return returnFailImmediately(asked);

    const Value call = Value::object({{"name", asked.functionName}, {"clientValues", asked.clientValues}});
    const Value body =
        Value::object({{"requests", Value::object().set(asked.uuid, call)}, {"identifiers", _identifiers}});
    request({.url = _config.dtsDomain + _config.dtsPath,
             .body = rt::toJson(body),
             .headers = {{"Content-Type", "application/json"}},
             .timeout = _config.dtsTimeoutMS})
        .then([this, asked](const rt::HttpResponse& reply) {
            reply.ok() ? dtsNetworkCallback(asked, reply.body) : returnFailImmediately(asked);
        });
}

void DefaultDynamicTuningService::returnCachedValue(const FunctionRequest& asked, FunctionResponse& cached) {
    cached.updateAnalyticsObjectAfterCopyFromClientCache(FunctionResponse::CACHE, asked.uuid);
    deliver(asked, FunctionResponse(cached));
}

void DefaultDynamicTuningService::dtsNetworkCallback(const FunctionRequest& asked,
                                                     std::string_view responseJson) {
    const Value answer = rt::tryParseJson(responseJson).value_or(Value())["responses"][asked.uuid];
    if (!isAcceptable(answer, asked.defaultValues)) return returnFailImmediately(asked, answer);
    const auto response = FunctionResponse::buildFunctionResponse(
        answer["returnValueMap"], FunctionResponse::SERVICE, asked.uuid, answer);
    // `_clientDrivenCache` may answer later requests. So it gets only values that came from the service,
    // never the defaults that are delivered after a failure.
    addToClientDrivenCache(asked, response);
    deliver(asked, response);
}

void DefaultDynamicTuningService::returnFailImmediately(const FunctionRequest& asked,
                                                        const Value& serviceResponse) {
    deliver(asked, FunctionResponse::buildFunctionResponse(asked.defaultValues, FunctionResponse::DEFAULT,
                                                           asked.uuid, serviceResponse));
}

void DefaultDynamicTuningService::deliver(const FunctionRequest& asked, const FunctionResponse& response) {
    addFunctionResponseToCache(response);
    if (asked.onComplete) asked.onComplete(response);
}

FunctionResponse
DefaultDynamicTuningService::tryGetValueFromResponseCacheFromUUID(const std::string& uuid) const {
    const auto found = _responsesByUuid.find(uuid);
    return found == _responsesByUuid.end() ? FunctionResponse() : found->second;
}

void DefaultDynamicTuningService::addFunctionResponseToCache(const FunctionResponse& response) {
    if (!response.RequestUuid.empty()) _responsesByUuid[response.RequestUuid] = response;
}

void DefaultDynamicTuningService::addToClientDrivenCache(const FunctionRequest& asked,
                                                         const FunctionResponse& response) {
    if (asked.cacheIdentifier && (asked.cacheOverride || !tryGetFromClientDrivenCache(asked)))
        _clientDrivenCache[{asked.functionName, *asked.cacheIdentifier}] = response;
}

FunctionResponse* DefaultDynamicTuningService::tryGetFromClientDrivenCache(const FunctionRequest& asked) {
    if (!asked.cacheIdentifier) return nullptr;
    const auto found = _clientDrivenCache.find({asked.functionName, *asked.cacheIdentifier});
    return found == _clientDrivenCache.end() ? nullptr : &found->second;
}

}  // namespace game
