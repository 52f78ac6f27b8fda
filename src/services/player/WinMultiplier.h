#pragma once
#include <optional>

namespace game {

struct LevelDef;

// Factor for the rewards of this level's win. It is higher for earlier tries. Empty if tries do not matter.
// See features/rewards/FirstTryWinManager.cpp.
std::optional<int> winMultiplier(const LevelDef&);

}  // namespace game
