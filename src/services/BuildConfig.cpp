#include "services/BuildConfig.h"

namespace game {

BuildConfig BuildConfig::createReleaseBuildConfig() {
    return {.PAYMENTS_IOS_ENABLE = true, .PAYMENTS_ANDROID_ENABLE = true};
}

BuildConfig BuildConfig::createReleaseAmazonBuildConfig() {
    BuildConfig config = createReleaseBuildConfig();
    config.RATINGS_ENABLE = false;
    return config;
}

BuildConfig BuildConfig::createNormalBuildConfig() {
    return {.RATINGS_ENABLE = false,
            .SHOW_STATS = true,
            .ALLOW_UNLIMITED_REQUESTS = true,
            .LIFE_MANAGER_DEV_MODE = true,
            .LEVEL_MAP_DEV_MODE_BUTTON = true};
}

BuildConfig BuildConfig::createTestBuildConfig() {
    BuildConfig config = createNormalBuildConfig();
    config.TUTORIAL_ENABLED = false;
    config.LEVEL_LOCK_DEV_MODE = true;
    config.LEVEL_MAP_DEV_MODE = true;
    return config;
}

BuildConfig BuildConfig::createDemoBuildConfig() {
    return {.BACK_END_ENABLE = false,
            .FACEBOOK_ENABLE = false,
            .CRM_ENABLE = false,
            .CRM_MANAGER_ENABLED = false,
            .RATINGS_ENABLE = false};
}

}  // namespace game
