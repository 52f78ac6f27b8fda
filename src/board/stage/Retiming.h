#pragma once
#include "board/stage/BoardContext.h"

namespace game {

// The rules work out one wave after the other, but the player sees them at the same time: a piece that
// several waves reach breaks with the earliest. A special piece keeps its time, because its own wave starts
// at that time.
inline void bringHitsForward(BoardContext& context, Cell cell, double time) {
    if (time <= 0) return;
    for (Happening& happening : context.happenings) {
        const auto* hit = std::get_if<happened::Hit>(&happening.what);
        if (!hit || hit->piece.cell != cell || hit->fromMatch || hit->shape != BreakType::DEFAULT) continue;
        happening.time = std::min(happening.time, std::max(time, context.clock.now()));
    }
}

}  // namespace game
