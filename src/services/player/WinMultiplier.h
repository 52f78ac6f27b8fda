#pragma once
#include <optional>

namespace game {

struct LevelDef;

// Factor for the rewards of winning this level: the fewer tries, the higher. Empty if tries do not matter.
// See features/rewards/FirstTryWinManager.cpp.
std::optional<int> winMultiplier(const LevelDef&);

}  // namespace game
