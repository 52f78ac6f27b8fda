#pragma once
#include "features/rewards/LootTable.h"

namespace game {

// The loot wheel of a hard level, without its picture. A win at the first try turns it once for nothing: that
// spin is owed from the win on, and home draws the prize for whoever closes the game before the wheel has
// turned.
class HardLevelWheel {
public:
    static constexpr std::string_view CLAIM = "hardLevel/wheel";  // among the unseen prizes

    explicit HardLevelWheel(std::string_view lootKey);

    const LootTable& loot() const { return _loot; }
    RewardDef prizeOf(std::string_view row) const;  // as this player may have it
    struct Result {
        std::size_t row = 0;
        Rewards granted;
    };
    Result spin() const;  // its prize is the player's, and no spin is owed any more

    // ---- the free spin ----
    static bool isToBeWon(int level);  // it is a hard one that was never tried
    static void owe(int wonLevel);     // if it is a hard one, won at the first try
    static std::optional<std::string> owedLoot();
    static void settle();

private:
    LootTable _loot;
};

}  // namespace game
