#pragma once
#include "data/Value.h"

#include <string>
#include <string_view>

namespace game {

namespace DefineFlag {
constexpr std::string_view LIVE = "LIVE";
constexpr std::string_view DEV = "DEV";
}  // namespace DefineFlag

namespace VendorFlag {
constexpr std::string_view GOOGLE = "GOOGLE";
constexpr std::string_view APPLE = "APPLE";
constexpr std::string_view AMAZON = "AMAZON";
}  // namespace VendorFlag

struct StageSize {
    int width = 0;
    int height = 0;
    bool operator==(const StageSize&) const = default;
};

// Constants, such as `GameConfig::BLOCK_SIZE`, and the settings of this run with their defaults, such as
// `Singleton::gameConfig().MAX_LIFE`.
struct GameConfig {
    static constexpr int BLOCK_SIZE = 68;  // a board cell, in stage pixels
    static constexpr int MAX_BOARD_WIDTH = 9;
    static constexpr int MAX_BOARD_HEIGHT = 8;
    static constexpr int MAX_BOOSTERS = 20;  // of each kind, unless the player buys more
    static constexpr int HD_TEXTURE_HEIGHT = 1280;
    static constexpr int URL_TIMEOUT = 10;               // seconds
    static constexpr int REQUEST_SEND_INTERVAL = 86400;  // seconds between two requests to one friend
    static constexpr int EPISODE_UNLOCK_HELPERS = 3;
    static constexpr int MAX_EPISODE_VIGNETTE = 120;
    static constexpr int MAX_LIFE_FOR_POPUP = 10;
    static constexpr int LAST_FTUE_LEVEL = 12;
    static constexpr int EVENT_INTRO_LEVEL = 21;
    static constexpr int RATE_APP_LEVEL = 23;
    static constexpr int RATE_APP_TIME = 86400;  // seconds between two rating prompts
    static constexpr int MAX_IOS_YEARLY_RATING_SHOWS = 3;
    static constexpr bool STARTERPACK_ON = true;
    static constexpr int STARTERPACK_LEVEL = 15;
    static constexpr int STARTERPACK_BUNDLE = 1;
    static constexpr std::string_view REWARD_CURRENCY = "he";
    static constexpr bool SHOW_VIDEO_AD_SUCCESS = true;
    static constexpr int VIDEO_AD_REWARD_AMOUNT = 1;
    static constexpr bool UNDERAGE_VIDEO_ADS_ALLOWED = false;
    static constexpr bool MAGNET_ON = false;
    static constexpr double END_GAME_SPEED_SCALE = 0.75;
    static constexpr double CUSTOMER_ENTER_SPEED = 0.8;
    static constexpr double CUSTOMER_EXIT_SPEED = 0.9;
    static constexpr double CUSTOMER_DRINK_SPEED = 0.8;
    static constexpr double JUICE_SHOT_SPEED = 0.5;

    // From the application's descriptor, content/app.json
    std::string VERSION = "2.59.3";
    std::string VENDOR;  // a VendorFlag, or empty without a store
    std::string APP_ID;
    std::string ITUNES_APP_ID;
    std::string FB_APP_ID;
    std::string FB_APP_NS;
    std::string FB_APP_URL;
    std::string FB_APP_ASSET_URL;
    std::string FB_APP_PACKAGE;
    std::string FB_OG_URL;
    rt::Value descriptor;  // the whole descriptor, with the deployment's addresses and keys

    // From the launch options
    rt::Value LAUNCHVARS;
    std::string VANTOR_ASSET_URL;
    std::string language = "english";  // a locale such as "en-US" once init has run
    std::string languageOverride;

    // The document "GameConfig" may replace these values
    int INITIAL_COINS = 90;
    int MAX_LIFE = 5;
    int MAX_LIFE_REWARD = 20;
    int LIFE_REPLENISH_TIME = 300;  // seconds
    int FB_INCENTIVE_REWARD_QTY = 25;
    int SIWA_INCENTIVE_REWARD_QTY = 25;
    int FB_CONNECT_POPUP_LEVEL = 4;
    int COLLECTIONS_UNLOCK = 17;
    bool CLEAR_EVENTS_USER_STATE = true;
    bool CRASHLYTICS_ENABLED = true;
    bool EXCEPTION_CONSOLE_ENABLED = true;
    bool ANALYTICS_VALIDATOR_ENABLED = false;
    bool WRENLIGHT_RENDER_ON_BACKGROUND = false;
    bool ALLOW_INTRO_SKIP = true;
    bool PUSH_NOTES_ASK_ON_LOAD = true;
    std::string BUILD_BRANCH;
    std::string LAST_HASH_COMMIT;

    // These change during play
    double ANIMATION_SPEED = 1;  // a factor on durations: below 1 is faster
    int lowMemoryWarningCount = 0;

    void loadConfigWithDescriptor(const rt::Value&);
    void init();
    const rt::Value& platformSettings() const {
        return descriptor["platforms"][descriptor["platform"].text()];
    }

    int maxEpisodes();  // the number of worlds that are shipped or downloaded
    void reCalculateMaxEpisodes();

    // Scales the window's size: to a short side of 640 on a phone, otherwise to a long side of 1024.
    static StageSize getWrenlightStageSize(int width, int height);

private:
    int _maxEpisodes = 0;
};

}  // namespace game
