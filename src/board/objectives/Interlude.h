#pragma once
#include "board/stage/ModelClock.h"

#include <optional>

namespace game {

class Board;

// A character's turn, such as an attack by the boss. It begins on a settled board, and blocks the player's
// moves. The `deed` is what the turn does to the board. If the character is on screen, the deed waits for the
// animation. The player may move again when the board has settled after the deed and the character is done.
// Nothing else changes the board meanwhile, so the game is the same however long the animation takes.
class Interlude {
public:
    enum class Audience { None, Watching };

    explicit Interlude(Board& board) : _board(board) {}

    void begin(ModelCall deed, Audience);
    void carryOutDeed();  // does nothing if the deed is already done
    void finishActing();  // the animation is over; if the deed is not done yet, it is carried out now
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
