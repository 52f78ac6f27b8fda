// What lies behind a door
//
// First a random draw decides whether the picked door has the trap. Its chance is 1 in `maxDoors` or a sum of
// factors, as configured. If there is no trap, the door has the first of the floor's rewards, which were
// drawn when the floor began; the others show behind the other doors. A golden vault has no trap.
#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/core/Object.h"

namespace game {

class HeistManager;

class IRewardSystem : public rt::Object {
public:
    // Returns the first of the floor's rewards, or no value for the trap. With `calculateNewReward`, draws a
    // new reward from the floor's pool instead. The draw leaves out the rows in `excludeRewards`, and adds
    // its own row to them. If no row is left, there is no value either.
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
    virtual int usualPercentage() const = 0;  // the chance of the trap, unless a special moment sets it
    const HeistManager& _heist;

private:
    std::optional<RewardDef> getRewardDoor(bool goldenVault, std::vector<int>& excludeRewards) const;
};

// The chance of the trap is 1 in `maxDoors`.
class RandomRewardSystem : public RewardSystem {
public:
    using RewardSystem::RewardSystem;

private:
    int usualPercentage() const override;
};

// The chance of the trap is the sum of the factors in HeistConfigVO::TrapChance that apply to the player.
class FixedRewardSystem : public RewardSystem {
public:
    using RewardSystem::RewardSystem;

private:
    void build() override;
    int usualPercentage() const override;
    int floorsAboveGold() const;

    int _globalVossbergChance = 0;  // grows each time the player pays to play on in this run
};

}  // namespace game
