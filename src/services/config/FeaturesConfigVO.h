#pragma once
#include "data/Record.h"

#include <limits>

namespace game {

// The feature switches and small settings of "FeaturesConfig".
struct FeaturesConfigVO {
    static constexpr double UNSET = std::numeric_limits<double>::quiet_NaN();

    rt::Value ab;

    // Unlimited lives
    bool ul_first_purchase_enabled = false;
    int ul_first_purchase_timeframe = 0;  // days after installation
    int ul_first_purchase_level_req = 0;
    bool ul_purchase_bonus_enabled = false;
    int ul_purchase_bonus_cooldown = 0;  // days
    double ul_purchase_bonus_min_value = UNSET;
    double ul_happy_hour_start = UNSET;  // milliseconds since 1970
    double ul_happy_hour_expiration = UNSET;
    double ul_bonus_ms = UNSET;

    // Daily rewards
    bool dailyBonusEnabled = false;
    double dailyBonusResetTime = UNSET;  // milliseconds
    int dailyBonusMinLevel = 0;
    std::string dailyBonusNormalLoot;
    std::string dailyBonusJackpotLoot;
    rt::Value dailyLogin;

    // On the board
    bool powerup_direction_change = false;  // a line breaker turns if one of the same direction hits it
    int minTargetForMorph = 0;
    bool krzdGreaseSwarm = false;
    double krzdAnimationDuration = -1;  // seconds; -1: the length of each animation
    bool enable_krzd_view_timeout = false;
    bool particle_force_spawn = false;
    double particle_spawn_ratio_limiter = UNSET;
    bool scoreRemoval = false;

    // Winning and losing
    bool hard_level_spinner_enabled = false;
    bool hard_level_premium_spin_enabled = false;
    rt::Value hardLevelRespinStoreObject;
    bool purchasableExtraRewards = false;
    int extraRewardsCost = 0;
    bool post_game_video_ad_reward = false;
    rt::Value lifeLost;
    bool oomDualButton = false;  // "out of moves"
    bool aysDualButton = false;  // "are you sure"
    bool useXOnLosePopups = false;
    std::string keepPlayingExtraMovesMode;
    int notchMultiplier = 0;

    // At home
    std::string seasonal_skin;
    bool newSessionEnabled = false;
    int popupLimiterMaxAmount = 0;  // popups per arrival at home
    bool new_collection_popup_enabled = false;
    double new_collection_popup_cooldown = UNSET;  // hours
    int quest_pool_world_buffer = 0;               // worlds whose level files are kept loaded
    bool vignettesEnabled = true;
    bool enableTutorialSkipButton = false;
    rt::Value narrative;
    rt::Value dioramaProgression;
    rt::Value album;
    rt::Value avatarFeature;

    // Live events
    rt::Value eventRebalance;
    bool eventsRewardPopup = false;
    bool checkRewardsUI = false;
    bool touchableRewardBubbles = false;
    bool checkForCorruptEventData = false;

    // The store and adverts
    std::string storeVariant;
    bool storeTutorial = false;
    bool freeBoxEnabled = false;
    int freeBoxMinLevel = 0;
    double boxResetTime = 86400000;  // milliseconds
    int maxUraniumStoreItems = 5;
    rt::Value bundleFilter;
    rt::Value bundleInStore;
    bool show_coinstore_bundle = false;
    int coinstore_bundle_min_level = 0;
    bool enableAds = false;
    bool criteriaAdsEnabled = false;

    // Settings, notices and support
    bool enableNotifications = true;
    bool notification_revamp_enable = false;
    bool expandableNotifications = false;
    bool show_privacy_policy = false;
    bool showATTPopup = false;
    bool promo_codes = false;
    bool helpshift_enabled = false;
    bool enableTovrel = false;
    std::string cs_url;
    std::string tos_url;
    std::string siwaDeleteAccountURL;

    // Diagnostics
    bool buttonsTracking = false;
    bool sendATTInfoLogsToKibana = false;
    int hockey_crash_history = 0;  // not used: a crash report has only the last screen, popup and tap
    bool subtle_missing_texture = false;

    void afterRead(const rt::Value&);
    static const rt::FieldList& fields();
};

// Shortcuts to four of these settings.
struct FeaturesConfig {
    static bool ADS_ENABLED();
    static bool TOVREL_ENABLED();
    static bool EVENTS_REWARD_POPUP();
    static int CRASH_UPLOADER_HISTORY_LENGTH();
};

}  // namespace game
