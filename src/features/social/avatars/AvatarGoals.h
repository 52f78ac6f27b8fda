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

// `name` is a goal ("Path Level Beat"), a level's mode ("path") or a character ("vessa"). Returns the key of
// the counter that belongs to it, or an empty text if nothing is counted.
std::string_view goalKeyOf(std::string_view name);

}  // namespace game::AvatarGoals
