// How hard a level is, and which of its pieces matter, found out by playing it a few thousand times.
//
// Three players try it. The careful one is the game's AI: it never overlooks a match and never plans. The
// middling one makes every second move at random, and the third one all of them. A piece matters if either of
// the first two gets other results without it.
#pragma once
#include "board/ai/AIBatch.h"
#include "data/Value.h"

#include <map>
#include <string>

namespace test {

struct Tally {
    double rate() const { return played ? double(won) / played : 0; }
    double movesAWinTakes() const { return won ? double(movesOfWins) / won : 0; }
    double rateError() const;  // one standard deviation
    double movesError() const;

    int played = 0, won = 0;
    int calm = 0;   // won with half the moves unused
    int close = 0;  // won in the last two moves
    long movesOfWins = 0, squaredMovesOfWins = 0;
};

struct TrialOptions {
    int games = 4000;  // games of the careful player; the others need fewer
    int threads = 1;
    std::uint64_t seed = 1;
    bool pieces = true;
};

struct LevelTrial {
    struct WithoutKind {
        Tally careful, middling;  // `middling` has no games if the results of `careful` already differ
        bool missed = false;
        bool inert = false;  // every game ends the same way without the kind; there are no tallies then
    };

    static LevelTrial of(const rt::Value& level, std::shared_ptr<const game::BoardConfig>, TrialOptions);

    Tally careful, middling, random;
    std::map<std::string, WithoutKind> withoutKinds;
};

}  // namespace test
