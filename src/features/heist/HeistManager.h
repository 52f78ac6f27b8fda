// STAND-IN
#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/core/Object.h"

namespace game {

// The cellar stays locked.
class HeistManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "HeistManager";

    bool isHeistActive() const { return false; }
    const Rewards& currentBounty() const { return bounty; }

    Rewards bounty;  // for a test
};

}  // namespace game
