#pragma once
#include "board/stage/BoardListener.h"
#include "board/stage/BoardStage.h"
#include "board/stage/ModelClock.h"
#include "data/Random.h"

#include <algorithm>
#include <vector>

namespace game {

// Everything that the parts of one game share. Two games share nothing, so they may run on two threads.
struct BoardContext {
    // Adds a happening to the current pass. A time in the past counts as now.
    template <class What> void show(double time, const What& what) {
        if (stage) happenings.push_back({std::max(time, clock.now()), what});
    }

    ModelClock clock;
    rt::Random random;
    BoardBus bus;
    BoardStage* stage = nullptr;
    std::vector<Happening> happenings;
};

}  // namespace game
