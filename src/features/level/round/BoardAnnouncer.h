#pragma once
#include "board/stage/BoardListener.h"
#include "runtime/core/EventDispatcher.h"

#include <deque>

namespace game {

class GameController;

// Repeats the events of a game on the app's bus, and passes messages of the app to the game.
class BoardAnnouncer : public rt::Object, private BoardListener {
public:
    explicit BoardAnnouncer(GameController&);

protected:
    void build() override;

private:
    struct Counter {
        double due;
        std::function<void()> send;
    };

    void listenToApp();
    template <class T> void sendWhenSeen(const rt::Message<T>&, const std::type_identity_t<T>&);
    void sendDueCounters();

    void onBoardReset() override;
    // A round can end during a move. The board never finishes that move, but listeners may wait for its end.
    void onRoundPutAway() override { onFinalizeMove(); }
    void onBoardSetupComplete() override;
    void onChange() override;
    void onSwapBack() override;
    void onSwap() override;
    void onMatch(const MatchCombo&) override;
    void onCreateMatchBonusFromMove(const GameObject&, const MatchCombo&) override;
    void onCountExplosion(const GameObject&) override;
    void onCollectTargetAdded(const GameObject&) override;
    void onModifierExplode(const GameObject&) override;
    void onDiscoSquareTriggered() override;
    void onObstructionRemoved(const GameObject&) override;
    void onReduced(bool exploded) override;
    void onBlocksMatch(int matchTier) override;
    void onReduceComplete() override;
    void onReduceCompleteLowerPriority() override;
    void onFinalizeMove() override;
    void onBoardReady() override;
    void onMovesAdded() override;
    void onMove(int movesLeft) override;
    void onLemur(int movesLeft) override;
    void onScoreChange(int score) override;
    void onThresholdChange(int stars) override;
    void onAddedExtraMovePoints(int points) override;
    void onCollectGoal(const GameObject&, const LevelRequirementDef&) override;
    void onCustomerCompleted(int movesToComplete, const LevelRequirementDef&) override;
    void onShowPlusExtraMovesEffect(bool fromTruck) override;
    void onShuffling(bool noMoves) override;
    void onShuffleComplete() override;
    void onShuffleFail() override;
    void onUndoMove() override;
    void onUndoStepsChanged(int steps) override;
    void onGameStateChanged(GameState) override;
    void onPlayFanfare() override;
    void onEndGameBonusComplete() override;
    void onBeforeFailGame() override;
    void onEndLevel() override;

    GameController& _game;
    rt::EventDispatcher& _app;
    std::deque<Counter> _counters;  // in the order of the board's events
    double _now = 0;
};

}  // namespace game
