#include "board/session/ScoreManager.h"

#include "board/session/Board.h"

namespace game {

ScoreManager::ScoreManager(Board& board) : _board(board) {
    listenTo(board.bus());
}

void ScoreManager::reset() {
    _score = _customerScore = 0;
    _multiplier = 0;
}

void ScoreManager::onMatch(const MatchCombo& match) {
    ++_multiplier;
    add(std::int64_t(_board.config().scores().match_score[std::size_t(match.type)]) * _multiplier);
}

void ScoreManager::scoreExplosion(const GameObject& piece) {
    std::int64_t points = _board.config().scores().object_score[std::size_t(piece.modifier.type)];
    if (!piece.checkFlag(GameObjectFlags::EXPLODABLE))
        points += std::int64_t(piece.score()) * piece.multiplier * _multiplier;
    add(points);
}

void ScoreManager::onCustomerCompleted(int movesToComplete, const LevelRequirementDef&) {
    const int before = _score;
    add(std::int64_t(_board.config().scores().customerBonus(movesToComplete)) * _multiplier);
    _customerScore += _score - before;
}

// Undoing a move keeps the points for customers: those who were served since then stay served.
Recollection ScoreManager::remember() {
    return [this, others = _score - _customerScore] {
        _score = others + _customerScore;
        _board.updateThreshold();
        _board.bus().send(&BoardListener::onScoreChange, _score);
    };
}

void ScoreManager::add(std::int64_t points) {
    if (!_board.objectiveManager().canScore()) return;
    _score = int(std::min<std::int64_t>(_score + points, std::numeric_limits<int>::max()));
    _board.updateThreshold();
    _board.bus().send(&BoardListener::onScoreChange, _score);
}

}  // namespace game
