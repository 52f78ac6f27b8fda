#pragma once
#include "features/rewards/Rewards.h"

namespace game {

struct LevelDef;

enum class GamePopupType { PREGAME, POSTGAME, OOM, RUS };  // the last two: out of moves, and "are you sure?"

// What winning a level on an attempt brings, before the multiplier, from every feature that pays for wins.
struct LevelRewards {
    static constexpr int NO_ATTEMPT = -1;  // a replay, which brings nothing

    GamePopupType parentPopup = GamePopupType::PREGAME;
    int attempt = NO_ATTEMPT;
    bool piggyBankEnabled = false;
    bool narrativeEnabled = false;
    bool tutorialRewardEnabled = false;

    std::vector<RewardDef> list(const LevelDef&) const;

    static bool paysAgain(const LevelDef&);      // true for an old level played for the end-of-content event
    static bool paysThisRound(const LevelDef&);  // the one that is played or was played last
};

}  // namespace game
