#pragma once
#include "features/heist/HeistEvents.h"

namespace game {

// Draws rewards from the pool of a floor. Each row has one weight for normal vaults, and one for golden ones.
class HeistRewardsPool {
public:
    explicit HeistRewardsPool(HeistPool pool) : _pool(std::move(pool)) {}

    // Adds the drawn row to `excludeRewards`. Returns none if every row is excluded or filtered out. The
    // caller must still roll the reward's amount.
    std::optional<HeistRewardDef> getRandomRewardDefFromPool(bool golden,
                                                             std::vector<int>& excludeRewards) const;

private:
    std::optional<int> drawRow(bool golden, const std::vector<int>& excludeRewards) const;

    HeistPool _pool;
};

}  // namespace game
