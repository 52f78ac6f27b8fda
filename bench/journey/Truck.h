// Checks that a win streak's truck brings exactly the pieces and moves that the wins in a row have earned
#pragma once
#include "board/stage/BoardListener.h"
#include "data/Value.h"

namespace game {
class Board;
}

namespace journey {

struct Streak {
    std::string event;  // empty if no win streak runs
    int minLevel = 0;
    rt::Value goals;
};

class Truck : private game::BoardListener {
public:
    void look(game::Board&, const Streak&, int newestLevel);
    // A kill during a level breaks the streak only if the level's first move had been saved. That is not
    // known here, so the streak is unknown.
    void afterAKill() { _isKnown &= !_isUnderWay; }
    std::vector<std::string> takeFaults() { return std::exchange(_faults, {}); }

private:
    struct Load {
        int pieces = 0, moves = 0;  // `moves` is 1 if the truck brings extra moves, else 0
        bool operator==(const Load&) const = default;
    };

    void onRoundStart() override;
    void onFirstMove() override;
    void onTruckRainbow(const game::Cell&) override { ++_brought.pieces; }
    void onShowPlusExtraMovesEffect(bool fromTruck) override { _brought.moves += fromTruck; }
    void onGoalsMet() override;
    void onLevelFailed() override;
    bool counts() const;  // whether the current level counts for the streak
    void end(int wins);

    game::Board* _board = nullptr;
    Streak _streak;
    int _newestLevel = 0, _wins = 0;
    bool _isKnown = true;                           // whether the number of wins in a row is known
    bool _isUnderWay = false, _isAnEvents = false;  // these two describe the current level
    Load _owed, _brought;
    std::vector<std::string> _faults;
};

}  // namespace journey
