#pragma once
#include "board/definitions/LevelDef.h"
#include "runtime/display/Container.h"

namespace rt {
class TextField;
}

namespace game {

class GameAIController;
class LoaderMeter;

// Replaces the level on the screen while the AI player plays a batch of games.
class BatchDisplay : public rt::Container {
public:
    explicit BatchDisplay(LevelDef level) : _level(std::move(level)) {}

private:
    void build() override;
    void place();
    void onGameFinished();
    void showResult();

    LevelDef _level;
    rt::Ref<GameAIController> _ai;
    rt::Handle _listening;
    rt::Container* _whileRunning = nullptr;
    LoaderMeter* _meter = nullptr;
    rt::TextField *_heading = nullptr, *_tally = nullptr;
};

}  // namespace game
