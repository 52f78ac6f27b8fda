// The player's profile
//
// Everything here lives in one tree, the player's state, which the client saves on the device and shares with
// the backend. The profile keeps no copy of it. Reading never writes: what is not there yet reads as its
// default. Changes are saved together about a second after the last one; those that the player has earned (a
// score, a level, coins, boosters) at once.
//
// User.cpp holds the set-up and the features' records, UserLevels.cpp the way along the map, and
// UserCurrencies.cpp what the player owns.
#pragma once
#include "runtime/core/Object.h"
#include "services/player/StateMapper.h"

#include <optional>

namespace game {

struct LevelDef;

class User : public rt::Object, public StateMapper {
public:
    static constexpr rt::Name NAME = "User";
    using Seconds = std::int64_t;  // since 1970
    using Text = std::string_view;

    void setup();  // once the client has started
    bool inited() const { return _inited; }
    Seconds getInstallTimestamp() const { return get("statsInstallTimestamp").toInt64(); }

    // ---- the way along the map ----
    int currentLevelId() const { return get("currentLevel").toInt(1); }  // the level played at that place
    int currentMapLevel() const { return get("currentMapLevel").toInt(1); }
    void setCurrentLevelId(int level) { set("currentLevel", level); }
    void setCurrentMapLevel(int level);  // only to one that is unlocked, or on an event's map

    int unlockedLevelId() const;         // never beyond the last released level
    void setUnlockedLevelId(int level);  // never lowers it
    void devMenuSetUnlockLevelId(int level);
    void unlockAllLevels() { setUnlockedLevelId(maxLevel()); }
    int unlockedEpisode() const;
    bool isLevelUnlocked(int level) const;

    // A win at the frontier first notes the unlock that is owed, so that it outlasts the celebration.
    int savedUnlockedLevelId() const { return get("savedMaxLevel").toInt(-1); }
    void setSavedUnlockedLevelId(int level) { setEarned("savedMaxLevel", level); }
    bool advanceToNextLevel();  // false unless the player stands at the frontier
    void settleOwedUnlock();    // on coming home: the game may have been closed during the celebration

    int maxLevel() const;  // the last released one
    void setMaxLevel(double episodes);
    void resetMaxLevel() { _maxLevel.reset(); }
    int currentMaxEpisode() const;
    bool hasLevel(int level) const;
    bool isUserAtEOC() const;  // has beaten all that is released
    bool isUserOnLastLevel() const { return isUserAtEOC(); }

    Seconds lastUnlockedWorldTimestamp() const { return get("statsLastUnlockedWorldTimestamp").toInt64(); }
    void setLastUnlockedWorldTimestamp(Seconds time) { set("statsLastUnlockedWorldTimestamp", time); }
    void setLastUnlockedLevelTimestamp(Seconds time) { set("statsLastUnlockedLevelTimestamp", time); }

    // ---- scores and statistics; those without a level are about the current place on the map ----
    int getLevelScore(int level) const { return getLevelValue("score", level); }
    void setLevelScore(int level, int score);
    void newLevelScore(int score);  // kept if it is the best
    int getLevelStars(int levelId, int score = -1, const LevelDef* = nullptr) const;  // -1: the best score
    int totalStars() const;  // of the levels that are loaded

    int getLevelValue(Text property, int level) const;
    void setLevelValue(Text property, int level, int amount);  // and the profile's own of that name
    void checkLevelAttempt(int levelId, Text sourceType);      // as a level starts
    void incrementLevelPlays();
    void debugIncrementLevelPlays(int levelId = 0);
    void incrementLevelFails();
    int getLevelFails() const { return getLevelValue("statsFails", currentMapLevel()); }
    void incrementQuits() { increment("statsQuits"); }
    void levelAttemptsReset(int levelId) { setOfLevel(levelId, "statsAttempts_reset", true); }
    bool wonLastLevel() const { return get("wonLastLevel").toBool(); }
    bool wonLastTwoLevels() const { return get("wonLastTwoLevels").toBool(); }
    void setWonLastLevel(bool won);

    void setFirstWinAttempt(int mapLevel);
    int getFirstWinAttemptRevamp(int levelId) const { return getLevelValue("firstWinAttempt", levelId); }
    void setFirstWinAttemptRevamp(int levelId, int attempt);  // the first one stays
    int getLevelPlayedTimes(const LevelDef&);
    void setLevelPlayedTimes(const LevelDef&, int playedTimes = 1);  // adds them
    void addFirstSecondTryWin(Text firstSecondTry);

    // In some events each star of a level is worth a key, once.
    int getKeyTotalAmount(Text event) const { return eventsMapper.get({event, "keys"}).toInt(); }
    void changeKeyTotalAmount(Text event, int by) { eventsMapper.increment({event, "keys"}, by); }
    int getKeyLevelValue(int level, Text event) const { return getLevelValue(join("keys", event), level); }
    void setKeyLevelValue(int stars, Text event);

    // ---- what the player owns: "coins", "uranium", "stars", ..., and boosters by their names ----
    enum class Shown { Truly, Capped };
    enum class Source { Earned, Purchased };
    int getCurrencyBalance(Text type, Shown = Shown::Truly) const;
    void addCurrency(int amount, Text type, Source);          // caps limit only what is earned
    [[nodiscard]] bool spendCurrency(int amount, Text type);  // all of it, or nothing

    static constexpr Text BOOSTER = "booster", PREGAME_BOOSTER = "pregame_booster";
    int getBooster(Text boosterType, Text boosterName) const;
    void adjustBooster(Text boosterType, Text boosterName, int amount, Source = Source::Earned);
    rt::Value gameBoosters() const { return boosterMapper.getRootObject(); }
    rt::Value pregameBoosters() const { return preGameBoosterMapper.getRootObject(); }

    Seconds lastPurchaseTimestamp() const { return get("lastPurchaseTimestamp").toInt64(); }
    bool isPayer() const { return lastPurchaseTimestamp() > 0; }
    void processFBIncentive();  // once in a player's life
    bool connectedToFB() const { return get("connectedToFB").toBool(); }
    void setConnectedToFB(bool connected) { set("connectedToFB", connected); }

    // ---- the features' records; a member may be a path with dots ----
    rt::Value getFeatureData(Text feature, Text member) const;  // null when there is none
    void setFeatureData(Text feature, Text member, rt::Value);
    rt::Value getEventProgress(Text eventId) const { return eventsMapper.get({eventId}); }
    void setEventProgress(const rt::Value& progress) { eventsMapper.set({progress["id"].text()}, progress); }

    // ---- first times ----
    bool ftueCompleted() const;
    void completeFTUE(bool completed = true) { set("ftueCompleted", completed); }
    int tutorialLevelCompleted() const { return get("tutorialLevelCompleted").toInt(); }
    void setTutorialLevelCompleted(int level) { set("tutorialLevelCompleted", level); }
    int ftueAwardClaimed() const { return get("ftueAwardClaimed").toInt(); }
    void setFtueAwardClaimed(int mapLevel) { set("ftueAwardClaimed", mapLevel); }
    int ftueRewardPopupStep() const { return get("ftueRewardPopup").toInt(); }
    void setFtueRewardPopupStep(int step) { set("ftueRewardPopup", step); }
    bool eventIntroSeen() const { return get("eventIntroSeen").toBool(); }
    void setEventIntroSeen(bool seen) { set("eventIntroSeen", seen); }
    bool getOneTimeSeen(Text key) const { return get({join("oneTimeSeen_", key)}).toBool(); }
    void setOneTimeSeen(Text key) { set({join("oneTimeSeen_", key)}, true); }
    bool getVignetteWatched(Text name) const { return get({"vignette", name}).toBool(); }
    void setVignetteWatched(Text name) { set({"vignette", name}, true); }
    bool getVignetteMirrorDLCWatched(Text name) const { return getVignetteWatched(name); }
    void setVignetteMirrorDLCWatched(Text name) { setVignetteWatched(name); }

    std::string getCostumeForCharacter(Text character) const {
        return get({"costumes", character}).toString(character);
    }
    void setCostumeForCharacter(Text character, Text costume) { set({"costumes", character}, costume); }

    // ---- what the player was shown and asked ----
    void recordPopupShownTime(Text popupName, std::optional<Seconds> = {});  // else now
    Seconds getPopupShownTime(Text popupName) const {
        return get({join("statsPopupsShown", popupName)}).toInt64();
    }
    bool isPopupShowed(Text popupName) const { return getPopupShownTime(popupName) != 0; }
    int getNotificationVolume(Text id) const { return get({join("notificationVolume", id)}).toInt(); }
    void incrementNotificationVolume(Text id) { increment({join("notificationVolume", id)}); }
    bool privacyPolicyAccepted() const { return get("acceptedPrivacyPolicy").toBool(); }
    void acceptPrivacyPolicy() { set("acceptedPrivacyPolicy", true); }
    bool acceptedPushNotes() const { return get("acceptedPushNotes").toBool(); }
    void setAcceptedPushNotes(bool accepted) { set("acceptedPushNotes", accepted); }
    bool ratedApp() const { return get("ratedApp").toBool(); }
    void setRatedApp(bool rated) { set("ratedApp", rated); }
    int ratingsShownAmount() const { return get("ratingsShown").toInt(); }
    void setRatingsShownAmount(int times) { set("ratingsShown", times); }
    bool episodeLock() const { return get("episodeLock").toBool(); }
    void setEpisodeLock(bool locked) { set("episodeLock", locked); }
    bool devMenus() const { return get("devMenus").toBool(); }
    bool devMenusEnabled() const;  // for this player, or by the build

    // ---- daily rewards and collections ----
    rt::Value dailyLoginMapper() const { return get("dailyLogin", rt::Value::object()); }
    void setDailyLoginMapper(const rt::Value& record) { set("dailyLogin", record); }
    std::string dailyBonusRewardKey() const { return get("dailyBonusRewardKey").toString(); }
    void setDailyBonusRewardKey(Text key) { set("dailyBonusRewardKey", key); }
    std::string dailyBonusJackpotKey() const { return get("dailyBonusJackpotKey").toString(); }
    void setDailyBonusJackpotKey(Text key) { set("dailyBonusJackpotKey", key); }
    double dailyBonusLastReward() const { return get("dailyBonusLastReward").toDouble(1); }
    void setDailyBonusLastReward(double time) { set("dailyBonusLastReward", time); }
    int collectionDuplicateMeter() const { return get("collectionsDuplicateMeter").toInt(); }
    void setCollectionDuplicateMeter(int level) { set("collectionsDuplicateMeter", level); }
    rt::Value collectionPieces() const { return get("collectionPieces", rt::Value::object()); }
    void setCollectionPieces(const rt::Value& byCategory) { set("collectionPieces", byCategory); }
    double newCollectionPopupCooldown() const { return get("newCollectionPopupCooldown").toDouble(); }
    void setNewCollectionPopupCooldown(double time) { set("newCollectionPopupCooldown", time); }
    std::string newCollectionId() const { return get("newCollectionId").toString(); }
    void setNewCollectionId(Text id) { set("newCollectionId", id); }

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
    int previousBestScore = 0;
    bool recentlyUnlockedLevel = false;  // what advanceToNextLevel last answered
    bool showWinAnimation = false;
    bool showLoadingScreenIdentifiers = true;

private:
    static std::string join(Text prefix, Text id) { return std::string(prefix).append(id); }

    void setEarned(const Path&, rt::Value);
    void setOfLevel(int level, Text property, rt::Value);
    void storeUnlockedLevel(int level, bool mayLower);
    void moveMapTo(int mapLevel);
    void cleanUnusedProperties();
    void subscriptionStateChanged();
    static void validateUserState(int unlockedLevel);

    int storedBalance(Text type) const;
    void changeBalance(Text type, int by, Source);

    bool _inited = false;
    mutable std::optional<int> _maxLevel;
};

}  // namespace game
