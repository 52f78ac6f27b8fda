#pragma once

namespace game {

// The switches that differ between a release and a developer's build: `Singleton::buildConfig()`.
struct BuildConfig {
    static BuildConfig createReleaseBuildConfig();
    static BuildConfig createReleaseAmazonBuildConfig();
    static BuildConfig createNormalBuildConfig();  // for developers
    static BuildConfig createTestBuildConfig();    // for developers, with every level open and no tutorial
    static BuildConfig createDemoBuildConfig();    // connects to no server

    bool MOBILE_BUILD = true;  // false: the game runs in a web page
    bool BACK_END_ENABLE = true;
    bool FACEBOOK_ENABLE = true;
    bool CRM_ENABLE = true;
    bool CRM_MANAGER_ENABLED = true;
    bool POPUP_MANAGER_ENABLED = true;
    bool WEB_BUTTONS_ENABLED = true;
    bool RATINGS_ENABLE = true;
    bool TUTORIAL_ENABLED = true;
    bool PAYMENTS_FACEBOOK_ENABLE = false;
    bool PAYMENTS_IOS_ENABLE = false;
    bool PAYMENTS_WEB_ENABLE = false;
    bool PAYMENTS_ANDROID_ENABLE = false;

    // For developers
    bool TUTORIAL_REPEAT = false;
    bool CONSOLE_ENABLE = false;
    bool SHOW_STATS = false;
    bool MUTE_AUDIO = false;
    bool ALLOW_UNLIMITED_REQUESTS = false;
    bool PASSED_FRIEND_POPUP_TEST = false;
    bool BOOSTS_DEV_MODE = false;  // boosters are free
    bool LIFE_MANAGER_DEV_MODE = false;
    bool LEVEL_LOCK_DEV_MODE = false;  // every level is unlocked
    bool LEVEL_MAP_DEV_MODE = false;
    bool LEVEL_MAP_DEV_MODE_BUTTON = false;  // the developer menus
    bool LEVEL_FREE_MOVE = false;            // any swap is allowed, and no move is counted
};

}  // namespace game
