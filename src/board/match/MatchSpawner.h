#pragma once
#include "board/match/MatchCombo.h"

// Creates the special piece that a match earns, and gives a combination its effect.
namespace game::MatchSpawner {

GameObject* spawnFromMatch(const MatchCombo&);  // not on the board yet; null when the match earns nothing
void applyBreakerFromMatch(const MatchCombo&);

}  // namespace game::MatchSpawner
