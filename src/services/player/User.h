// The player's profile
//
// Almost all data here are in one tree, the player's state, which the client saves on the device and shares
// with the backend. Missing values are read as their defaults. Changes are saved together about a second
// after the last one. What the player has earned (a score, a level, coins, boosters) is saved at once.
//
// User.cpp has the set-up and the features' records, UserLevels.cpp the way along the map, UserCurrencies.cpp
// what the player owns, and UserRecovery.cpp the merge with a state that the backend offers. Functions that
// need a feature's data are defined in that feature's folder.
#pragma once
#include "runtime/core/Object.h"
#include "services/player/StateMapper.h"
#include "services/player/UserKeys.h"

#include <optional>

namespace game {

struct LevelDef;

class User : public rt::Object, public StateMapper, public UserKeys {
public:
    static constexpr rt::Name NAME = "User";
    using Seconds = std::int64_t;  // since 1970
    using Milliseconds = std::int64_t;

    void setup();  // call it when the client has started
    bool inited() const { return _inited; }
    void onStateRecovered(const rt::Value& offered);  // merges the backend's copy into the state
    void setDeletedData(bool deleted) { setEarned(DELETED_DATA, deleted); }
    void subscriptionStateChanged();
    Seconds getInstallTimestamp() const { return get(INSTALL_TIMESTAMP).toInt64(); }

    // ---- the way along the map ----
    int currentLevelId() const { return get(CURRENT_LEVEL_ID).toInt(1); }  // the level at currentMapLevel()
    int currentMapLevel() const { return get(CURRENT_MAP_LEVEL).toInt(1); }
    void setCurrentLevelId(int level) { set(CURRENT_LEVEL_ID, level); }
    void setCurrentMapLevel(int level);  // ignores a locked level, unless an event's map is open

    int unlockedLevelId() const;         // never beyond the last released level
    void setUnlockedLevelId(int level);  // never lowers it
    void devMenuSetUnlockLevelId(int level);
    void unlockAllLevels() { setUnlockedLevelId(maxLevel()); }
    int unlockedEpisode() const;
    bool isLevelUnlocked(int level) const;

    // The level that the latest win will unlock after its celebration, or -1. It is saved, so that the unlock
    // is not lost if the game closes during the celebration.
    int savedUnlockedLevelId() const { return get(SAVED_UNLOCKED_LEVEL).toInt(-1); }
    void setSavedUnlockedLevelId(int level) { setEarned(SAVED_UNLOCKED_LEVEL, level); }
    bool advanceToNextLevel(int won);  // false if `won` was not the furthest level
    void settleOwedUnlock();  // call it on arrival at home: the game may have closed during the celebration

    int maxLevel() const;  // the last released level
    void setMaxLevel(double episodes);
    void resetMaxLevel() { _maxLevel.reset(); }
    int currentMaxEpisode() const;
    bool hasLevel(int level) const;
    bool isUserAtEOC() const;  // the player has won all released levels
    bool isUserOnLastLevel() const { return isUserAtEOC(); }

    Seconds lastUnlockedWorldTimestamp() const { return get(LAST_UNLOCKED_WORLD_TIMESTAMP).toInt64(); }
    void setLastUnlockedWorldTimestamp(Seconds time) { set(LAST_UNLOCKED_WORLD_TIMESTAMP, time); }
    void setLastUnlockedLevelTimestamp(Seconds time) { set(LAST_UNLOCKED_LEVEL_TIMESTAMP, time); }

    // ---- scores and statistics, by the level's place on the map, or by the id of an event's level ----
    int getLevelScore(int level) const { return getLevelValue("score", level); }
    void setLevelScore(int level, int score);
    void newLevelScore(int level, int score);  // saves the score if it is the player's best
    int getLevelStars(int levelId, int score = -1, const LevelDef* = nullptr) const;  // -1: the best score
    int totalStars() const;  // leaves out levels that are not loaded, if their stars depend on scores

    int getLevelValue(Text property, int level) const;
    void setLevelValue(Text property, int level, int amount);  // also sets the profile's value of that name
    void checkLevelAttempt(int levelId, Text sourceType);      // call it when a level starts
    void incrementLevelPlays(int level);
    void debugIncrementLevelPlays(int levelId = 0);
    void incrementLevelFails(int level);
    int getLevelFails(int level) const { return getLevelValue(FAILS, level); }
    void incrementQuits() { increment(QUITS); }
    void levelAttemptsReset(int levelId) { setOfLevel(levelId, ATTEMPTS_RESET, true); }
    bool wonLastLevel() const { return get(WON_LAST_LEVEL).toBool(); }
    bool wonLastTwoLevels() const { return get(WON_LAST_TWO_LEVELS).toBool(); }
    void setWonLastLevel(bool won);

    void setFirstWinAttempt(int mapLevel);
    int getFirstWinAttemptRevamp(int levelId) const {
        return getLevelValue(FIRST_WIN_ATTEMPT_REVAMP, levelId);
    }
    void setFirstWinAttemptRevamp(int levelId, int attempt);  // does nothing if an attempt is already saved
    int getLevelPlayedTimes(const LevelDef&);
    void setLevelPlayedTimes(const LevelDef&, int playedTimes = 1);  // adds to the saved number
    void addFirstSecondTryWin(Text firstSecondTry);

    // In some events, each star of a level gives a key, once.
    int getKeyTotalAmount(Text event) const { return eventsMapper.get({event, "keys"}).toInt(); }
    void changeKeyTotalAmount(Text event, int by) { eventsMapper.increment({event, "keys"}, by); }
    int getKeyLevelValue(int level, Text event) const { return getLevelValue(join("keys", event), level); }
    void setKeyLevelValue(int level, int stars, Text event);

    // ---- what the player owns: "coins", "uranium", "stars", ..., and boosters by their names ----
    enum class Shown { Truly, Capped };
    enum class Source { Earned, Purchased };
    // For a season's tokens, "seasonal_token_<prefix>", `typeVariant` must be "seasonal_token".
    int getCurrencyBalance(Text type, Shown = Shown::Truly, Text typeVariant = {}) const;
    void addCurrency(int amount, Text type, Source, Text typeVariant = {});  // caps limit only what is earned
    [[nodiscard]] bool spendCurrency(int amount, Text type, Text typeVariant = {});  // all or nothing
    static bool canAddCurrency(Text type, Text typeVariant = {});
    static int applyCurrencyCap(int value, Text type, Shown = Shown::Truly);

    int getEventCurrency(Text currencyName) const;
    void addEventCurrency(Text currencyName, int amount);
    [[nodiscard]] bool spendEventCurrency(Text currencyName, int amount);

    static constexpr Text BOOSTER = "booster", PREGAME_BOOSTER = "pregame_booster";
    int getBooster(Text boosterType, Text boosterName) const;
    void adjustBooster(Text boosterType, Text boosterName, int amount, Source = Source::Earned);
    rt::Value gameBoosters() const { return boosterMapper.getRootObject(); }
    rt::Value pregameBoosters() const { return preGameBoosterMapper.getRootObject(); }

    // Boosters that are free for some time: name -> {boosterName, boosterExpirationTime, boosterIsActive,
    // ...}.
    void updateInfiniteBoosters(rt::Value savedForms);
    // True if the booster can be used for free now. A caller that adds boosters passes a positive `amount`,
    // and always gets false.
    bool infiniteBoosterIsActive(Text boosterName, int amount = 0) const;
    rt::Value getInfiniteBooster() const { return _infiniteBoosters; }
    rt::Value getUnlimitedBooster() const { return _infiniteBoosters; }
    rt::Value unlimitedBoosters() const { return _unlimitedBoosterMapper.getRootObject(); }
    bool unlimitedBoosterIsEmpty();  // side effect: reloads the saved boosters

    // ---- purchases ----
    rt::Value getPurchases() const { return _purchases.getRootObject(); }
    rt::Value getPurchaseData(Text sku) const;  // {sku, purchase_qty, last_purchase, last_purchase_ut}
    void setPurchaseData(Text sku, rt::Value);
    rt::Value getZivuzodeduPurchaseData(Text identifier) const;
    void setZivuzodeduPurchaseData(Text identifier, rt::Value);
    bool getBundleBought(Text name) const { return _bundleMapper.get({name}).toBool(); }
    void setBundleBought(Text name) { _bundleMapper.set({name}, true); }
    Milliseconds starterPackTime();  // the end of the pack's offer, which the first call starts
    void resetStarterPack();

    void updatePayerTimeStamp();
    void resetPayerTimeStamp() { set(LAST_PURCHASE_TIMESTAMP, 0); }
    bool isLapsedPayer(double dollars, Milliseconds elapsedTime) const;  // paid this price, but not lately
    bool isLapsedPayerV2(Milliseconds elapsedTime) const;                // also true if they have never paid
    Seconds lastPurchaseTimestamp() const { return get(LAST_PURCHASE_TIMESTAMP).toInt64(); }
    bool isPayer() const { return lastPurchaseTimestamp() > 0; }

    // ---- accounts that are connected on this device; the first connection of each kind earns coins ----
    void processFBIncentive();
    bool connectedToFB() const;
    void setConnectedToFB(bool connected);
    bool connectedToSIWA() const;
    void setConnectedToSIWA(bool connected);

    // ---- the features' records; a member may be a path with dots ----
    rt::Value getFeatureData(Text feature, Text member) const;  // null if there is none
    // With `Apply`, saving a sale removes the earlier ones, and saving a purchase count may unlock avatars.
    enum class SpecificChanges { Skip, Apply };
    rt::Value setFeatureData(Text feature, Text member, rt::Value, SpecificChanges = SpecificChanges::Skip);
    static std::string composeFeatureDataMember(std::initializer_list<Text> parts);
    void setAvatarData(int amount, Text storeType, Text dataType);  // adds to a count that unlocks avatars

    rt::Value getEventProgress(Text eventId) const { return eventsMapper.get({eventId}); }
    void setEventProgress(const rt::Value& progress) { eventsMapper.set({progress["id"].text()}, progress); }
    void createEvent(Text eventId) { eventsMapper.set({eventId}, rt::Value::object({{"id", eventId}})); }
    void wipeEventProgress();
    int getLootPoolProgress(Text poolId) const { return get({join(LOOT_POOL_PREFIX, poolId)}).toInt(); }
    void setLootPoolProgress(Text poolId, int progress) { set({join(LOOT_POOL_PREFIX, poolId)}, progress); }
    void resetLootPoolProgress();

    rt::Value quests() const { return get(QUESTS, rt::Value::object()); }
    void updateQuests();  // saves the quest manager's log
    rt::Value eventQuests() const { return get(EVENT_QUESTS, rt::Value::object()); }
    void updateEventQuests(const rt::Value&);
    rt::Value getExternalQuestsSave() const;
    void saveExternalQuests(const rt::Value&);

    // ---- things that happen once ----
    bool dioramaTutorialShown() const;
    void setDioramaTutorialShown(bool);
    bool narrativeTutorialShown() const;
    void setNarrativeTutorialShown(bool);
    bool narrativeFTUEShown() const;
    void setNarrativeFTUEShown(bool);
    bool questFTUEShown() const;
    void setQuestFTUEShown(bool);
    bool storeFTUEShown() const;
    void setStoreFTUEShown(bool);
    bool getEventFTUESeen(Text eventType, int number = 0) const;
    void setEventFTUESeen(Text eventType, int number = 0);
    [[nodiscard]] bool adjustOneTimeEvent(Text key);  // true only the first time
    bool ftueCompleted() const;
    void completeFTUE(bool completed = true) { set(FTUE_COMPLETED, completed); }
    int tutorialLevelCompleted() const { return get(TUTORIAL_LEVEL_COMPLETED).toInt(); }
    void setTutorialLevelCompleted(int level) { set(TUTORIAL_LEVEL_COMPLETED, level); }
    int ftueAwardClaimed() const { return get(FTUE_AWARD_CLAIMED).toInt(); }
    void setFtueAwardClaimed(int mapLevel) { set(FTUE_AWARD_CLAIMED, mapLevel); }
    int ftueRewardPopupStep() const { return get(FTUE_REWARD_POPUP).toInt(); }
    void setFtueRewardPopupStep(int step) { set(FTUE_REWARD_POPUP, step); }
    bool eventIntroSeen() const { return get(EVENT_INTRO_SEEN).toBool(); }
    void setEventIntroSeen(bool seen) { set(EVENT_INTRO_SEEN, seen); }
    bool getOneTimeSeen(Text key) const { return get({join(ONE_TIME_SEEN, key)}).toBool(); }
    void setOneTimeSeen(Text key) { set({join(ONE_TIME_SEEN, key)}, true); }
    bool getVignetteWatched(Text name) const { return get({"vignette", name}).toBool(); }
    void setVignetteWatched(Text name) { set({"vignette", name}, true); }
    bool getVignetteMirrorDLCWatched(Text name) const { return getVignetteWatched(name); }
    void setVignetteMirrorDLCWatched(Text name) { setVignetteWatched(name); }

    std::string getCostumeForCharacter(Text character) const {
        return get({"costumes", character}).toString(character);
    }
    bool isCostumeEquipped(Text character, Text costume) const {
        return getCostumeForCharacter(character) == costume;
    }
    void setCostumeForCharacter(Text character, Text costume) { set({"costumes", character}, costume); }

    // ---- what the player has seen and agreed to ----
    void recordPopupShownTime(Text popupName, std::optional<Seconds> = {});  // default: now
    Seconds getPopupShownTime(Text popupName) const {
        return get({join(POPUP_SHOW_PREFIX, popupName)}).toInt64();
    }
    bool isPopupShowed(Text popupName) const { return getPopupShownTime(popupName) != 0; }
    int getNotificationVolume(Text id) const { return get({join(NOTIFICATION_VOLUME_PREFIX, id)}).toInt(); }
    void incrementNotificationVolume(Text id) { increment({join(NOTIFICATION_VOLUME_PREFIX, id)}); }
    bool privacyPolicyAccepted() const { return get(ACCEPTED_PRIVACY_POLICY).toBool(); }
    void acceptPrivacyPolicy() { set(ACCEPTED_PRIVACY_POLICY, true); }
    bool acceptedPushNotes() const { return get(ACCEPTED_PUSH_NOTIFICATIONS).toBool(); }
    void setAcceptedPushNotes(bool accepted) { set(ACCEPTED_PUSH_NOTIFICATIONS, accepted); }
    bool ratedApp() const { return get(RATED_APP).toBool(); }
    void setRatedApp(bool rated) { set(RATED_APP, rated); }
    int ratingsShownAmount() const { return get(RATINGS_SHOWN).toInt(); }
    void setRatingsShownAmount(int times) { set(RATINGS_SHOWN, times); }
    bool episodeLock() const { return get(EPISODE_LOCK).toBool(); }
    void setEpisodeLock(bool locked) { set(EPISODE_LOCK, locked); }
    bool devMenus() const { return get(DEV_MENUS).toBool(); }
    bool devMenusEnabled() const;  // enabled for this player, or by the build
    rt::Value getDebugValue(Text key) const { return get({DEBUG, key}, -1); }
    void setDebugValue(Text key, rt::Value value) { set({DEBUG, key}, std::move(value)); }

    // ---- friends ----
    rt::Value lastSocialChannelTimestamps() const {
        return get(SOCIAL_CHANNEL_TIMESTAMPS, rt::Value::object());
    }
    void markSocialChannelTimestamp(Text type, std::span<const std::string> friends, Seconds timestamp);

    // The inbox during this run: id -> message.
    const rt::Value& messages() const { return _messages; }
    void setMessages(rt::Value messages) { _messages = std::move(messages); }
    void addMessage(const rt::Value& message) { _messages.set(message["id"].toString(), message); }
    void removeMessage(Text id) { _messages.remove(id); }
    static int persistableVersion() { return 0; }
    rt::Value persist(Text /*key*/) const { return rt::Value::object({{"messages", _messages}}); }
    void recover(Text key, int storedVersion, const rt::Value& blob);

    // ---- daily rewards and collections ----
    rt::Value dailyLoginMapper() const { return get(DAILY_LOGIN, rt::Value::object()); }
    void setDailyLoginMapper(const rt::Value& record) { set(DAILY_LOGIN, record); }
    std::string dailyBonusRewardKey() const { return get(DAILY_BONUS_REWARD_KEY).toString(); }
    void setDailyBonusRewardKey(Text key) { set(DAILY_BONUS_REWARD_KEY, key); }
    std::string dailyBonusJackpotKey() const { return get(DAILY_BONUS_JACKPOT_KEY).toString(); }
    void setDailyBonusJackpotKey(Text key) { set(DAILY_BONUS_JACKPOT_KEY, key); }
    double dailyBonusLastReward() const { return get(DAILY_BONUS_LAST_REWARD).toDouble(1); }
    void setDailyBonusLastReward(double time) { set(DAILY_BONUS_LAST_REWARD, time); }
    int collectionDuplicateMeter() const { return get(COLLECTION_DUPLICATE_METER).toInt(); }
    void setCollectionDuplicateMeter(int level) { set(COLLECTION_DUPLICATE_METER, level); }
    rt::Value collectionPieces() const { return get(COLLECTION_PIECES, rt::Value::object()); }
    void setCollectionPieces(const rt::Value& byCategory) { set(COLLECTION_PIECES, byCategory); }
    double newCollectionPopupCooldown() const { return get(NEW_COLLECTION_POPUP_COOLDOWN).toDouble(); }
    void setNewCollectionPopupCooldown(double time) { set(NEW_COLLECTION_POPUP_COOLDOWN, time); }
    std::string newCollectionId() const { return get(NEW_COLLECTION_ID).toString(); }
    void setNewCollectionId(Text id) { set(NEW_COLLECTION_ID, id); }
    Milliseconds getCollectionValue(Text id) const { return _collectionsMapper.get({id}).toInt64(-1); }
    void setCollectionValue(Text id, Milliseconds obtainedAt);
    void migrateCollectionToStickers();

    // ---- the store of boxes ----
    double getBoxTimer(Text boxId, Text timerId) const {
        return _boxStoreMapper.get({boxId, timerId}).toDouble();
    }
    void setBoxTimer(Text boxId, Text timerId, double time) { _boxStoreMapper.set({boxId, timerId}, time); }
    int getCurrentBoxId(int storePosition) const;
    void setCurrentBoxId(int storePosition, int boxId);
    int getBoxPurchases(Text boxId) const { return _boxStoreMapper.get({"boxPurchases", boxId}).toInt(); }
    void setBoxPurchases(Text boxId, int count) { _boxStoreMapper.set({"boxPurchases", boxId}, count); }
    rt::Value getUniqueBoxRewards(Text boxId) const;
    void addUniqueBoxRewards(Text boxId, Text rewardId);
    int getStickerPackPurchases(Text packId) const;
    void setStickerPackPurchases(Text packId, int count);
    void resetBoxStore() { _boxStoreMapper.clear(); }

    // ---- branches of the tree ----
    StateMapper levelsMapper{"levels"};
    StateMapper eventsMapper{"events"};
    StateMapper boosterMapper{"boosters"};
    StateMapper preGameBoosterMapper{"pregameBoosters"};
    StateMapper SubscriptionMapper{"subscriptions"};

    // ---- only for this run ----
    int lastLevelEarnedStars = 0;
    int levelsPlayedInSession = 0;
    int losePopupSeenInSession = 0;
    bool recentlyUnlockedLevel = false;  // the last result of advanceToNextLevel
    bool showWinAnimation = false;
    bool showLoadingScreenIdentifiers = true;

private:
    static std::string join(Text prefix, Text id) { return std::string(prefix).append(id); }

    void setEarned(const Path&, rt::Value);
    void setOfLevel(int level, Text property, rt::Value);
    void storeUnlockedLevel(int level, bool mayLower);
    void moveMapTo(int mapLevel);
    void applySpecificFeatureChanges(Text feature, Text member);
    static void validateUserState(int unlockedLevel);

    int storedBalance(Text type, Text typeVariant) const;
    void changeBalance(Text type, Text typeVariant, int by, Source);
    void alterWallet(int by, Source);
    bool payIncentive(Text claim, int coins);

    // These are defined by the features.
    std::optional<int> starsByFirstWin(int levelId) const;  // empty if the stars depend on the score
    static bool hasSubscription();
    static bool avatarsEnabled();
    static std::string activeKeyEvent();

    StateMapper _collectionsMapper{"collections"};
    StateMapper _boxStoreMapper{"boxStore"};
    StateMapper _bundleMapper{"bundles"};
    StateMapper _unlimitedBoosterMapper{"unlimitedBoosters"};
    StateMapper _purchases{"purchases"};
    rt::Value _infiniteBoosters = rt::Value::object();
    rt::Value _messages = rt::Value::object();

    bool _inited = false;
    mutable std::optional<int> _maxLevel;
};

}  // namespace game
