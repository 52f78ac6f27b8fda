#pragma once
#include "board/stage/ModelClock.h"

#include <optional>

namespace game {

class Board;

// A turn that belongs to a character: the boss attacks, the runner comes back. It begins on a settled board
// and blocks the board. With a stage, the deed waits for the character's animation. The board is released
// when it has settled again and the character is done. Nothing happens on the board in between, so the game
// is the same however long the character takes, or without one.
class Interlude {
public:
    enum class Audience { None, Watching };

    explicit Interlude(Board& board) : _board(board) {}

    void begin(ModelCall deed, Audience);
    void carryOutDeed();  // like finishActing, it may be called at any time, and more than once
    void finishActing();
    void onFinalizeMove();
    void onTimePassed(double seconds);  // a timeout ends the wait for the character
    void forget();                      // call it when the board has been reset

    bool running() const { return _running; }

private:
    void endWhenDue();

    Board& _board;
    std::optional<ModelCall> _deed;
    double _seconds = 0;
    bool _running = false, _done = false, _settled = false, _acting = false;
};

}  // namespace game
