// Which levels help a quest, and which one its play button opens.
#pragma once
#include <optional>
#include <string_view>

namespace game {

class Quest;
struct LevelDef;

namespace QuestLevels {

// Whether a win in the level can help: a quest for strawberries needs a level that has them.
bool brings(const LevelDef&, std::string_view questType, std::string_view target);
bool fits(const Quest&, int levelId);

// A random won level that helps. If there is none: the player's newest level, provided that it or a later
// level of its world helps.
std::optional<int> choose(const Quest&);

}  // namespace QuestLevels
}  // namespace game
