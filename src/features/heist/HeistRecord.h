#pragma once
#include "services/player/StateMapper.h"
#include "services/player/UserData.h"

namespace game {

// What the player's state holds of the heist: bags, the floor, prices paid, hints seen.
inline StateMapper heistRecord() {
    return StateMapper("features.Heist");
}

}  // namespace game
