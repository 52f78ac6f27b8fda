#pragma once

#include "runtime/core/Object.h"

namespace game {

class LevelTest;

// The full test's script for a map. First it buys coins. Then, for each level: go to its world and buy coins
// again (on the main map only), take a booster along, make five moves, lose, play it again, use a booster,
// make four moves, and win by command. Each step waits long enough for the game to show what it needs, and
// skips what does not appear.
class MapTestFlow : public rt::Object {
public:
    explicit MapTestFlow(LevelTest& test) : _test(test) {}
    void stop();

private:
    using Step = void (MapTestFlow::*)();

    void build() override;
    void later(double seconds, Step);
    bool isEventLevel() const;

    // ---- between levels ----
    void visitStore(Step next);
    void mapStep();
    void openLevel();
    void minimapStep();
    void eventLevelStep();
    void preLevelStep();
    void checkPreLevelPurchase();
    void startLevel();
    void levelEndStep();

    // ---- in a level ----
    void waitForMove();
    void waitForMoveAtMost5Seconds();
    void onMoveFinished();
    void scriptStep();
    void makeMove();
    void useBooster();
    void loseAndRestart();
    void giveUp();
    void replay();
    void restart();

    LevelTest& _test;
    int _step = 0;
    int _refusals = 0;  // how often the current step has failed
    bool _tutorialsWereOn = false;
    rt::Scope _waiting{*this};
};

}  // namespace game
