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

// A random earlier level that fits; else the newest one, if that or a later level of its world fits.
std::optional<int> choose(const Quest&);

}  // namespace QuestLevels
}  // namespace game
