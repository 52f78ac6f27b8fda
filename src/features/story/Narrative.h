// STAND-IN
// No story is told, and no season of it is on.
#pragma once
#include "runtime/display/Container.h"

#include <span>

namespace game {

struct LevelDef;

class NarrativeManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "NarrativeManager";
    bool shouldClaimPearls() const { return pearlsPerLevel > 0; }
    void onLevelWin(const LevelDef&) {}
    int getPearlReward(int /*levelId*/) const { return pearlsPerLevel; }
    bool switchedOn() const { return false; }
    bool enabled() const { return false; }  // switched on, reached by the player, and downloaded
    bool hasNewContent() const { return newContent; }

    bool shouldShowRewardPopup = false;

    // For a test.
    int pearlsPerLevel = 0;
    bool newContent = false;
};

class SeasonalNarrativeManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "SeasonalNarrativeManager";
    int getTemporalTokens() const { return temporalTokens; }
    int getSeasonalTokensAmount() const { return tokens; }
    std::string seasonalPrefix() const { return skin; }
    std::string getSeasonalSkin() const { return skin; }
    std::vector<std::string> getAvailableSeasonSkins() const { return {}; }
    void claimTemporalTokens(int multiplier) { tokens += std::exchange(temporalTokens, 0) * multiplier; }
    bool isCurrentSeasonalSeasonActive() const { return !skin.empty(); }
    bool isCurrentSeasonalSeasonActiveAndLoaded() const { return endTime.has_value(); }
    bool introPopup() { return std::exchange(introIsDue, false); }
    bool isFTUEShown() const { return ftueShown; }
    bool canContinueStory() const { return tokens > 0; }
    bool hasUnclaimedQuest() const { return false; }
    int getTokensToShow() const { return tokensToShow; }
    void resetTokensToShow() { tokensToShow = 0; }
    std::span<const rt::Name> getTokenObjects() const { return {}; }
    bool validateIfCanSpawnToken(rt::Name /*objectType*/, double /*share*/) const { return false; }

    std::string skin;  // a test opens a season by naming one
    int temporalTokens = 0, tokens = 0, tokensToShow = 0;
    std::optional<double> endTime;  // of the season, in milliseconds since 1970
    std::optional<double> nextStartTime;
    bool ftueShown = false, introIsDue = false;
};

class SeasonalNarrativeTokenCounterElement : public rt::Container {};

}  // namespace game
