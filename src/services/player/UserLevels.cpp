// The player's way along the map, and the statistics of each level.
#include "services/player/User.h"

#include "services/BuildConfig.h"
#include "services/GameConfig.h"
#include "services/SessionFlagsVO.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/device/CrashUploader.h"
#include "services/gs/GS.h"
#include "services/player/UserData.h"
#include "services/texts/TimeFormat.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"

#include <algorithm>

namespace game {
namespace {

using rt::Value;
using namespace UserData;

bool isOnEventMap() {
    return !Singleton::sessionFlags().minimapCurrentFlow.empty();
}

bool belongsToEvent(const LevelDef& level) {
    return isOnEventMap() || !level.source.empty();
}

std::string playedTimesOf(const LevelDef& level) {
    return User::composeFeatureDataMember({DM_LEVELS_PLAYED_TIMES, std::to_string(level.numericId)});
}

std::optional<int> lastReleasedLevel() {
    const auto config = BootstrapConfig::getEpisodeConfig();
    std::optional<int> last;
    for (const auto& [number, episode] : config->episodes)
        if (number <= Singleton::gameConfig().maxEpisodes() && !episode.levelMap.empty())
            last = episode.maxLevel();
    return last;
}

}  // namespace

// ---- the way along the map ----

void User::setCurrentMapLevel(int level) {
    if (isLevelUnlocked(level) || isOnEventMap()) set(CURRENT_MAP_LEVEL, level);
}

int User::unlockedLevelId() const {
    return std::max(1, std::min(get(MAX_UNLOCKED_LEVEL_ID).toInt(1), maxLevel()));
}

void User::setUnlockedLevelId(int level) {
    storeUnlockedLevel(level, false);
}

void User::devMenuSetUnlockLevelId(int level) {
    storeUnlockedLevel(level, true);
}

void User::storeUnlockedLevel(int level, bool mayLower) {
    validateUserState(level);
    for (const Text key : {MAX_UNLOCKED_LEVEL_ID, UNLOCKED_LEVEL_ID}) {
        if (!mayLower && level < get(key).toInt()) continue;
        setEarned(key, level);
        Singleton::gs().setIdentifier(key, std::to_string(unlockedLevelId()));
    }
    if (_inited) bus().send(NotificationType::UNLOCK_LEVEL);
}

int User::unlockedEpisode() const {
    return UserUtil::getEpisodeNum(unlockedLevelId());
}

bool User::isLevelUnlocked(int level) const {
    if (Singleton::buildConfig().LEVEL_LOCK_DEV_MODE || level <= unlockedLevelId()) return true;
    const LevelDef* definition = BootstrapConfig::getLevelDictionary().find(level);
    return definition && !definition->source.empty();
}

bool User::advanceToNextLevel(int won) {
    const int frontier = unlockedLevelId();
    if (won != frontier || !hasLevel(frontier)) return recentlyUnlockedLevel = false;

    const int next = frontier + 1;
    setUnlockedLevelId(next);
    if (hasLevel(next)) moveMapTo(next);
    bus().send(NotificationType::UNLOCK_LEVEL, {next});
    setLastUnlockedLevelTimestamp(TimeFormat::timestamp());
    Singleton::trackingManager().levelUp(next);
    bus().send(NotificationType::USER_LEVEL_UP, {next});
    if (next > maxLevel() || UserUtil::enteredNewEpisode(next)) {
        setLastUnlockedWorldTimestamp(TimeFormat::timestamp());
        bus().send(NotificationType::EPISODE_UNLOCKED, {next});
    }
    setSavedUnlockedLevelId(-1);
    return recentlyUnlockedLevel = true;
}

void User::settleOwedUnlock() {
    const int frontier = unlockedLevelId();
    const bool isOwed =
        savedUnlockedLevelId() > frontier || (getLevelScore(frontier) > 0 && hasLevel(frontier + 1));
    if (!isOwed || isOnEventMap()) return;
    setCurrentMapLevel(frontier);
    advanceToNextLevel(frontier);
}

void User::moveMapTo(int mapLevel) {
    setCurrentMapLevel(mapLevel);
    const int place = currentMapLevel();
    const EpisodeDef* episode = BootstrapConfig::getEpisodeConfig()->find(UserUtil::getEpisodeNum(place));
    setCurrentLevelId(episode && episode->levelMap.contains(place) ? episode->levelMap.at(place) : place);
}

int User::maxLevel() const {
    if (!_maxLevel) _maxLevel = lastReleasedLevel();
    if (!_maxLevel) {
        Singleton::crashUploader().uploadErrorException("maxLevel is -1, episodes not loaded");
        _maxLevel = LEVELS_PER_EPISODE;
    }
    return *_maxLevel;
}

void User::setMaxLevel(double episodes) {
    _maxLevel = int(std::ceil(episodes * LEVELS_PER_EPISODE));
}

int User::currentMaxEpisode() const {
    return _maxLevel ? EpisodeDef::episodeOf(*_maxLevel) : 0;
}

bool User::hasLevel(int level) const {
    const auto config = BootstrapConfig::getEpisodeConfig();
    for (const auto& [number, episode] : config->episodes)
        if (number <= Singleton::gameConfig().maxEpisodes() && episode.levelMap.contains(level)) return true;
    return false;
}

bool User::isUserAtEOC() const {
    return unlockedLevelId() == maxLevel() && getLevelScore(maxLevel()) != 0;
}

// ---- scores and statistics ----

int User::getLevelValue(Text property, int level) const {
    constexpr int LARGEST = 1'000'000'000;  // a limit, so that callers can add to any saved number
    if (level <= 0) return 0;
    return std::clamp(levelsMapper.get({std::to_string(level), property}).toInt(), 0, LARGEST);
}

void User::setOfLevel(int level, Text property, Value value) {
    if (level > 0) levelsMapper.set({std::to_string(level), property}, std::move(value));
}

void User::setLevelValue(Text property, int level, int amount) {
    set({property}, amount);
    setOfLevel(level, property, amount);
}

void User::setLevelScore(int level, int score) {
    if (level > 0) setEarned({"levels", std::to_string(level), "score"}, score);
}

void User::newLevelScore(int level, int score) {
    if (score > getLevelScore(level)) setLevelScore(level, score);
}

int User::getLevelStars(int levelId, int score, const LevelDef* level) const {
    if (const auto stars = starsByFirstWin(levelId)) return *stars;
    if (!level) level = BootstrapConfig::getLevelDictionary().find(levelId);
    if (!level || level->numericId > unlockedLevelId()) return 0;
    return level->scoreThreshold(score < 0 ? getLevelScore(levelId) : score);
}

int User::totalStars() const {
    int stars = 0;
    for (int level = unlockedLevelId(); level > 0; --level)
        if (getLevelScore(level) > 0) stars += getLevelStars(level);
    return stars;
}

// In events of the type "DRO", the tries at a level that was won before are counted from 0 again.
void User::checkLevelAttempt(int levelId, Text sourceType) {
    if (sourceType != "DRO" || getFirstWinAttemptRevamp(levelId) <= 0) return;
    for (const Text property : {FIRST_WIN_ATTEMPT, FIRST_WIN_ATTEMPT_REVAMP, ATTEMPTS, FAILS})
        setOfLevel(levelId, property, 0);
}

void User::incrementLevelPlays(int level) {
    if (level == 1) return set(ATTEMPTS, 1);
    increment(ATTEMPTS);
    if (level > 1) levelsMapper.increment({std::to_string(level), ATTEMPTS});
}

void User::debugIncrementLevelPlays(int levelId) {
    if (levelId == 1) return set(ATTEMPTS, 1);
    increment(ATTEMPTS);
    setOfLevel(levelId, ATTEMPTS, 1);
}

void User::incrementLevelFails(int level) {
    increment(FAILS);
    if (level > 0) levelsMapper.increment({std::to_string(level), FAILS});
}

void User::setWonLastLevel(bool won) {
    set(WON_LAST_TWO_LEVELS, won && wonLastLevel());
    set(WON_LAST_LEVEL, won);
}

void User::setFirstWinAttempt(int mapLevel) {
    const int attempts = mapLevel == 1 ? 1 : getLevelValue(ATTEMPTS, mapLevel);
    if (attempts != 0 && getLevelValue(FIRST_WIN_ATTEMPT, mapLevel) == 0)
        setOfLevel(mapLevel, FIRST_WIN_ATTEMPT, attempts);
}

void User::setFirstWinAttemptRevamp(int levelId, int attempt) {
    if (getFirstWinAttemptRevamp(levelId) == 0) setOfLevel(levelId, FIRST_WIN_ATTEMPT_REVAMP, attempt);
}

// Levels that the player reached before attempts were counted are treated as played once.
int User::getLevelPlayedTimes(const LevelDef& level) {
    if (belongsToEvent(level) || getFeatureData(F_FIRST_TRY_WIN, DM_LEVELS_PLAYED_TIMES).isNull()) return 0;
    const bool isCounted = !getFeatureData(F_FIRST_TRY_WIN, playedTimesOf(level)).isNull();
    if (!isCounted && getFeatureData(F_FIRST_TRY_WIN, DM_FIRST_LEVEL).toInt() > level.numericId)
        setLevelPlayedTimes(level);
    return getFeatureData(F_FIRST_TRY_WIN, playedTimesOf(level)).toInt();
}

void User::setLevelPlayedTimes(const LevelDef& level, int playedTimes) {
    if (!belongsToEvent(level))
        increment({"features", F_FIRST_TRY_WIN, DM_LEVELS_PLAYED_TIMES, std::to_string(level.numericId)},
                  playedTimes);
}

void User::addFirstSecondTryWin(Text firstSecondTry) {
    increment({"features", F_FIRST_TRY_WIN, DM_HISTORY, firstSecondTry});
}

void User::setKeyLevelValue(int level, int stars, Text event) {
    const int gain = stars - getKeyLevelValue(level, event);
    if (gain <= 0) return;
    setOfLevel(level, join("keys", event), stars);
    changeKeyTotalAmount(event, gain);
}

}  // namespace game
