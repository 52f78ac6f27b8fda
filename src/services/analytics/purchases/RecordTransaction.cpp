#include "services/analytics/purchases/RecordTransaction.h"

#include "data/Log.h"
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "runtime/clock/TimeSource.h"
#include "runtime/net/Http.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/analytics/purchases/GSPlatformHelper.h"
#include "services/gs/GS.h"
#include "services/gs/core/APIError.h"
#include "services/gs/core/PlatformUtils.h"

namespace game {
namespace {

using rt::Value;
using namespace gs::PlatformUtils;

constexpr rt::Logger LOG = rt::getLogger("RecordTransaction");

std::string encoded(const Value& form) {
    std::string text;
    for (const auto& [name, value] : form.members())
        text += (text.empty() ? "" : "&") + name + "=" + rt::urlEncode(value.toString());
    return text;
}

Value withoutProof(Value form) {
    for (const char* proof : {"response", "transaction_data", "store_transaction_id"}) form.remove(proof);
    return form;
}

}  // namespace

MTXInternalTrackingData::MTXInternalTrackingData(MTXTrackingData purchase, const ExternalSession& session,
                                                 const gs::GSPlatformHelper& helper)
    : data(std::move(purchase)), appId(session.appId), sessionId(session.id()),
      advertisingId(helper.getAdvertisingId()),
      url(Singleton::gameConfig().descriptor["analyticsUrl"].toString()), userDttm(rt::now() / 1000) {
    const auto device = [](const char* member) { return getDeviceInfo()[member].toString(); };
    const std::string_view platform = getPlatform();
    if (platform == PLATFORM_ANDROID) {
        url += ANDROID_URL;
        marketId = data.isAmazon ? MARKET_AMAZON : MARKET_ANDROID;
        platformValues = Value::object(
            {{"iphone_id", device("androidId")}, {"response", data.responseCode}, {"judi", device("judi")}});
    } else if (platform == PLATFORM_IOS) {
        url += IOS_URL;
        marketId = MARKET_IOS;
        platformValues = Value::object({{"idfv", device("identifierForVendor")},
                                        {"transaction_data", data.responseCode},
                                        {"judi", device("judi")}});
    } else if (platform == PLATFORM_WEB) {
        url += FACEBOOK_URL;
        marketId = MARKET_FACEBOOK;
        const std::string socialId = Singleton::gs().socialId();
        platformValues =
            Value::object({{"iphone_id", socialId.substr(std::min<std::size_t>(2, socialId.size()))},
                           {"response", data.responseCode}});
    } else {
        throw APIError(std::string("invalid platform ").append(platform));
    }
}

Value MTXInternalTrackingData::generateRequestParams() const {
    if (!isValid()) throw APIError("invalid MTX params");
    const std::pair<const char*, std::string> fields[] = {{"app_id", appId},
                                                          {"app_store_id", data.productId},
                                                          {"quantity", std::to_string(data.quantity)},
                                                          {"store_transaction_id", data.storeTransactionId},
                                                          {"loccountry_cd", data.loccountryCd},
                                                          {"loccurr_cd", data.loccurrCd},
                                                          {"loccurr_val", data.loccurrVal},
                                                          {"market_id", marketId},
                                                          {"session_id", sessionId},
                                                          {"user_dttm", std::to_string(userDttm)},
                                                          {"advertising_id", advertisingId}};
    Value form = Value::object();
    for (const auto& [name, text] : fields)
        if (!text.empty()) form.set(name, text);
    for (const auto& [name, value] : platformValues.members()) form.set(name, value);
    if (!data.productDetails.isNothing()) form.set("product_details", rt::toJson(data.productDetails));
    return form;
}

std::string AnalyticsServerUrl::ChangeUrl(std::string_view url) {
    _address = rt::StringUtil::replaceAll(rt::StringUtil::replaceAll(url, "https://", ""), "http://", "");
    return GetURL();
}

// A request that timed out may have arrived, so it is not sent again.
void RecordTransaction::send(const MTXInternalTrackingData& record, bool fromRetry) {
    if (!_server) _server.emplace(record.url);
    request({.url = _server->GetURL(),
             .body = encoded(record.generateRequestParams()),
             .headers = {{"Content-Type", "application/x-www-form-urlencoded"}}})
        .then([this, record, fromRetry](const rt::HttpResponse& response) {
            if (response.ok() && response.status <= 201) {
                _server->RegisterSuccess();
                return LOG.info("Record transaction sent successfully");
            }
            const bool timedOut = response.failure == rt::HttpResponse::Failure::TimedOut;
            if (!timedOut) _server->RegisterFailure();
            if (timedOut || fromRetry)
                return LOG.info("couldn't send record transaction. %s",
                                encoded(withoutProof(record.generateRequestParams())).c_str());
            LOG.info("send retry");
            send(record, true);
        });
}

}  // namespace game
