#include "features/loading/OnDemandLoaderController.h"

#include "runtime/clock/TimeSource.h"
#include "services/ServicesManager.h"

namespace game {

OnDemandLoaderController& Singleton::onDemandLoaderController() {
    return service<OnDemandLoaderController>();
}

void OnDemandLoaderController::enqueueOnDemand(const Scenes& scenes) {
    const Scenes wanted = filterByScenesAlreadyLoaded(scenes);
    _chunk.insert(_chunk.end(), wanted.begin(), wanted.end());
    Singleton::assetLoader().enqueueOnDemandScene(wanted);
}

void OnDemandLoaderController::loadOnDemand(rt::Action callback, std::string_view key) {
    if (!callback) callback = [] {};
    if (std::exchange(_chunk, {}).empty()) return callback();
    const std::string callerId = key.empty() ? std::to_string(rt::now()) : std::string(key);
    Singleton::assetLoader().loadScenes(callerId, _loads.guarded(std::move(callback)));
}

void OnDemandLoaderController::unloadOnDemand(const Scenes& scenes) {
    Singleton::assetLoader().unloadScenes(scenes);
}

void OnDemandLoaderController::clearAll() {
    _chunk.clear();
    _loads.end();
}

// Asks the scene loader, as a new screen may have freed what was loaded here.
Scenes OnDemandLoaderController::filterByScenesAlreadyLoaded(Scenes scenes) const {
    std::erase_if(scenes,
                  [](const std::string& scene) { return Singleton::assetLoader().sceneExists(scene); });
    return scenes;
}

}  // namespace game
