#pragma once
#include "board/definitions/LevelDef.h"
#include "board/stage/BoardListener.h"
#include "features/level/round/OwedBonus.h"
#include "runtime/core/Object.h"
#include "services/player/RoundRecord.h"

namespace game {

class Board;
class LifeManager;

// What one attempt at a level costs the player and earns them: hearts, scores, the next level, and progress
// in quests and events.
class RoundLedger : public rt::Object, private BoardListener {
public:
    RoundLedger(Board&, LevelDef);

    static bool isTryOut();  // started from the level editor: costs and earns the player nothing

    // True for a win that was forced in a test from the editor. Such a win earns nothing, and closes the
    // level at once.
    bool isAbortedTest() const;

    static void payForWin(const LevelDef&, const std::string& flow);

protected:
    void build() override;
    void ending() override;

private:
    void onRoundStart() override;
    void onFirstMove() override;
    void onExplode(const GameObject&) override;
    void onReduced(bool exploded) override;
    void onUndoMove() override;
    void onUndoStepsChanged(int steps) override;
    void onGameStateChanged(GameState) override;
    void onGoalsMet() override;
    void onPlayFanfare() override;
    void onBeforeFailGame() override;
    void onLevelCompleted() override;
    void onLevelFailed() override;

    void end(RoundRecord::Outcome);
    void payForAttempt();
    void giveLifeBack();
    void setScoreOnWin();
    static void payTokens(const LevelDef&);
    void bookTheRest();
    void noteOwedBonus();

    Board& _board;
    LevelDef _level;
    RoundRecord _round;
    rt::Weak<LifeManager> _lives;
    enum class Celebration { None, LastMove, Bonus } _celebration = Celebration::None;
    OwedBonus _bonus;
    // One action for each move that can be undone: it takes back what the player has earned since.
    std::vector<rt::Action> _earnedBefore;
    bool _paid = false;
    bool _countedAsPlayed = false;
    bool _countedAsWon = false;
};

}  // namespace game
