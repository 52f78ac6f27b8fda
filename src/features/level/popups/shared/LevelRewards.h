#pragma once
#include "features/rewards/Rewards.h"

namespace game {

struct LevelDef;

enum class GamePopupType { PREGAME, POSTGAME, OOM, RUS };  // OOM: out of moves; RUS: are you sure?

// All rewards for winning a level at a given attempt, before the multiplier.
struct LevelRewards {
    static constexpr int NO_ATTEMPT = -1;  // a replay, which pays nothing

    GamePopupType parentPopup = GamePopupType::PREGAME;
    int attempt = NO_ATTEMPT;
    bool piggyBankEnabled = false;
    bool narrativeEnabled = false;
    bool tutorialRewardEnabled = false;

    std::vector<RewardDef> list(const LevelDef&) const;

    static bool paysAgain(const LevelDef&);      // true for an old level played for the end-of-content event
    static bool paysThisRound(const LevelDef&);  // whether a win in the latest round pays
};

}  // namespace game
