// Where a quest's play button leads.
#pragma once
#include <optional>

namespace game {

class Quest;

namespace QuestLevels {

bool fits(const Quest&, int levelId);

// By chance one of the levels behind the player; else the newest, if it fits or leads to one of its world
// that does.
std::optional<int> choose(const Quest&);

}  // namespace QuestLevels
}  // namespace game
