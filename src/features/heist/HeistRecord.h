#pragma once
#include "services/player/StateMapper.h"
#include "services/player/UserData.h"

namespace game {

// The heist's part of the player's state: bags, the floor, prices paid, hints seen.
inline StateMapper heistRecord() {
    return StateMapper("features.Heist");
}

}  // namespace game
