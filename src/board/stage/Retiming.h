#pragma once
#include "board/stage/BoardContext.h"

namespace game {

// A piece that several blasts reach breaks with the earliest, though the rules work them out one by one. A
// special piece keeps its time, because its own blast starts then.
inline void bringHitsForward(BoardContext& context, Cell cell, double time) {
    if (time <= 0) return;
    for (Happening& happening : context.happenings) {
        const auto* hit = std::get_if<happened::Hit>(&happening.what);
        if (!hit || hit->piece.cell != cell || hit->fromMatch || hit->shape != BreakType::DEFAULT) continue;
        happening.time = std::min(happening.time, std::max(time, context.clock.now()));
    }
}

}  // namespace game
