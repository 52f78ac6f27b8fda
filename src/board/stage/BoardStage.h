#pragma once
#include "board/stage/Happening.h"

#include <optional>
#include <span>

namespace game {

class Board;

// Tells the board that a pass has been seen. Calling it twice, or after the level has gone, does nothing.
class PassShown {
public:
    PassShown() = default;
    PassShown(Board& board, std::uint64_t pass) : _board(&board), _pass(pass) {}

    void operator()() const;

private:
    Board* _board = nullptr;
    std::uint64_t _pass = 0;
};

enum class Highlight { CustomerOrder, Tutorial, TutorialEnd };

// The view, which shows the game. A board without a stage records nothing and never waits.
class BoardStage {
public:
    // A level has been laid out, or the board has been emptied: forget everything and draw what is there now.
    virtual void showBoard(const Board&) = 0;

    // Shows one pass; the list is never empty. Until `shown` is called, neither the list nor the board
    // changes. The rules go on with the next advanceTime after that.
    virtual void show(std::span<const Happening>, PassShown shown) = 0;

    // The board does not wait for these.
    virtual void highlight(ObjectId, Highlight) {}
    virtual void showHint(ObjectId, ObjectId) {}        // these two are worth swapping
    virtual void showSelection(std::optional<Cell>) {}  // the piece that was tapped, or none

protected:
    ~BoardStage() = default;
};

}  // namespace game
