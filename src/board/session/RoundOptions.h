#pragma once
#include <cstdint>
#include <optional>

namespace game {

class TokenSource;

// The settings of one round that come from outside the board.
struct RoundOptions {
    std::uint64_t seed = 0;
    int extraMoves = 0;             // a subscriber's gift
    int movesToReduce = 0;          // in an event that makes levels harder; at least one move stays
    std::optional<int> fixedStars;  // if set, the score does not decide the stars
    TokenSource* tokens = nullptr;
    bool ceremonies = false;  // a win waits for the characters to leave and for the fanfare to end
    bool undo = false;        // remember the board before every move
    bool shuffles = true;     // false: a board without a move stays as it is
    bool editor = false;      // nothing is rolled or rearranged: "any" and "random" stay what they are
};

}  // namespace game
