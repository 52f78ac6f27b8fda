#pragma once
#include "runtime/core/Object.h"
#include "services/analytics/purchases/MTXTrackingData.h"

namespace game {

// The analytics of the game-services client: it passes events on to the game's client, and records purchases.
class ExternalAnalytics : public rt::Object {
public:
    static constexpr rt::Name NAME = "ExternalAnalytics";
    static constexpr std::string_view MARKET_AMAZON = "AM", MARKET_ANDROID = "GO", MARKET_IOS = "IT",
                                      MARKET_FACEBOOK = "FB";

    void trackEvent(std::string_view id, const rt::Value& values);
    void trackMTX(const MTXTrackingData&);  // tried twice at most; throws an APIError on the desktop

private:
    enum class Attempt { First, Retry };
    void send(const std::string& url, const rt::Value& form, Attempt);
};

}  // namespace game
