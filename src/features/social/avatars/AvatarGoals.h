// What earns an avatar
//
// "Level Reach" looks at the unlocked level. "Star Reach" counts the stars of levels that the player has
// first won since avatars became available. The other goals read counters that the game keeps in the player's
// record "Avatars": levels won of one kind, and coins, gems, hearts and offers bought or spent.
#pragma once
#include <string_view>

namespace game {
struct AvatarDef;
}

namespace game::AvatarGoals {

constexpr std::string_view LEVEL_REACH = "Level Reach", STAR_REACH = "Star Reach";
constexpr std::string_view PURCHASE = "Purchase", SPEND = "Spend";

bool goalAchieved(const AvatarDef&);

// The key of the counter for a goal, a level's mode or a character; empty if there is no such counter.
std::string_view goalKeyOf(std::string_view name);

}  // namespace game::AvatarGoals
