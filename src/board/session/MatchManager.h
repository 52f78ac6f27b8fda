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
    bool ended() const { return _attempt.ended; }  // for good: no offer is open and no bonus is running

    bool wasCutShort() const { return _attempt.cutShort; }  // by a forced win or the skip button

    // ---- moves ----
    int move() const { return _move; }
    void setMove(int);
    int moveLeft() const;
    int finalMove() const { return _finalMove; }  // moves made when the level was won or lost
    int finalMovesLeft() const;
    bool plusExtraMoves(int moves = EXTRA_MOVES, Announce = Announce::Aloud);  // false: none were added

    // ---- winning: goals met, characters gone, then fanfare and bonus side by side, then completed ----
    bool checkGameComplete();
    void setObjectiveViewCleared();   // the characters have left; needed only with RoundOptions::ceremonies
    void endGameAnimationComplete();  // the fanfare is over; needed only with RoundOptions::ceremonies
    void runEndGameBonus();           // sends onEndGameBonusComplete on the bus when the bonus is over
    void removeDelayedRunEndGameBonusListener() { _attempt.bonusWaitsForBoard = false; }

    // ---- losing: when the moves have run out, keepPlaying or failGame follows ----
    void keepPlaying(int extraMoves, std::span<const rt::Name> boosters = {});
    void failGame();
    void onGameOver();  // no more moves are possible; the offer to play on comes when the board is ready
    int numFails() const { return _numFails; }
    void setNumFails(int count) { _numFails = count; }

    void checkAvailableMoves();

    // ---- for the skip button, developers and tests ----
    void forceWin();
    void forceFanfare();
    void skipFanfare();
    void forceLose();
    void forceStarWin(int threshold);
    void onLevelEnd();  // the level is over, won or lost

private:
    enum class Forced { Nothing, Win, Fanfare };

    // How far this attempt has come on its way to the end.
    struct Attempt {
        Forced forcedWhenReady = Forced::Nothing;
        bool firstMoveMade = false;
        bool gameResultChecked = false;
        bool forcingWin = false;
        bool cutShort = false;
        bool objectiveViewCleared = false;
        bool fanfarePlayed = false;
        bool bonusWaitsForBoard = false;
        bool endGameBonusStarted = false;
        bool endGameBonusFinished = false;
        bool endGameAnimationFinished = false;
        bool ended = false;
        bool failed = false;
    };

    void onBoardReady() override;
    void onShuffleFail() override;
    void onEndGameBonusComplete() override;

    void setGameState(GameState);
    void win();
    void checkGameResult();
    bool isOutOfMoves() const;
    void beforeFailGame();
    void startEndGameBonus();
    void playFanfare();
    void runBonusOnceSettled();
    void directFail();
    void completeWhenShown();
    void endGameComplete();
    void force(Forced);
    void carryOut(Forced);

    Board& _board;
    GameState _gameState = GameState::GAME_PLAYING;
    int _move = 0;
    int _finalMove = 0;
    int _numFails = 0;
    Attempt _attempt;
};

}  // namespace game
