// Which armatures a level needs before it starts. A list may contain an armature twice.
#pragma once
#include "data/Name.h"

#include <optional>
#include <span>
#include <vector>

namespace game {

class LevelCast;
struct LevelDef;

namespace GameplayArmatureLoader {

// The cast's prop, fanfare and characters, the boosters' effects, and the characters that offer more moves.
std::vector<rt::Name> getArmaturesForLevel(const LevelDef&, const LevelCast&);
std::vector<rt::Name> getArmaturesForBoosters(std::span<const std::string> boosters);
std::optional<std::string> getCharacterNameFromCostume(std::string_view costume);

}  // namespace GameplayArmatureLoader

}  // namespace game
