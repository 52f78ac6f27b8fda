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
    if (!_hintMove) _hintMove = _forcedHint ? _forcedHint : findBestMove();
    if (_board.find(_hintMove.first) && _board.find(_hintMove.second))
        stage->showHint(_hintMove.first, _hintMove.second);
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
