// A player without a plan: any legal move, any tool anywhere, and more moves whenever they run out. Then a
// careful player takes over, and after him a less careful one. One of them must be able to win what is left.
//
// It is a fault if
// - the level can no longer be won, but still sells moves;
// - a special piece, or one that a goal asks for, disappears although nothing has hit it;
// - a move is counted although it did nothing.
#pragma once
#include "board/definitions/LevelPlan.h"

#include <memory>
#include <string>
#include <vector>

namespace test {

struct Exploration {
    int games = 0, won = 0;
    int lostAtOnce = 0;  // games that the rules ended as lost, without an offer of more moves
    long moves = 0;
    std::vector<std::string> faults;  // each with a seed that shows it
};

Exploration explore(std::shared_ptr<const game::LevelPlan>, int games, int threads = 1,
                    std::uint64_t firstSeed = 1);

}  // namespace test
