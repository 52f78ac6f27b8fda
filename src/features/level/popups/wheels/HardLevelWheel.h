#pragma once
#include "features/rewards/LootTable.h"

namespace game {

// The rules of a hard level's wheel, without its popup. A win at the first try gives one free spin, which is
// saved with the win: if the player closes the game before the wheel has turned, the home screen grants a
// prize.
class HardLevelWheel {
public:
    static constexpr std::string_view CLAIM = "hardLevel/wheel";  // the prize's key in UnseenPrizes

    explicit HardLevelWheel(std::string_view lootKey);

    const LootTable& loot() const { return _loot; }
    RewardDef prizeOf(std::string_view row) const;  // its prize, or another if the player cannot use it
    struct Result {
        std::size_t row = 0;
        Rewards granted;
    };
    Result spin() const;  // gives the prize, and clears the owed spin

    // ---- the free spin ----
    static bool isToBeWon(int level);  // before a level: whether a win would give a free spin
    static void owe(int wonLevel);     // saves a free spin, if the level is hard and was won at the first try
    static std::optional<std::string> owedLoot();
    static void settle();

private:
    LootTable _loot;
};

}  // namespace game
