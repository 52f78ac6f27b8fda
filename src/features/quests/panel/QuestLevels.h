// Which levels help a quest, and where its play button leads.
#pragma once
#include <optional>
#include <string_view>

namespace game {

class Quest;
struct LevelDef;

namespace QuestLevels {

// Whether a win there can bring anything of what is counted: not every level has strawberries.
bool brings(const LevelDef&, std::string_view questType, std::string_view target);
bool fits(const Quest&, int levelId);

// By chance one of the levels behind the player; else the newest, if it fits or leads to one of its world
// that does.
std::optional<int> choose(const Quest&);

}  // namespace QuestLevels
}  // namespace game
