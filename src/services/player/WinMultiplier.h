#pragma once
#include <optional>

namespace game {

struct LevelDef;

// Factor on what a win of this level pays: the earlier the try, the higher. Empty where tries do not count.
// See features/rewards/FirstTryWinManager.cpp.
std::optional<int> winMultiplier(const LevelDef&);

}  // namespace game
