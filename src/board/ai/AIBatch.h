#pragma once
#include "board/ai/AIPlayer.h"
#include "board/definitions/LevelPlan.h"

#include <memory>
#include <vector>

namespace game {

// Many games of one level. Game n has the seed firstSeed + n, whichever thread plays it.
struct AIBatch {
    std::vector<AIGameResult> play() const;

    std::shared_ptr<const LevelPlan> level;
    int games = 100;
    AIStyle style = AIStyle::Weighing;
    int threads = 1;
    std::uint64_t firstSeed = 1;
};

}  // namespace game
