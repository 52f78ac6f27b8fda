#pragma once
#include <cstdint>
#include <optional>

namespace game {

class TokenSource;

// The settings of one round that come from outside the board.
struct RoundOptions {
    std::uint64_t seed = 0;
    int extraMoves = 0;             // a subscriber's gift
    int movesToReduce = 0;          // when the level is hard for everyone; one move always stays
    std::optional<int> fixedStars;  // when the attempt decides the stars, not the score
    TokenSource* tokens = nullptr;
    bool ceremonies = false;  // a win waits for the characters to leave and for the fanfare to end
    bool undo = false;        // remember the board before every move
    bool shuffles = true;     // a board without a move is shuffled; else it waits as it is
    bool editor = false;      // nothing is rolled or rearranged: "any" and "random" stay what they are
};

}  // namespace game
