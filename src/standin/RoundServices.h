// Features that take an interest in how a level goes. None of them is running.
#pragma once
#include "runtime/core/Object.h"

#include <span>

namespace game {

// Used by reference only, so the level's full definition is not needed here.
struct LevelDef;

class AvatarsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "AvatarsManager";
    bool enabled() const { return false; }
    void onLevelWin(const LevelDef&) {}
};

// A level adds 0 to the bank, and a win is not recorded.
class PiggyBankManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "PiggyBankManager";
    int getScoreByLevel(const LevelDef&) const { return 0; }
    bool enabled() const { return false; }
    void onLevelWin(const LevelDef&) {}
};

// All answers fit a season that is not running: no tokens, no skin and nothing to spawn.
class SeasonalNarrativeManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "SeasonalNarrativeManager";
    int getTemporalTokens() const { return 0; }
    std::string getSeasonalSkin() const { return {}; }
    void claimTemporalTokens(int /*multiplier*/) {}
    bool isCurrentSeasonalSeasonActive() const { return false; }
    // The span is empty, so a loop over the token types runs zero times.
    std::span<const rt::Name> getTokenObjects() const { return {}; }
    // Refuses whatever the share, so even a share of 1.0 spawns no token.
    bool validateIfCanSpawnToken(rt::Name /*objectType*/, double /*share*/) const { return false; }
};

class GSLeaderboardsManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "GSLeaderboardsManager";
    void fetchMultipleTopUsers() {}
};

// Reports no race and no levels, yet remembers the count of beaten levels that it is given.
class RaceEventPersistence : public rt::Object {
public:
    static constexpr rt::Name NAME = "RaceEventPersistence";
    bool isInProgress() const { return false; }
    bool isRoundActive() const { return false; }
    int amountOfLevels() const { return 0; }
    int getUserLevelsBeaten() const { return _levelsBeaten; }
    // Replaces the count instead of adding to it: 3 and then 5 leaves 5. The number lives in
    // memory only.
    void setUserLevelsBeaten(int levels) { _levelsBeaten = levels; }

private:
    int _levelsBeaten = 0;
};

class BonusMultSpinner : public rt::Object {
public:
    static constexpr rt::Name NAME = "BonusMultSpinner";
    // Starts at 0 and is open to callers, who both set and read it.
    int oldScore = 0;
};

class DBAdditionPersistence : public rt::Object {
public:
    static constexpr rt::Name NAME = "DBAdditionPersistence";
    void addThreshold(int /*levelId*/, std::string_view /*sourceType*/) {}
    void resetBuyTier() {}
};

// Brings the gifts of a win streak across the level screen.
class GamescreenTruck : public rt::Object {
public:
    static constexpr rt::Name NAME = "GamescreenTruck";

    // Nothing is sent back when the truck starts, so do not wait for an arrival.
    void startTruck() {}
    void sendRainbow(int /*column*/, int /*row*/, double /*delay*/) {}
};

}  // namespace game
