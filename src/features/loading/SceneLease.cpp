#include "features/loading/SceneLease.h"

#include "services/ServicesManager.h"
#include "services/assets/AssetLoaderCallersId.h"

#include <algorithm>

namespace game {

class SceneLease::Counts : public rt::Object {
public:
    static constexpr rt::Name NAME = "SceneLeaseCounts";
    struct Scene {
        int leases = 0;
        bool isOurs = false;
    };
    std::map<std::string, Scene> scenes;
};

void SceneLease::build() {
    BaseAssetLoader& loader = Singleton::assetLoader();
    Counts& counts = Singleton::service<Counts>();
    _loader = loader;
    _counts = counts;
    for (const std::string& name : _scenes) {
        Counts::Scene& scene = counts.scenes[name];
        ++scene.leases;
        scene.isOurs |= !loader.sceneExists(name);
    }
    loader.enqueueOnDemandScene(_scenes);
}

void SceneLease::ending() {
    if (!_counts || !_loader) return;
    auto& scenes = _counts.get()->scenes;
    for (const std::string& name : _scenes) {
        if (--scenes[name].leases > 0) continue;
        if (scenes[name].isOurs) _loader.get()->unloadScenes({name});
        scenes.erase(name);
    }
}

Scenes SceneLease::heldBeside(const Scenes& wanted) {
    Scenes held;
    for (auto& [name, scene] : Singleton::service<Counts>().scenes) {
        held.push_back(name);
        if (std::ranges::count(wanted, name) > 0) scene.isOurs = false;
    }
    return held;
}

void SceneLease::whenLoaded(rt::Action loaded) {
    Singleton::assetLoader().loadScenes(AssetLoaderCallersId::ASSET_LOADER_CONTROLLER_LOAD_SCENES_ON_DEMAND,
                                        guarded(std::move(loaded)), LoadDelay::None);
}

rt::Ref<SceneLease> SceneLease::loadedAtOnce(const Scenes& scenes) {
    const auto lease = rt::make<SceneLease>(scenes);
    for (const std::string& scene : scenes) Singleton::assetLoader().loadSceneAtOnce(scene);
    return lease;
}

}  // namespace game
