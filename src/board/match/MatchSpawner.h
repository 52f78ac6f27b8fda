#pragma once
#include "board/match/MatchCombo.h"

// What matches earn, and what two special pieces become together.
namespace game::MatchSpawner {

GameObject* spawnFromMatch(const MatchCombo&);  // not on the board yet; null when the match earns nothing
void applyBreakerFromMatch(const MatchCombo&);

}  // namespace game::MatchSpawner
