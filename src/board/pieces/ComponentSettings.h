#pragma once
#include "board/model/BreakType.h"
#include "board/model/ColorConfig.h"
#include "board/model/PieceData.h"

#include <vector>

namespace game {

// The settings of a definition's components, read once. Shared by all pieces of the definition.
struct ComponentSettings {
    void read(PieceData components);

    struct Breaker {
        BreakType shape = BreakType::DEFAULT;
        Color color = Color::ANY;
        std::vector<rt::Name> morphTypes;
    } breaker;

    struct Collectible {
        bool repeatable = false;
        int layer = -1;
    } collectible;

    struct KillBreaker {
        bool standard = false;
        bool booster = false;
    } killBreaker;

    struct SpawnOnExplode {
        bool triggerByRainbow = false;
    } spawnOnExplode;
};

}  // namespace game
