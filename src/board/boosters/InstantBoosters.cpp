#include "board/boosters/InstantBoosters.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/session/Board.h"

namespace game {

void PlusExtraMovesBooster::execute() {
    _board.matchManager().plusExtraMoves();
    report(Outcome::Used);
}

void ShuffleBooster::execute() {
    if (!_board.interactable()) return;
    beginEffect();
    listenTo(_board.bus());
    _stage.onBoosterStart();
    _board.bus().send(&BoardListener::onShuffling, false);
    _board.show(0, happened::Shuffling{.noMoves = false});
    _board.afterPass([board = &_board, succeeded = _board.boardMoveMaker().shuffle()] {
        board->bus().send(&BoardListener::onShuffleComplete);
        if (!succeeded) board->bus().send(&BoardListener::onShuffleFail);
    });
}

void ShuffleBooster::dispose() {
    stopListening();
    AbstractBooster::dispose();
}

void BonusDetonator::execute() {
    if (!_board.interactable()) return;
    if (!ObjectBreakerUtil::canBreakAllBonuses(_board)) return report(Outcome::Cancelled);
    beginEffect();
    _stage.onBoosterStart();
    _stage.playDetonation(*this);
}

void BonusDetonator::onEffectComplete() {
    const bool exploded = boardIsAsItWasLeft() && ObjectBreakerUtil::breakAllBonuses(_board);
    report(exploded ? Outcome::Used : Outcome::Cancelled);
}

void UndoMoveBoosterSpammable::doSpamEffect() {
    report(_board.undoMove() ? Outcome::Used : Outcome::Cancelled);
}

}  // namespace game
