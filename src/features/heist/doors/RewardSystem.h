// What lies behind a door
//
// A pick first asks whether it meets the trap, with the chance that the configured system computes: one door
// in a given number, or a sum of factors. Otherwise it gets the first of the floor's rewards, which were
// drawn when the floor began; the others show behind the other doors. A golden vault has no trap.
#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/core/Object.h"

namespace game {

class HeistManager;

class IRewardSystem : public rt::Object {
public:
    // Returns no reward for the trap. With `calculateNewReward`, a reward is drawn from the floor's pool,
    // except from the rows in `excludeRewards`, and its row is added to them. Then no reward may also mean
    // that the pool is used up.
    virtual std::optional<RewardDef> getDoorReward(bool goldenVault, bool avoidVossberg, bool forceVossberg,
                                                   std::vector<int>* excludeRewards,
                                                   bool calculateNewReward) const = 0;
    virtual bool isVossberg() const = 0;            // a random draw at each call
    virtual int getVossbergPercentage() const = 0;  // the chance of the trap, 0 to 100
};

class RewardSystem : public IRewardSystem {
public:
    explicit RewardSystem(const HeistManager& manager) : _heist(manager) {}

    std::optional<RewardDef> getDoorReward(bool goldenVault, bool avoidVossberg, bool forceVossberg,
                                           std::vector<int>* excludeRewards,
                                           bool calculateNewReward) const override;
    bool isVossberg() const override;
    int getVossbergPercentage() const override;

protected:
    virtual int usualPercentage() const = 0;  // the chance of the trap outside special moments
    const HeistManager& _heist;

private:
    std::optional<RewardDef> getRewardDoor(bool goldenVault, std::vector<int>& excludeRewards) const;
};

// The trap is behind one door in a given number.
class RandomRewardSystem : public RewardSystem {
public:
    using RewardSystem::RewardSystem;

private:
    int usualPercentage() const override;
};

// The chance of the trap grows with what the player has, did and paid.
class FixedRewardSystem : public RewardSystem {
public:
    using RewardSystem::RewardSystem;

private:
    void build() override;
    int usualPercentage() const override;
    int floorsAboveGold() const;

    int _globalVossbergChance = 0;  // added by playing on, until the end of the run
};

}  // namespace game
