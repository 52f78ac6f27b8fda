#include "services/analytics/purchases/ExternalAnalytics.h"

#include "data/Log.h"
#include "data/formats/Json.h"
#include "runtime/Runtime.h"
#include "runtime/net/Http.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"
#include "services/analytics/client/AnalyticsManager.h"
#include "services/device/PlatformUtil.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/gs/GS.h"
#include "services/gs/core/APIError.h"

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("ExternalAnalytics");

struct Market {
    std::string_view id, folder;
    std::string advertisingId;
    Value platformValues;
};

Market marketOf(const MTXTrackingData& data) {
    const DeviceInfo device = Singleton::vantorMobile().deviceInfo();
    if (PlatformUtil::isAndroid())
        return {
            data.isAmazon ? ExternalAnalytics::MARKET_AMAZON : ExternalAnalytics::MARKET_ANDROID,
            "android_microtransactions", device.idfa,
            Value::object(
                {{"iphone_id", device.androidId}, {"response", data.responseCode}, {"judi", device.judi}})};
    if (PlatformUtil::isiOS())
        return {ExternalAnalytics::MARKET_IOS, "microtransactions_no_udid", device.advertisingIdentifier,
                Value::object({{"idfv", device.identifierForVendor},
                               {"transaction_data", data.responseCode},
                               {"judi", device.judi}})};
    if (!PlatformUtil::isWeb()) throw APIError("invalid platform desktop");
    const std::string socialId = Singleton::gs().socialId();
    return {ExternalAnalytics::MARKET_FACEBOOK, "tallybird_tracking", "",
            Value::object({{"iphone_id", socialId.substr(std::min<std::size_t>(2, socialId.size()))},
                           {"response", data.responseCode}})};
}

Value generateRequestParams(const MTXTrackingData& data, const Market& market) {
    const std::pair<const char*, std::string> fields[] = {
        {"app_id", TrackingConfig::appId()},
        {"app_store_id", data.productId},
        {"quantity", std::to_string(data.quantity)},
        {"store_transaction_id", data.storeTransactionId},
        {"loccountry_cd", data.loccountryCd},
        {"loccurr_cd", data.loccurrCd},
        {"loccurr_val", data.loccurrVal},
        {"market_id", std::string(market.id)},
        {"session_id", std::to_string(AnalyticsManager::sharedInstance().getSessionId())},
        {"user_dttm", std::to_string(rt::runtime().time().now() / 1000)},
        {"advertising_id", market.advertisingId}};
    Value form = Value::object();
    for (const auto& [name, text] : fields)
        if (!text.empty()) form.set(name, text);
    for (const auto& [name, value] : market.platformValues.members()) form.set(name, value);
    if (!data.productDetails.isNothing()) form.set("product_details", rt::toJson(data.productDetails));
    return form;
}

std::string encoded(const Value& form) {
    std::string text;
    for (const auto& [name, value] : form.members())
        text += (text.empty() ? "" : "&") + name + "=" + rt::urlEncode(value.text());
    return text;
}

}  // namespace

void ExternalAnalytics::trackEvent(std::string_view id, const Value& values) {
    try {
        AnalyticsManager::sharedInstance().trackEvent(id, values);
    } catch (const std::runtime_error& error) {
        LOG.error("Error during ExternalAnalytics.trackEvent: %s", error.what());
    }
}

void ExternalAnalytics::trackMTX(const MTXTrackingData& data) {
    const Market market = marketOf(data);
    const Value form = generateRequestParams(data, market);
    if (!form.has("app_store_id") || !form.has("app_id"))
        return LOG.error("tracking data is not valid. pid:%s, mid:%s, appid:%s, sid:%s",
                         data.productId.c_str(), form["market_id"].toString().c_str(),
                         form["app_id"].toString().c_str(), form["session_id"].toString().c_str());
    send(Singleton::gameConfig().descriptor["analyticsUrl"].toString().append(market.folder) +
             "/record_transaction.php",
         form, Attempt::First);
}

// After a time-out it may have arrived, so that is not tried again.
void ExternalAnalytics::send(const std::string& url, const Value& form, Attempt attempt) {
    request({.url = url,
             .body = encoded(form),
             .headers = {{"Content-Type", "application/x-www-form-urlencoded"}}})
        .then([this, url, form, attempt](const rt::HttpResponse& response) {
            if (response.ok() && response.status <= 201)
                return LOG.info("Record transaction sent successfully");
            if (attempt == Attempt::First && response.failure != rt::HttpResponse::Failure::TimedOut) {
                LOG.info("send retry");
                return send(url, form, Attempt::Retry);
            }
            Value harmless = form;
            for (const char* proof : {"response", "transaction_data", "store_transaction_id"})
                harmless.remove(proof);
            LOG.info("couldn't send record transaction. %s", encoded(harmless).c_str());
        });
}

}  // namespace game
