#include "services/analytics/purchases/ExternalAnalytics.h"

#include "data/Log.h"
#include "services/Singleton.h"
#include "services/analytics/client/AnalyticsManager.h"
#include "services/gs/GS.h"
#include "services/gs/core/Environment.h"
#include "services/gs/core/Injector.h"

namespace game {

static constexpr rt::Logger LOG = rt::getLogger("ExternalAnalytics");

void ExternalAnalytics::trackEvent(std::string_view id, const rt::Value& values) {
    try {
        AnalyticsManager::sharedInstance().trackEvent(id, values);
    } catch (const std::runtime_error& error) {
        LOG.error("Error during ExternalAnalytics.trackEvent: %s", error.what());
    }
}

void ExternalAnalytics::trackMTX(const MTXTrackingData& data) {
    const rt::Value analytics = Singleton::gs().services().get<gs::Environment>().startupInfo()["analytics"];
    if (!_platformHelper) _platformHelper = gs::PlatformHelperFactory::getPlatformHelper(analytics);
    const ExternalSession session{AnalyticsManager::sharedInstance().getSessionId() * 1000,
                                  analytics["id"].toString()};
    const MTXInternalTrackingData record(data, session, *_platformHelper);
    if (!record.isValid())
        return LOG.error("tracking data is not valid. pid:%s, mid:%s, appid:%s, sid:%s",
                         data.productId.c_str(), record.marketId.c_str(), record.appId.c_str(),
                         record.sessionId.c_str());
    _recordTransaction->send(record);
}

}  // namespace game
