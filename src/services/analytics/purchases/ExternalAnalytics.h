#pragma once
#include "services/analytics/purchases/GSPlatformHelper.h"
#include "services/analytics/purchases/RecordTransaction.h"

namespace game {

// The analytics of the game-services client: passes events to AnalyticsManager, but posts purchases itself.
class ExternalAnalytics : public rt::Object {
public:
    static constexpr rt::Name NAME = "ExternalAnalytics";

    void trackEvent(std::string_view id, const rt::Value& values);
    void trackMTX(const MTXTrackingData&);  // throws an APIError on the desktop

private:
    std::unique_ptr<gs::GSPlatformHelper> _platformHelper;  // created with the first purchase
    const rt::Ref<RecordTransaction> _recordTransaction = rt::make<RecordTransaction>();
};

}  // namespace game
