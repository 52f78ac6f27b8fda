#include "board/objectives/Interlude.h"

#include "board/session/Board.h"

namespace game {
namespace {

constexpr double LONGEST_ACT_SECONDS = 15;

}  // namespace

void Interlude::begin(ModelCall deed, Audience audience) {
    _board.startMove();
    _deed = deed;
    _seconds = 0;
    _running = _acting = true;
    _done = _settled = false;
    if (audience == Audience::None) finishActing();
}

void Interlude::carryOutDeed() {
    if (!_deed) return;
    _board.afterPass(*std::exchange(_deed, std::nullopt));
    _board.afterPass([this] {
        _done = true;
        _board.resettle();
    });
}

void Interlude::finishActing() {
    carryOutDeed();
    _acting = false;
    endWhenDue();
}

void Interlude::onFinalizeMove() {
    _settled = _done;
    endWhenDue();
}

void Interlude::onTimePassed(double seconds) {
    if (_running && _acting && (_seconds += seconds) > LONGEST_ACT_SECONDS) finishActing();
}

void Interlude::forget() {
    _deed.reset();
    _running = false;
}

void Interlude::endWhenDue() {
    if (!_running || !_settled || _acting) return;
    _running = false;
    _board.reduceActiveMoves();
}

}  // namespace game
