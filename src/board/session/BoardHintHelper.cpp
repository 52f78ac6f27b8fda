#include "board/session/BoardHintHelper.h"

#include "board/session/Board.h"

namespace game {

BoardHintHelper::BoardHintHelper(Board& board) : _board(board) {
    listenTo(board.bus());
}

void BoardHintHelper::addForcedHint(std::optional<Cell> first, std::optional<Cell> second) {
    if (first) _forcedHint.first = idAt(*first);
    if (second) _forcedHint.second = idAt(*second);
}

void BoardHintHelper::onBoardReset() {
    _secondsToHint.reset();
    _hintMove = {};
    _forcedHint = {};
    _hintEnabled = true;
}

void BoardHintHelper::onTimePassed(double seconds) {
    if (!_secondsToHint) return;
    *_secondsToHint -= seconds;
    if (*_secondsToHint > 0) return;
    _secondsToHint = HINT_SECONDS;
    onHint();
}

void BoardHintHelper::onHint() {
    BoardStage* stage = _board.context().stage;
    if (!stage || !_board.canHint() || !(_hintEnabled || _forcedHint)) return;
    if (!isOnBoard(_hintMove)) _hintMove = _forcedHint ? _forcedHint : findBestMove();
    if (isOnBoard(_hintMove)) stage->showHint(_hintMove.first, _hintMove.second);
}

bool BoardHintHelper::isOnBoard(const Pair& pair) const {
    return pair && _board.find(pair.first) && _board.find(pair.second);
}

BoardHintHelper::Pair BoardHintHelper::findBestMove() {
    const std::optional<Move> move = _board.boardMoveMaker().getAIMove(_random);
    return move ? Pair{idAt(move->from), idAt(move->to())} : Pair{};
}

ObjectId BoardHintHelper::idAt(Cell cell) const {
    const GameObject* piece = _board.getObject(cell);
    return piece ? piece->id() : ObjectId{};
}

}  // namespace game
