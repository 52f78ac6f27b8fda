// A player without a plan: any legal move, any tool anywhere, and more moves whenever they run out. Then a
// careful player takes over, and after him a less careful one. One of them must be able to win what is left.
//
// Faults are what no level may do to a player: become impossible to win without saying so, take away a
// special piece, or one that a goal asks for, although nothing has hit it, or count a move that does nothing.
#pragma once
#include "board/definitions/LevelPlan.h"

#include <memory>
#include <string>
#include <vector>

namespace test {

struct Exploration {
    int games = 0, won = 0;
    int lostAtOnce = 0;  // how many rounds the game itself ended as lost
    long moves = 0;
    std::vector<std::string> faults;  // each with a seed that shows it
};

Exploration explore(std::shared_ptr<const game::LevelPlan>, int games, int threads = 1,
                    std::uint64_t firstSeed = 1);

}  // namespace test
