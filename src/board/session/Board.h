#pragma once
#include "board/ai/BoardMoveMaker.h"
#include "board/match/BoardMatcher.h"
#include "board/match/BoardReducer.h"
#include "board/match/BoardSwapper.h"
#include "board/model/AbstractBoard.h"
#include "board/model/GameObjectFactory.h"
#include "board/session/IObjectiveManager.h"
#include "board/session/MatchManager.h"
#include "board/session/RoundOptions.h"
#include "board/session/ScoreManager.h"
#include "board/session/SpawnManager.h"

#include <bitset>

namespace game {

class BoardSpawner;
class GameController;
class StateMachine;
class UndoStep;

// The board in play: carries each of the player's swaps through to a settled board. Board.cpp explains how.
class Board final : public AbstractBoard {
public:
    // Counters for the round's report.
    struct Tally {
        int totalMatches = 0;
        int totalMolotovs = 0;
        int combinations = 0;
        int shuffles = 0;
        ComboCount comboTrack;
        std::array<int, MATCH_TYPE_NAMES.size()> matchCollector{};
    };

    Board(GameController&, BoardContext&);
    ~Board();

    // ---- the round; levels come through the GameController ----
    void start();
    void advanceTime(double seconds = 0);  // plays on until the board waits for the stage or the player
    void stopFSM();
    void resetForSkip();
    const RoundOptions& options() const { return _options; }

    // ---- the player's move ----
    bool interactable() const;
    bool swipeObject(GameObject& moved, GameObject& other, Direction = Direction::NONE);  // true: accepted
    bool swipe(Move);
    bool undoMove();
    void forgetUndoSteps();  // after a success that undo must not take back
    bool canHint() const;

    // ---- for code that changes the board outside a move ----
    void resettle();
    void startMove();  // blocks the board until the matching reduceActiveMoves
    void reduceActiveMoves();
    void afterPass(ModelCall);  // called once the stage has shown all that happened so far
    void noMoves();
    void shakeBoard();
    int movesInProgress() const { return _movesInProgress; }
    bool started() const { return _started; }
    bool setupComplete() const { return _setupComplete; }  // the opening cascade is over
    bool settled() const;                                  // nothing moves, and nothing is about to
    bool shuffling() const { return _shuffling; }
    bool isShowingPass() const { return _showing; }
    std::string getCurrentState() const;  // "reduce: merge"

    // ---- for pieces ----
    void applyExplosion(GameObject& source, rt::Name sourceId = {});
    void queueObjectSpawn(const CreateData& piece, const Arrival& arrival = {}) {
        _spawnManager.enqueueObject(piece, arrival);
    }
    void collectMatch(MatchType type) { ++tally.matchCollector[std::size_t(type)]; }
    void tellPieces(Moment);
    int swapCount() const { return _swapCount; }
    int matchTier() const { return _matchTier; }

    // ---- score ----
    int score() const { return _scoreManager.score(); }
    int getStars() const { return _stars; }
    int getShuffles() const { return tally.shuffles; }
    void updateThreshold();
    void fixStars(int);  // regardless of the score

    GameController& controller() const { return _controller; }
    IObjectiveManager& objectiveManager() const;
    GameObjectFactory& factory() { return _factory; }
    ColorConfig& colors() { return _colors; }
    MatchManager& matchManager() { return _matchManager; }
    const MatchManager& matchManager() const { return _matchManager; }
    ScoreManager& scoreManager() { return _scoreManager; }
    const BoardMatcher& boardMatcher() const { return _matcher; }
    BoardSwapper& boardSwapper() { return _swapper; }
    BoardReducer& boardReducer() { return _reducer; }
    BoardMoveMaker& boardMoveMaker() { return _moveMaker; }

    // Copies of the level's rules, because the difficulty tuning may change their weights between two moves.
    SpawnRules spawning;
    std::vector<SpawnRules> spawnerRules;  // parallel to LevelPlan::namedSpawners

    Tally tally;
    std::bitset<KEY_COUNT> molotovTargets;  // cells that a rocket has aimed at in this move
    int modeSkin = 0;
    bool boosterPlaying = false;
    bool boosterSelected = false;
    bool freeMove = false;  // for developers: every swap is allowed, and none is counted

private:
    friend class BoardFSMBuilder;
    friend class GameController;
    friend class MatchManager;
    friend class PassShown;
    friend class UndoStep;

    void loadLevel(std::shared_ptr<const LevelPlan>, const RoundOptions&);
    void makePlayable();
    void reset();
    void resetRound();

    // The steps of a move, called by its state machine.
    bool canSwap() const;
    void doSwap();
    void fsmSwapBack();
    void incrementMoves();
    void tryCombo();
    bool merge();
    bool reduce();
    bool chasePath();
    void fsmReduceComplete();
    void finalizeMove();
    void becomeIdle();

    void feedRainbowTo(GameObject& rainbow, GameObject& other);
    void recordUndoStep();
    std::vector<Recollection> remember();
    void endShuffle(bool succeeded);
    void announceReady();
    bool countsMoves() const;
    bool countStep();
    bool hasUnshownWork() const;
    bool isMachineReady() const;
    void runMachine();
    void watchStage(double seconds);
    void showPass();
    void finishPass();
    void send(rt::Name message);

    GameController& _controller;
    RoundOptions _options;
    ColorConfig _colors;
    GameObjectFactory _factory;
    MatchManager _matchManager;
    ScoreManager _scoreManager;
    SpawnManager _spawnManager;
    BoardMatcher _matcher;
    BoardMoveMaker _moveMaker;
    BoardReducer _reducer;
    BoardSwapper _swapper;
    std::unique_ptr<BoardSpawner> _spawner;
    std::unique_ptr<StateMachine> _machine;
    std::vector<UndoStep> _undoSteps;

    ObjectId _first;
    ObjectId _second;
    Direction _swipeDirection = Direction::NONE;
    int _movesInProgress = 1;
    int _swapCount = 0;
    int _matchTier = 0;
    int _stepsOfMove = 0;
    int _stars = 0;
    bool _started = false;
    bool _setupComplete = false;
    bool _needsSettling = false;
    bool _shuffling = false;
    bool _advancing = false;

    // The pass that is on the stage.
    std::vector<Happening> _shown;
    std::vector<ModelCall> _afterThisPass;
    std::vector<ModelCall> _afterShownPass;
    std::uint64_t _pass = 0;
    double _secondsOnStage = 0;
    bool _showing = false;
    bool _passOpen = false;
};

}  // namespace game
