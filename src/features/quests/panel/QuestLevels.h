// Which levels help a quest, and which one its play button opens.
#pragma once
#include <optional>
#include <string_view>

namespace game {

class Quest;
struct LevelDef;

namespace QuestLevels {

// Whether a win in that level can help the quest: not every level has strawberries.
bool brings(const LevelDef&, std::string_view questType, std::string_view target);
bool fits(const Quest&, int levelId);

// A random earlier level that helps; otherwise the newest one, if that or a later level of its world helps.
std::optional<int> choose(const Quest&);

}  // namespace QuestLevels
}  // namespace game
