// How a round ends
//
// A win can come in the middle of a cascade, the moment the last goal is met. From there: the characters
// leave; the fanfare starts; on a settled board the bonus turns the moves that are left into special pieces
// and sets them off; and when both fanfare and bonus are over, the level is completed. Without
// RoundOptions::ceremonies, the characters and the fanfare take no time, and all else is the same.
//
// A loss is only ever found on a settled board. When the moves run out, the round stays open for the offer to
// play on; failGame closes it. However the round ends, each event that pays or costs the player something is
// sent only once.
#include "board/session/MatchManager.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/session/GameController.h"

namespace game {
namespace {

constexpr double BOOSTERS_AFTER_KEEP_PLAYING_DELAY = 0.25;
constexpr int POINTS_OVER_FORCED_STAR = 100;

template <class Requirements> auto* firstMoveRequirement(Requirements& requirements) {
    const auto found = std::ranges::find(requirements, LevelRequirementDef::MOVE, &LevelRequirementDef::type);
    return found == requirements.end() ? nullptr : &*found;
}

}  // namespace

MatchManager::MatchManager(Board& board) : _board(board) {
    listenTo(board.bus());
}

void MatchManager::reset() {
    _move = 0;
    _finalMove = 0;
    _attempt = {};
    _attempt.objectiveViewCleared = _attempt.endGameAnimationFinished = !_board.options().ceremonies;
    setGameState(GameState::GAME_PLAYING);
}

void MatchManager::setGameState(GameState state) {
    _gameState = state;
    if (!playing() && !_attempt.endGameBonusStarted) _finalMove = _move;
    _board.bus().send(&BoardListener::onGameStateChanged, state);
}

// ---- moves ----

void MatchManager::setMove(int move) {
    if (move <= _move) _board.bus().send(&BoardListener::onMovesAdded);
    _move = move;
    if (_move == 1 && !complete() && !std::exchange(_attempt.firstMoveMade, true))
        _board.bus().send(&BoardListener::onFirstMove);
    for (auto* requirements : {&_board.limit, &_board.goals})
        for (LevelRequirementDef& requirement : *requirements)
            if (requirement.type == LevelRequirementDef::MOVE) requirement.current = _move;
    _board.bus().send(&BoardListener::onLemur, moveLeft());
    _board.bus().send(&BoardListener::onMove, moveLeft());
}

int MatchManager::moveLeft() const {
    const LevelRequirementDef* limit = firstMoveRequirement(_board.limit);
    return limit ? limit->left() : 0;
}

int MatchManager::finalMovesLeft() const {
    const LevelRequirementDef* limit = firstMoveRequirement(_board.limit);
    return limit ? limit->value - _finalMove : 0;
}

bool MatchManager::plusExtraMoves(int moves, Announce announce) {
    if (ended()) return false;
    if (!complete()) {
        _attempt.gameResultChecked = false;
        setGameState(GameState::GAME_PLAYING);
    }
    bool found = false;
    for (auto* requirements : {&_board.limit, &_board.goals}) {
        LevelRequirementDef* requirement = firstMoveRequirement(*requirements);
        if (requirement) requirement->value += moves < 0 ? EXTRA_MOVES : moves;
        found = found || requirement;
    }
    if (found && announce == Announce::Aloud) _board.bus().send(&BoardListener::onMove, moveLeft());
    _board.bus().send(&BoardListener::onLemur, moveLeft());
    return found;
}

// ---- the result ----

void MatchManager::onBoardReady() {
    if (_attempt.forcedWhenReady != Forced::Nothing)
        return carryOut(std::exchange(_attempt.forcedWhenReady, Forced::Nothing));
    if (_attempt.bonusWaitsForBoard) return runBonusOnceSettled();
    checkGameResult();
}

void MatchManager::checkGameResult() {
    if (_attempt.gameResultChecked || checkGameComplete()) return;
    if (_gameState == GameState::SHUFFLE_FAIL) return directFail();
    if (_gameState == GameState::GAME_OVER || isOutOfMoves()) return beforeFailGame();
    checkAvailableMoves();
}

bool MatchManager::isOutOfMoves() const {
    return moveLeft() <= 0 || std::ranges::any_of(_board.limit, &LevelRequirementDef::isComplete);
}

void MatchManager::checkAvailableMoves() {
    if (!playing() || !_board.options().shuffles) return;
    if (!_board.shuffling() && !_board.boardMoveMaker().hasValidMove()) _board.noMoves();
}

void MatchManager::onLevelEnd() {
    if (std::exchange(_attempt.ended, true)) return;
    _attempt.gameResultChecked = true;
    if (_board.hasLevel()) _board.objectiveManager().onLevelEnd();
    _board.bus().send(&BoardListener::onEndLevel);
    _numFails = 0;
}

// ---- winning ----

bool MatchManager::checkGameComplete() {
    if (complete()) return true;
    if (ended() || !_board.objectiveManager().isBeaten()) return false;
    win();
    startEndGameBonus();
    return true;
}

void MatchManager::win() {
    if (complete()) return;
    _attempt.gameResultChecked = true;
    setGameState(GameState::GAME_COMPLETE);
    _board.bus().send(&BoardListener::onGoalsMet);
}

void MatchManager::setObjectiveViewCleared() {
    _attempt.objectiveViewCleared = true;
    startEndGameBonus();
}

void MatchManager::startEndGameBonus() {
    if (!complete() || _attempt.fanfarePlayed || _attempt.forcingWin) return;
    if (!_attempt.objectiveViewCleared) return _board.bus().send(&BoardListener::onWinCallout);
    playFanfare();
}

void MatchManager::playFanfare() {
    if (std::exchange(_attempt.fanfarePlayed, true)) return;
    _board.bus().send(&BoardListener::onPlayFanfare);
    _attempt.bonusWaitsForBoard = true;
    runBonusOnceSettled();
}

// Always waits for the end of a pass, so that the bonus finds the same board however long the characters
// took.
void MatchManager::runBonusOnceSettled() {
    _board.afterPass([this] {
        if (_attempt.bonusWaitsForBoard && _board.settled()) runEndGameBonus();
    });
}

void MatchManager::runEndGameBonus() {
    _attempt.bonusWaitsForBoard = false;
    if (ended() || std::exchange(_attempt.endGameBonusStarted, true)) return;
    _board._stepsOfMove = 0;
    const bool boss = _board.level().mode == ObjectiveType::BOSS_BATTLE;
    _board.controller().endGameBonus().spawn(boss ? EndGameBonusUtil::DIAMOND
                                                  : EndGameBonusUtil::LINE_BREAKER);
}

void MatchManager::onEndGameBonusComplete() {
    _attempt.endGameBonusFinished = true;
    completeWhenShown();
}

void MatchManager::endGameAnimationComplete() {
    _attempt.endGameAnimationFinished = true;
    completeWhenShown();
}

void MatchManager::completeWhenShown() {
    if (_attempt.endGameBonusFinished && _attempt.endGameAnimationFinished)
        _board.afterPass([this] { endGameComplete(); });
}

void MatchManager::endGameComplete() {
    if (ended()) return;
    onLevelEnd();
    _board.objectiveManager().onEndGameComplete();
    _board.bus().send(&BoardListener::onLevelCompleted);
}

// ---- losing ----

void MatchManager::beforeFailGame() {
    _numFails = std::min(_numFails + 1, NUM_FAILS_CAP);
    _attempt.gameResultChecked = true;
    _board.bus().send(&BoardListener::onBeforeFailGame);
    setGameState(GameState::GAME_OVER);
}

void MatchManager::onGameOver() {
    if (playing()) setGameState(GameState::GAME_OVER);
}

void MatchManager::keepPlaying(int extraMoves, std::span<const rt::Name> boosters) {
    if (ended() || complete()) return;
    plusExtraMoves(std::max(extraMoves, 0));
    for (const rt::Name booster : boosters)
        _board.clock().at(BOOSTERS_AFTER_KEEP_PLAYING_DELAY,
                          [this, booster] { ObjectBreakerUtil::morphWithBooster(_board, booster); });
    _board.bus().send(&BoardListener::onKeepPlaying, extraMoves);
    _board.afterPass([this] {
        if (_board.settled()) checkGameResult();
    });
}

// Before the round has started, this only sets the state: the level is lost when the board is first ready.
void MatchManager::onShuffleFail() {
    if (!playing()) return;
    setGameState(GameState::SHUFFLE_FAIL);
    if (_board.started()) directFail();
}

void MatchManager::directFail() {
    onLevelEnd();
    _board.bus().send(&BoardListener::onDirectFail);
}

void MatchManager::failGame() {
    if (complete() || std::exchange(_attempt.failed, true)) return;
    setGameState(GameState::GAME_OVER);
    onLevelEnd();
    _board.bus().send(&BoardListener::onLevelFailed);
}

// ---- forced endings ----

void MatchManager::forceWin() {
    force(Forced::Win);
}

void MatchManager::forceFanfare() {
    force(Forced::Fanfare);
}

void MatchManager::force(Forced ending) {
    if (_attempt.forcingWin || ended()) return;
    _attempt.forcingWin = true;
    if (_board.settled()) return carryOut(ending);
    _attempt.forcedWhenReady = ending;
}

void MatchManager::carryOut(Forced ending) {
    if (ended()) return;
    _attempt.cutShort = ending == Forced::Win;
    win();
    if (ending == Forced::Win) return endGameComplete();
    playFanfare();
    _board.bus().send(&BoardListener::onWinCallout);
}

void MatchManager::skipFanfare() {
    if (!complete() || ended()) return;
    _board.stopFSM();
    carryOut(Forced::Win);
}

void MatchManager::forceLose() {
    if (playing()) beforeFailGame();
}

void MatchManager::forceStarWin(int threshold) {
    const std::vector<int>& scores = _board.level().scores;
    if (std::size_t(threshold) < scores.size())
        _board.scoreManager().setScore(scores[threshold] + POINTS_OVER_FORCED_STAR);
    _board.updateThreshold();
    forceWin();
}

}  // namespace game
