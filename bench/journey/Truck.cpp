#include "Truck.h"

#include "board/session/Board.h"

namespace journey {

void Truck::look(game::Board& board, const Streak& streak, int newestLevel) {
    if (!isListening()) {
        listenTo(board.bus());
        // The game was restarted during a level, which counts as a loss. For an event's level that is not
        // certain, so the number of wins is then unknown.
        if (std::exchange(_isUnderWay, false)) {
            _isKnown &= !_isAnEvents;
            _wins = 0;
        }
    }
    _board = &board;
    if (_streak.event != streak.event) {
        _wins = 0;
        _isKnown = true;
    }
    _streak = streak;
    _newestLevel = newestLevel;
}

// Levels that belong to other events count for the streak, too.
bool Truck::counts() const {
    return !_streak.event.empty() && _newestLevel >= _streak.minLevel;
}

void Truck::onRoundStart() {
    _owed = _brought = {};
    for (const rt::Value& goal : _streak.goals.elements())
        if (goal["amount"].toInt() <= _wins) {
            _owed = {};
            for (const rt::Value& reward : goal["rewards"].elements())
                ++(reward["name"] == "plus_extra_moves" ? _owed.moves : _owed.pieces);
        }
}

void Truck::onFirstMove() {
    _isUnderWay = true;
    _isAnEvents = _board->level().numericId != _newestLevel;
}

void Truck::onGoalsMet() {
    end(_wins + counts());
}

void Truck::onLevelFailed() {
    end(counts() ? 0 : _wins);
    _isKnown |= counts();  // a loss sets the number of wins to 0
}

void Truck::end(int wins) {
    if (_isKnown && _owed != _brought)
        _faults.push_back("after " + std::to_string(_wins) + " wins in a row level " +
                          std::to_string(_board->level().numericId) + " began with " +
                          std::to_string(_brought.pieces) + " pieces and " + (_brought.moves ? "" : "no ") +
                          "moves from the truck");
    _isUnderWay = false;
    _wins = wins;
}

}  // namespace journey
