#include "services/analytics/LoggingManager.h"

#include "services/Singleton.h"
#include "services/analytics/Logging.h"

namespace game {

LoggingManager& Singleton::loggingManager() {
    return service<LoggingManager>();
}

Config<LoggingManagerConfigVO> LoggingManagerConfigVO::get() {
    return BootstrapConfig::getConfig<LoggingManagerConfigVO>(ConfigsNames::LOGGING_MANAGER_CONFIG);
}

const rt::FieldList& LoggingManagerConfigVO::fields() {
    using VO = LoggingManagerConfigVO;
    static const rt::FieldList list{{"enabled", &VO::enabled},           {"loadingInfo", &VO::loadingInfo},
                                    {"requestStart", &VO::requestStart}, {"quests", &VO::quests},
                                    {"pregame", &VO::pregame},           {"levelMetrics", &VO::levelMetrics},
                                    {"userInfo", &VO::userInfo},         {"deltaInfo", &VO::deltaInfo},
                                    {"eventsInfo", &VO::eventsInfo},     {"featuresInfo", &VO::featuresInfo}};
    return list;
}

bool LoggingManager::isFeatureEnabled(std::string_view featureId) const {
    const auto config = LoggingManagerConfigVO::get();
    return config->enabled && rt::writeRecord(*config)[featureId].toBool(true);
}

void LoggingManager::logMessage(std::string_view featureId, std::string_view message) const {
    if (isFeatureEnabled(featureId)) logger.error("%s", std::string(message).c_str());
}

void LoggingManager::logInKibana(std::string_view featureId, std::source_location place) const {
    if (isFeatureEnabled(featureId)) logger.error("%s", Logging::linePrefix(place).c_str());
}

void LoggingManager::logInKibanaInfo(std::string_view featureId) const {
    if (!isFeatureEnabled(featureId)) return;
    const std::string sections = snapshot(*LoggingManagerConfigVO::get());
    if (!sections.empty()) logger.error("\n%s", sections.c_str());
}

}  // namespace game
