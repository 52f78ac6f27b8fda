#pragma once
#include "runtime/core/EventDispatcher.h"
#include "services/analytics/client/AnalyticsLoaders.h"
#include "services/analytics/client/PlatformHelper.h"

namespace game {

// The analytics client. It first asks the service for its settings. Until that request has succeeded or
// failed, sessions and events wait. Then it queues events and has them posted in batches. Wrong use throws a
// runtime_error.
class AnalyticsManager : public rt::EventDispatcher {
public:
    static constexpr rt::Name NAME = "Analytics.AnalyticsManager";
    static constexpr std::string_view VERSION = "1.8.5";
    static constexpr rt::Message<std::int64_t> EVENT_SESSION_ID_AVAILABLE{"EVENT_SESSION_ID_AVAILABLE"};

    static AnalyticsManager& sharedInstance();

    void init(std::string_view appId, std::string_view appVersion, const rt::Value& values);
    void startSession();
    void endSession();
    std::int64_t getSessionId() const { return _sessionId; }  // the session's start time, in seconds

    void trackEvent(std::string_view id, rt::Value values = {});
    // If an event with this id and the same values for `keyList` is queued, adds the values for
    // `cumulativeList` to it. Both lists are names separated by commas.
    void trackCumulativeEvent(std::string_view id, rt::Value values, std::string_view keyList,
                              std::string_view cumulativeList);
    void flush();

private:
    enum class Setup { NotInitialised, WaitingForDiscovery, Finished };

    void discover(int attempt);
    bool takeSettings(const std::string& body);
    void finishSetup();
    void requireInit() const;
    bool admits(std::string_view id, const rt::Value& values);

    std::string _appId, _appVersion, _bundleId;
    std::optional<PlatformHelper> _helper;
    Setup _setup = Setup::NotInitialised;
    int _batchSize = 5;
    bool _denied = false;
    std::vector<std::string> _deniedIds;
    bool _sessionStarted = false, _startDeferred = false, _endDeferred = false;
    std::int64_t _sessionId = 0;
    std::vector<Events> _waiting;
};

}  // namespace game
