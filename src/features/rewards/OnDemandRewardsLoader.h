#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/core/Function.h"

namespace game {

class OnDemandLoaderController;

// Loads the pictures of rewards that are not in memory yet. unloadAllLoaded frees only these pictures.
class OnDemandRewardsLoader {
public:
    explicit OnDemandRewardsLoader(OnDemandLoaderController& controller) : _controller(controller) {}

    void loadRewardAssets(const Rewards&, rt::Action onReady);
    void unloadRewardAssets(const Rewards&);
    void unloadAllLoaded();

private:
    OnDemandLoaderController& _controller;
    std::vector<std::string> _loaded;
};

}  // namespace game
