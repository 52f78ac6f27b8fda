#pragma once
#include <optional>

namespace game {

struct LevelDef;

// By what a win of this level multiplies what it pays: the earlier the try, the more. None where tries do not
// count. See features/rewards/FirstTryWinManager.cpp.
std::optional<int> winMultiplier(const LevelDef&);

}  // namespace game
