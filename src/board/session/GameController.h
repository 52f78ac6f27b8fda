#pragma once
#include "board/breaks/EndGameBonusUtil.h"
#include "board/session/Board.h"
#include "board/session/BoardHintHelper.h"
#include "board/session/ClickSelectorController.h"
#include "board/session/PregameBoosters.h"

#include <memory>

namespace game {

// One complete game, whether it is on screen or played by an AIPlayer.
//
//     GameController game;
//     game.setStage(&view);                      // or none
//     game.loadLevel(LevelPlan::of(level, config), {.seed = 7});
//     game.board().start();
//     game.advanceTime(seconds);                 // every frame; without a stage, once after each move
class GameController {
public:
    GameController();
    ~GameController();

    void setStage(BoardStage*);
    void loadLevel(std::shared_ptr<const LevelPlan>, const RoundOptions& = {});  // throws for an unknown mode
    void resetForReplay(std::uint64_t seed);  // the same level and options, from the start
    void reset();
    void advanceTime(double seconds = 0) { _board.advanceTime(seconds); }

    // ---- the player's finger ----
    bool swipe(Cell from, Direction);
    void tap(Cell);
    void toggleGodMode() { godModeEnabled = !godModeEnabled; }

    Board& board() { return _board; }
    const Board& board() const { return _board; }
    BoardBus& bus() { return _context.bus; }
    MatchManager& matchManager() { return _board.matchManager(); }
    PregameBoosters& pregameBoosters() { return _pregameBoosters; }
    BoardHintHelper& hints() { return _hints; }
    ClickSelectorController& clickSelector() { return _clickSelector; }
    EndGameBonusUtil& endGameBonus() { return _endGameBonus; }
    IObjectiveManager* objectiveManager() const { return _objectiveManager.get(); }  // null until loadLevel
    SpecialObjectManager* getSpecialObjectManager(rt::Name kind) const;

    // ---- for the move's state machine ----
    bool doPostMoveEffect(rt::Name kind);
    void runPostMoveFX();
    void afterExplosions();
    std::vector<Recollection> remember() const;  // for undo: the state of all managers

    bool godModeEnabled = false;  // a tap breaks a piece
    bool loadingGame = false;
    std::function<bool(Cell, Cell)> canSwipeObjects;  // set by a tutorial that allows only some swipes

private:
    void createObjectiveManagers(const LevelPlan&);
    void resetManagers();
    void layOut(const RoundOptions&);
    void forEachSpecialManager(void (SpecialObjectManager::*)());

    BoardContext _context;
    Board _board;
    PregameBoosters _pregameBoosters{_board};
    BoardHintHelper _hints{_board};
    ClickSelectorController _clickSelector{_board};
    EndGameBonusUtil _endGameBonus{_board};
    std::shared_ptr<const LevelPlan> _level;
    std::unique_ptr<IObjectiveManager> _objectiveManager;
    std::array<std::unique_ptr<SpecialObjectManager>, std::size(SpecialObjectManager::ALL)> _specialManagers;
};

}  // namespace game
