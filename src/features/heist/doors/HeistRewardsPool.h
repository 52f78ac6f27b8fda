#pragma once
#include "features/heist/HeistEvents.h"

namespace game {

// One draw from the pool of a floor. Golden vaults weigh its rows differently.
class HeistRewardsPool {
public:
    explicit HeistRewardsPool(HeistPool pool) : _pool(std::move(pool)) {}

    // The reward's amount is still to be rolled. Adds the drawn row to `excludeRewards`; none if every row is
    // excluded or filtered out.
    std::optional<HeistRewardDef> getRandomRewardDefFromPool(bool golden,
                                                             std::vector<int>& excludeRewards) const;

private:
    std::optional<int> drawRow(bool golden, const std::vector<int>& excludeRewards) const;

    HeistPool _pool;
};

}  // namespace game
