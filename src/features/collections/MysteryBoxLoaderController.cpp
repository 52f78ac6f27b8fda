#include "features/collections/MysteryBoxLoaderController.h"

#include "features/rewards/Rewarder.h"
#include "services/ServicesManager.h"
#include "services/assets/AssetLoaderCallersId.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/CollectionNotifications.h"
#include "services/player/Components.h"

namespace game {
namespace {

void announce() {
    bus().send(NotificationType::COLLECTION_LOADED);
}

}  // namespace

MysteryBoxLoaderController& Singleton::mysteryBoxLoaderController() {
    return service<MysteryBoxLoaderController>();
}

void MysteryBoxLoaderController::loadSetId(std::string_view setId, rt::Action loaded, Sets kind) {
    const std::string id(setId);
    if (!loaded) loaded = [] {};
    if (const auto load = _loading.find(id); load != _loading.end())
        return load->second.push_back(std::move(loaded));

    // Asks the scene loader, not the lists here: a new screen may have freed the set.
    BaseAssetLoader& loader = Singleton::assetLoader();
    if (!loader.enqueueCollectiblesBySetId({id})) {
        after(0, announce);
        return loaded();
    }
    (kind == Sets::Featured ? _featured : _regular).insert(id);
    _loading[id].push_back(std::move(loaded));
    const rt::Handle patience = after(PATIENCE_SECONDS, [this, id] { finishLoading(id); });
    const std::string callerId =
        std::string(AssetLoaderCallersId::MYSTERY_BOX_LOADER_CONTROLLER_FINISH_LOADING.text()) + "_" + id;
    loader.loadScenes(callerId, guarded([this, id, patience = patience]() mutable {
                          patience.cancel();
                          after(0, [this, id] { finishLoading(id); });
                      }),
                      LoadDelay::None);
}

void MysteryBoxLoaderController::loadSetsOf(const std::vector<RewardDef>& rewards) {
    for (const RewardDef& reward : rewards) {
        if (reward.type != Rewarder::REWARD_COMPONENT) continue;
        loadSetId(collectibleOf(reward.name));
        loadSetId(reward.asset);
    }
}

void MysteryBoxLoaderController::finishLoading(const std::string& setId) {
    const auto load = _loading.extract(setId);
    if (!load) return;
    announce();
    for (const rt::Action& loaded : load.mapped()) loaded();
}

void MysteryBoxLoaderController::unloadSet(std::string_view setId) {
    _regular.erase(std::string(setId));
}

void MysteryBoxLoaderController::unloadAllSets(Sets kind) {
    if (setLoaded() > 0) return;
    for (const std::string& id : std::exchange(kind == Sets::Featured ? _featured : _regular, {}))
        Singleton::assetLoader().unloadCollectible(id);
}

}  // namespace game
