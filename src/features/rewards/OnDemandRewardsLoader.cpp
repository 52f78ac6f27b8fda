#include "features/rewards/OnDemandRewardsLoader.h"

#include "features/loading/OnDemandLoaderController.h"
#include "features/rewards/Rewarder.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"

#include <algorithm>

namespace game {

// The picture of a holo sticker is in the files of the plain one.
static std::vector<std::string> assetNamesOf(const Rewards& rewards) {
    std::vector<std::string> names;
    for (const RewardDef& reward : rewards) {
        std::string& name = names.emplace_back(reward.asset);
        const std::size_t holo = name.find("-H");
        if (reward.type == Rewarder::REWARD_COLLECTION_STICKER && holo != name.npos) name.erase(holo, 2);
    }
    return names;
}

void OnDemandRewardsLoader::loadRewardAssets(const Rewards& rewards, rt::Action onReady) {
    Scenes names = _controller.filterByScenesAlreadyLoaded(assetNamesOf(rewards));
    std::erase_if(names, [](const std::string& name) {
        return name.empty() || Singleton::assetManager().hasTexture(name);
    });
    _controller.enqueueOnDemand(names);
    _loaded.insert(_loaded.end(), names.begin(), names.end());
    _controller.loadOnDemand(std::move(onReady));
}

void OnDemandRewardsLoader::unloadRewardAssets(const Rewards& rewards) {
    const std::vector<std::string> names = assetNamesOf(rewards);
    _controller.unloadOnDemand(names);
    for (const std::string& name : names)
        if (const auto found = std::ranges::find(_loaded, name); found != _loaded.end()) _loaded.erase(found);
}

void OnDemandRewardsLoader::unloadAllLoaded() {
    _controller.unloadOnDemand(std::exchange(_loaded, {}));
}

}  // namespace game
