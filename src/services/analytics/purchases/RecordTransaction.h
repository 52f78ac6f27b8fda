#pragma once
#include "runtime/core/Object.h"
#include "services/analytics/purchases/MTXTrackingData.h"

namespace game {

namespace gs {
class GSPlatformHelper;
}

struct ExternalSession {
    std::string id() const { return std::to_string(startDate / 1000); }

    std::int64_t startDate = 0;  // milliseconds
    std::string appId;
};

// A purchase in the form in which it is sent.
struct MTXInternalTrackingData {
    static constexpr std::string_view MARKET_AMAZON = "AM", MARKET_ANDROID = "GO", MARKET_IOS = "IT",
                                      MARKET_FACEBOOK = "FB", MARKET_FACEBOOK_CLOUD = "FB";
    static constexpr std::string_view  // path below the analytics' address
        ANDROID_URL = "android_microtransactions/record_transaction.php",
        IOS_URL = "microtransactions_no_udid/record_transaction.php",
        FACEBOOK_URL = "tallybird_tracking/record_transaction.php";

    // Throws an APIError on the desktop.
    MTXInternalTrackingData(MTXTrackingData, const ExternalSession&, const gs::GSPlatformHelper&);

    bool isValid() const { return !data.productId.empty() && !appId.empty(); }
    rt::Value generateRequestParams() const;  // throws an APIError if the purchase is invalid

    MTXTrackingData data;
    std::string appId, sessionId, advertisingId, marketId, url;
    std::int64_t userDttm = 0;  // seconds
    rt::Value platformValues;
};

// A server address that is always requested by https.
class AnalyticsServerUrl {
public:
    explicit AnalyticsServerUrl(std::string_view url) { ChangeUrl(url); }

    std::string GetURL() const { return "https://" + _address; }
    std::string ChangeUrl(std::string_view url);
    void RegisterSuccess() { _failures = 0; }
    void RegisterFailure() { ++_failures; }
    int failures() const { return _failures; }  // failures in a row

private:
    std::string _address;
    int _failures = 0;
};

// Posts a purchase, in at most two attempts.
class RecordTransaction : public rt::Object {
public:
    void send(const MTXInternalTrackingData&, bool fromRetry = false);

private:
    std::optional<AnalyticsServerUrl> _server;
};

}  // namespace game
