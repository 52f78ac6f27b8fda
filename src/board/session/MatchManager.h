#pragma once
#include "board/stage/BoardListener.h"

#include <span>

namespace game {

class Board;

// Counts the moves of a round and decides when it is won or lost.
class MatchManager : private BoardListener {
public:
    static constexpr int EXTRA_MOVES = 5;
    static constexpr int NUM_FAILS_CAP = 7;
    enum class Announce { Aloud, Quiet };

    explicit MatchManager(Board&);
    void reset();

    GameState gameState() const { return _gameState; }
    bool playing() const { return _gameState == GameState::GAME_PLAYING; }
    bool complete() const { return _gameState == GameState::GAME_COMPLETE; }
    bool ended() const { return _ended; }  // for good: no offer is open and no bonus is running

    // ---- moves ----
    int move() const { return _move; }
    void setMove(int);
    int moveLeft() const;
    int finalMove() const { return _finalMove; }  // the count when the level was decided
    int finalMovesLeft() const;
    bool plusExtraMoves(int moves = EXTRA_MOVES, Announce = Announce::Aloud);  // false without a move limit

    // ---- winning: goals met, characters gone, then fanfare and bonus side by side, then completed ----
    bool checkGameComplete();
    void setObjectiveViewCleared();  // these two are waited for only with RoundOptions::ceremonies
    void endGameAnimationComplete();
    void runEndGameBonus();  // it answers with onEndGameBonusComplete on the bus
    void removeDelayedRunEndGameBonusListener() { _bonusWaitsForBoard = false; }

    // ---- losing: out of moves, then one of these ----
    void keepPlaying(int extraMoves, std::span<const rt::Name> boosters = {});
    void failGame();
    int numFails() const { return _numFails; }
    void setNumFails(int count) { _numFails = count; }

    void checkAvailableMoves();

    // ---- for the skip button, developers and tests ----
    void forceWin();
    void forceFanfare();
    void skipFanfare();
    void forceLose();
    void forceStarWin(int threshold);

private:
    enum class Forced { Nothing, Win, Fanfare };

    void onBoardReady() override;
    void onMatch(const MatchCombo&) override;
    void onShuffleFail() override;
    void onEndGameBonusComplete() override;

    void setGameState(GameState);
    void checkGameResult();
    bool isOutOfMoves() const;
    void beforeFailGame();
    void startEndGameBonus();
    void completeWhenShown();
    void endGameComplete();
    void onLevelEnd();
    void force(Forced);
    void carryOut(Forced);

    Board& _board;
    GameState _gameState = GameState::GAME_PLAYING;
    int _move = 0;
    int _finalMove = 0;
    int _numFails = 0;
    Forced _forcedWhenReady = Forced::Nothing;
    bool _firstMoveMade = false;
    bool _gameResultChecked = false;
    bool _forcingWin = false;
    bool _objectiveViewCleared = false;
    bool _fanfarePlayed = false;
    bool _bonusWaitsForBoard = false;
    bool _endGameBonusStarted = false;
    bool _endGameBonusFinished = false;
    bool _endGameAnimationFinished = false;
    bool _ended = false;
    bool _failed = false;
};

}  // namespace game
