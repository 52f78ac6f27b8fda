// The truck of a win streak: what it owes the next level, from the wins in a row alone, and what it brings
#pragma once
#include "board/stage/BoardListener.h"
#include "data/Value.h"

namespace game {
class Board;
}

namespace journey {

struct Streak {
    std::string event;  // none runs if it is empty
    int minLevel = 0;
    rt::Value goals;
};

class Truck : private game::BoardListener {
public:
    void look(game::Board&, const Streak&, int newestLevel);
    // The move that began the level may be on the disk or not.
    void afterAKill() { _isKnown &= !_isUnderWay; }
    std::vector<std::string> takeFaults() { return std::exchange(_faults, {}); }

private:
    struct Load {
        int pieces = 0, moves = 0;  // of the latter, whether there are any
        bool operator==(const Load&) const = default;
    };

    void onRoundStart() override;
    void onFirstMove() override;
    void onTruckRainbow(const game::Cell&) override { ++_brought.pieces; }
    void onShowPlusExtraMovesEffect(bool fromTruck) override { _brought.moves += fromTruck; }
    void onGoalsMet() override;
    void onLevelFailed() override;
    bool counts() const;  // the level that is played
    void end(int wins);

    game::Board* _board = nullptr;
    Streak _streak;
    int _newestLevel = 0, _wins = 0;
    bool _isKnown = true;                           // whether the number of wins in a row is known
    bool _isUnderWay = false, _isAnEvents = false;  // the level
    Load _owed, _brought;
    std::vector<std::string> _faults;
};

}  // namespace journey
