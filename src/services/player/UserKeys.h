#pragma once
#include <string_view>

namespace game {

// The keys of the player's state, such as `User::ATTEMPTS`. They are in all saves, so never change a value,
// even if it is misspelt. Prefixes are followed by an id.
struct UserKeys {
    using Text = std::string_view;

    static constexpr Text CURRENT_LEVEL_ID = "currentLevel";
    static constexpr Text CURRENT_MAP_LEVEL = "currentMapLevel";
    static constexpr Text SAVED_UNLOCKED_LEVEL = "savedMaxLevel";
    static constexpr Text MAX_UNLOCKED_LEVEL_ID = "maxLevel";
    static constexpr Text UNLOCKED_LEVEL_ID = "unlockedLevelId";
    static constexpr Text INSTALL_TIMESTAMP = "statsInstallTimestamp";
    static constexpr Text QUITS = "statsQuits";
    static constexpr Text ATTEMPTS = "statsAttempts";
    static constexpr Text ATTEMPTS_RESET = "statsAttempts_reset";
    static constexpr Text FAILS = "statsFails";
    static constexpr Text FIRST_WIN_ATTEMPT = "statsFirstWinAttempt";
    static constexpr Text FIRST_WIN_ATTEMPT_REVAMP = "firstWinAttempt";
    static constexpr Text POPUP_SHOW_PREFIX = "statsPopupsShown";
    static constexpr Text NOTIFICATION_VOLUME_PREFIX = "notificationVolume";
    static constexpr Text ONE_TIME_SEEN = "oneTimeSeen_";
    static constexpr Text LOOT_POOL_PREFIX = "lootPool_progress_";
    static constexpr Text LAST_UNLOCKED_LEVEL_TIMESTAMP = "statsLastUnlockedLevelTimestamp";
    static constexpr Text LAST_UNLOCKED_WORLD_TIMESTAMP = "statsLastUnlockedWorldTimestamp";
    static constexpr Text RATED_APP = "ratedApp";
    static constexpr Text RATINGS_SHOWN = "ratingsShown";
    static constexpr Text ACCEPTED_PRIVACY_POLICY = "acceptedPrivacyPolicy";
    static constexpr Text ACCEPTED_PUSH_NOTIFICATIONS = "acceptedPushNotes";
    static constexpr Text WON_LAST_LEVEL = "wonLastLevel";
    static constexpr Text WON_LAST_TWO_LEVELS = "wonLastTwoLevels";
    static constexpr Text EVENT_INTRO_SEEN = "eventIntroSeen";
    static constexpr Text EPISODE_LOCK = "episodeLock";
    static constexpr Text FTUE_COMPLETED = "ftueCompleted";
    static constexpr Text TUTORIAL_LEVEL_COMPLETED = "tutorialLevelCompleted";
    static constexpr Text FTUE_AWARD_CLAIMED = "ftueAwardClaimed";
    static constexpr Text FTUE_REWARD_POPUP = "ftueRewardPopup";
    static constexpr Text DAILY_LOGIN = "dailyLogin";
    static constexpr Text DAILY_BONUS_REWARD_KEY = "dailyBonusRewardKey";
    static constexpr Text DAILY_BONUS_JACKPOT_KEY = "dailyBonusJackpotKey";
    static constexpr Text DAILY_BONUS_LAST_REWARD = "dailyBonusLastReward";
    static constexpr Text STARTERPACK_TIME = "starterPackTime";
    static constexpr Text COLLECTION_DUPLICATE_METER = "collectionsDuplicateMeter";
    static constexpr Text COLLECTION_PIECES = "collectionPieces";
    static constexpr Text NEW_COLLECTION_POPUP_COOLDOWN = "newCollectionPopupCooldown";
    static constexpr Text NEW_COLLECTION_ID = "newCollectionId";
    static constexpr Text QUESTS = "quests";
    static constexpr Text EVENT_QUESTS = "eventQuests";
    static constexpr Text LAST_PURCHASE_TIMESTAMP = "lastPurchaseTimestamp";
    static constexpr Text DEV_MENUS = "devMenus";
    static constexpr Text EVENT_CURRENCIES = "eventCurrencies";
    static constexpr Text COINS_BALANCE = "coinsBalance";
    static constexpr Text DELETED_DATA = "deletedDAta";
    static constexpr Text SOCIAL_CHANNEL_TIMESTAMPS = "lastSocialChannelTimestamps";
    static constexpr Text DEBUG = "debug";
    static constexpr Text VIP_STATUS = "VIP_Status";
    static constexpr Text VIP_STATUS_ACTIVE = "active";
    static constexpr Text VIP_STATUS_INACTIVE = "inactive";
};

}  // namespace game
