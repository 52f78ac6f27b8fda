#pragma once
#include "board/definitions/LevelRequirementDef.h"

namespace game {

class Board;

// The events that customers at the counter react to.
inline constexpr rt::Name REACT_RAINBOW = "rainbow";
inline constexpr rt::Name REACT_NERVOUS = "nervous";
inline constexpr rt::Name REACT_FAILED_LEVEL = "failedLevel";
inline constexpr rt::Name REACT_KEEP_PLAYING = "keepPlaying";

// A customer, who waits for one goal of the level.
class Customer {
public:
    enum class State { INACTIVE, ACTIVE, COMPLETED };
    static constexpr int NO_SLOT = -1;
    struct Progress {
        int collected = 0, movesToComplete = 0;
    };

    Customer(Board& board, int number) : _board(&board), _number(number) {}

    int number() const { return _number; }  // from 1, in the order of the level's goals
    LevelRequirementDef& goal() const;      // the board's own record
    State state() const { return _state; }
    bool active() const { return _state == State::ACTIVE; }
    int slot() const { return _slot; }

    void activate(int slot);
    void countMove();  // a move ended, and the customer still waits
    void complete();   // further calls do nothing
    Progress progress() const { return {goal().current, _movesToComplete}; }
    void goBackTo(const Progress&);  // for undo; does nothing if the customer was served since
    void react(rt::Name trigger) const;

private:
    Board* _board;
    int _number;
    State _state = State::INACTIVE;
    int _slot = NO_SLOT;
    int _movesToComplete = 0;
};

}  // namespace game
