// No story is told, and no season of it is on.
#pragma once
#include "runtime/display/Container.h"

#include <span>

namespace game {

struct LevelDef;

class NarrativeManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "NarrativeManager";
    bool shouldClaimPearls() const { return false; }
    void onLevelWin(const LevelDef&) {}
    int getPearlReward(int /*levelId*/) const { return 0; }
    bool switchedOn() const { return false; }
    bool enabled() const { return false; }  // switched on, reached by the player, and downloaded
};

class SeasonalNarrativeManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "SeasonalNarrativeManager";
    int getTemporalTokens() const { return 0; }
    std::string getSeasonalSkin() const { return {}; }
    std::vector<std::string> getAvailableSeasonSkins() const { return {}; }
    void claimTemporalTokens(int /*multiplier*/) {}
    bool isCurrentSeasonalSeasonActive() const { return false; }
    std::span<const rt::Name> getTokenObjects() const { return {}; }
    bool validateIfCanSpawnToken(rt::Name /*objectType*/, double /*share*/) const { return false; }
};

class SeasonalNarrativeTokenCounterElement : public rt::Container {};

}  // namespace game
