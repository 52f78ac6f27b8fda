#pragma once
#include "data/Log.h"
#include "services/config/BootstrapConfig.h"

#include <source_location>

namespace game {

struct LoggingManagerConfigVO {
    bool enabled = false;
    bool loadingInfo = false, requestStart = false, quests = false, pregame = false, levelMetrics = false;
    // Sections of the snapshot that logInKibanaInfo writes.
    bool userInfo = false, deltaInfo = false, eventsInfo = false, featuresInfo = false;

    static Config<LoggingManagerConfigVO> get();
    static const rt::FieldList& fields();
};

// Writes notes to the backend's log. "LoggingManagerConfig" has a switch for each feature.
class LoggingManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "LoggingManager";
    static constexpr rt::Logger logger = rt::getLogger("com.fernlight.framework.utils.LoggingManager");

    bool isFeatureEnabled(std::string_view featureId = {}) const;  // also true for a feature without a switch

    void logMessage(std::string_view featureId = {}, std::string_view message = {}) const;
    void logInKibana(std::string_view featureId = {},
                     std::source_location = std::source_location::current()) const;
    void logInKibanaInfo(std::string_view featureId = {}) const;  // a snapshot of the player

private:
    static std::string snapshot(const LoggingManagerConfigVO&);  // defined in app/developer/LogSnapshot.cpp
};

}  // namespace game
