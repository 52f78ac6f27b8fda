#pragma once
#include "board/ai/BossBattleAIMatchCalculator.h"
#include "board/objectives/Interlude.h"
#include "board/pieces/components/RuleComponents.h"

namespace game {

// What the rules tell the boss on screen.
class IBossView {
public:
    static constexpr rt::Name ENTER = "enter", ATTACK = "attack", HIT = "hit", TELEGRAPH = "telegraph";
    static constexpr rt::Name STUN = "stun", IDLE = "idle", KNOCKOUT = "knockout", RETURN = "return";
    static constexpr rt::Name END = "end";

    virtual void triggerMessage(rt::Name) = 0;
    virtual void showTiles(int playerCount) = 0;
    virtual void showOpening() = 0;
    virtual void showAttack() = 0;
    virtual void showPlayersTurn() = 0;
    virtual void dismiss() = 0;  // the view must not call the manager any more

protected:
    ~IBossView() = default;
};

// A duel in rounds, for the tiles of the board. BossBattleManager.cpp explains the rules.
class BossBattleManager : public IObjectiveManager {
public:
    static constexpr rt::Name TURN_PLAYER_1 = "user", TURN_PLAYER_2 = "boss";
    static constexpr rt::Name BOSS_SCATTER_ATTACK = "scatter", BOSS_COLUMN_ATTACK = "column";
    static constexpr rt::Name BOSS_ROW_ATTACK = "row", BOSS_2X2_ATTACK = "2x2";
    static constexpr int TILE_LAYER = GameObjectType::getLayerIdFromType(GameObjectType::CONTROLLABLE_TILE);

    explicit BossBattleManager(Board&);
    ~BossBattleManager() override { reset(); }

    void init() override;
    void reset() override;
    Recollection remember() override;

    rt::Name currentTurn() const { return isPlayersTurn() ? TURN_PLAYER_1 : TURN_PLAYER_2; }
    Controller currentController() const { return _duel.turn; }
    int rounds() const;
    int knockouts() const { return _duel.knockouts; }
    int userControlledTiles() const { return _duel.userControlledTiles; }
    bool attackNextTurn() const { return _duel.attackNextTurn; }
    // The first round is 0. After the last round, returns the last goal.
    const LevelRequirementDef& goalOfRound(int round) const;

    // ---- called by the boss on screen; a game without a view needs none of these calls ----
    void setView(IBossView*);
    void attack();           // the boss's blow lands
    void resetRoundState();  // call it while the board is out of sight
    void allowTouchInput();  // call it when the board is back in sight
    void onViewCleared();

    IAIMatchCalculator& aiMatchCalculator() override { return _playerMatchCalculator; }
    bool isBeaten() const override { return knockouts() >= rounds(); }
    void updateGoal(GameObject&) override;
    void onEndGameComplete() override { tell(IBossView::RETURN); }
    void onLevelEnd() override { tell(IBossView::END); }
    bool settingsEnabled() const override;
    bool canHint() const override { return isPlayersTurn(); }
    bool canScore() const override { return isPlayersTurn(); }
    bool skipMoveIncrement() const override { return !isPlayersTurn(); }

    double calculateGoalsRemainingRatio() override;
    Counts requirementGoalsLeft() const override { return {}; }
    Counts goalDetails() const override;
    int goalProgress(const LevelRequirementDef&) const override;

private:
    struct Duel {
        Controller turn = Controller::User;
        int moveCounter = 0;
        int knockouts = 0;
        int userControlledTiles = 0;
        bool opponentStunned = false;
        bool attackNextTurn = false;
        bool validSwap = false;
        bool turnEnded = false;    // a swap or an attack has settled, and the boss has not reacted yet
        bool roundOver = false;    // the player has won a round, and its tiles have not been reset yet
        bool roundBegins = false;  // the tiles have been reset, and the board has not settled yet
        bool viewCleared = false;
        double secondsSinceWin = 0;
    };

    void onBoardSetupComplete() override;
    void onBoardReset() override { _interlude.forget(); }
    void onTimePassed(double seconds) override;
    void onSwap() override { _duel.validSwap = true; }
    void onMatch(const MatchCombo&) override;
    void onFinalizeMove() override;
    void onBoardReady() override;
    void onKeepPlaying(int extraMoves) override;

    bool isPlayersTurn() const { return _duel.turn == Controller::User; }
    Interlude::Audience audience() const;
    void tell(rt::Name message) const;
    void countTiles();
    void handOver(GameObject& tile, double time);
    void knockOut();
    void beginNextRound();
    void answerTheMove();
    void strike();
    void scatter(int count);

    Board& _board;
    BossBattleAIMatchCalculator _playerMatchCalculator;
    Interlude _interlude;
    IBossView* _view = nullptr;
    Duel _duel;
    double _secondsSinceSetup = 0;
};

}  // namespace game
