#pragma once
#include "features/rewards/LootTable.h"

namespace game {

// The loot wheel of a hard level, without its picture. A win at the first try gives one free spin. It is owed
// from the win on: if the player closes the game before the wheel has turned, the home screen draws the
// prize.
class HardLevelWheel {
public:
    static constexpr std::string_view CLAIM = "hardLevel/wheel";  // among the unseen prizes

    explicit HardLevelWheel(std::string_view lootKey);

    const LootTable& loot() const { return _loot; }
    RewardDef prizeOf(std::string_view row) const;  // the prize as this player would get it
    struct Result {
        std::size_t row = 0;
        Rewards granted;
    };
    Result spin() const;  // gives the prize, and clears the owed spin

    // ---- the free spin ----
    static bool isToBeWon(int level);  // whether it is a hard level that was never tried
    static void owe(int wonLevel);     // saves a free spin, if the level is hard and was won at the first try
    static std::optional<std::string> owedLoot();
    static void settle();

private:
    LootTable _loot;
};

}  // namespace game
