#include "services/assets/BaseAssetLoader.h"

#include "board/session/GameController.h"
#include "runtime/clock/TimeSource.h"
#include "services/GameConfig.h"
#include "services/Singleton.h"

namespace game {
namespace {

bool holds(const Scenes& scenes, std::string_view scene) {
    return std::ranges::find(scenes, scene) != scenes.end();
}

}  // namespace

// ---- enqueueing ----

bool BaseAssetLoader::enqueueTemporaryScenes(const Scenes& scenes, Sweep sweep,
                                             const Scenes& preventUnloadScenes) {
    if (sweep == Sweep::Others) unloadUnusedScenes(scenes, preventUnloadScenes);
    return scenes.empty() || enqueue(scenes, Registry::Temporary);
}

// A scene that is already registered stays in its registry, and only its newly downloaded files are enqueued.
bool BaseAssetLoader::enqueue(const Scenes& scenes, Registry registry) {
    bool anyIsNew = false;
    for (const std::string& scene : scenes) {
        const auto [entry, isNew] = _registered.try_emplace(scene, Registered{registry});
        anyIsNew |= isNew;
        const auto files = _allObjects.find(scene);
        if (files == _allObjects.end()) continue;
        for (const QueueEntry& file : files->second) {
            if (!entry->second.sources.insert(file.source).second) continue;
            entry->second.assetNames.insert(file.name);
            _assets.enqueueWithName(file);
            anyIsNew = true;
        }
    }
    return anyIsNew;
}

void BaseAssetLoader::enqueueConfigJSON() {
    const std::string texts = "TextConfig_" + std::string(Singleton::gameConfig().language);
    enqueueTemporaryJSON({"JSONData", "SoundConfig", texts, "Layouts", "TextConfig_en-US"});
}

void BaseAssetLoader::enqueueLayouts(const std::vector<QueueEntry>& layouts) {
    for (const QueueEntry& layout : layouts) _assets.enqueueWithName(layout);
}

Scenes BaseAssetLoader::allAtlases() const {
    const auto isDescription = [](const QueueEntry& file) { return file.source.ends_with(".xml"); };
    Scenes atlases;
    for (const auto& [scene, files] : _allObjects)
        if (files.size() > 1 && std::ranges::any_of(files, isDescription)) atlases.push_back(scene);
    return atlases;
}

// ---- loading ----

void BaseAssetLoader::loadScenes(std::string_view callerId, rt::Action callback, LoadDelay delay) {
    const rt::Milliseconds notBefore = rt::sinceStart() + (delay == LoadDelay::None ? 0 : MINIMUM_LOAD_TIME);
    rt::Action finish = [this, id = std::string(callerId), callback = std::move(callback)] {
        finishLoad(id, callback);
    };
    _assets.loadQueue(guarded([this, notBefore, finish = std::move(finish)](double ratio) mutable {
        send(ON_PROGRESS, ratio);
        if (ratio < 1) return;
        if (rt::sinceStart() >= notBefore) return finish();
        after(double(notBefore - rt::sinceStart()) / 1000, std::move(finish));
    }));
}

void BaseAssetLoader::loadSceneAtOnce(const std::string& scene) {
    enqueueOnDemandScene({scene});
    _assets.loadQueueAtOnce();
}

void BaseAssetLoader::finishLoad(const std::string& callerId, const rt::Action& callback) {
    _assets.loadFinished();
    const std::string_view mysteryBox = AssetLoaderCallersId::MYSTERY_BOX_LOADER_CONTROLLER_FINISH_LOADING;
    if (callerId.find(mysteryBox) == std::string::npos) send(COMPLETE, 1);
    if (callback) callback();
}

// ---- freeing ----

void BaseAssetLoader::unloadUnusedScenes(const Scenes& wanted, const Scenes& spared) {
    Scenes unused;
    for (const auto& [scene, registered] : _registered) {
        const bool stays = scene == "fonts" || (scene == "game" && Singleton::gameController().loadingGame);
        if (!stays && !holds(wanted, scene) && !holds(spared, scene)) unused.push_back(scene);
    }
    unload(unused, Registry::Temporary);
}

void BaseAssetLoader::unload(const Scenes& scenes, Registry registry) {
    for (const std::string& scene : scenes) {
        const auto entry = _registered.find(scene);
        if (entry != _registered.end() && entry->second.registry == registry) free(scene);
    }
}

void BaseAssetLoader::unloadAllScenes() {
    for (const auto& [scene, registered] : std::map(_registered))
        if (scene != PERMANENT_SOUNDS) free(scene);
}

LoadedScenes BaseAssetLoader::loadedScenes() const {
    LoadedScenes loaded;
    for (const auto& [scene, registered] : _registered) {
        const bool isPermanent = registered.registry == Registry::Permanent;
        const bool isTemporary = registered.registry == Registry::Temporary;
        (isPermanent ? loaded.permanent : isTemporary ? loaded.temporary : loaded.vignettes).push_back(scene);
    }
    return loaded;
}

void BaseAssetLoader::enqueue(const LoadedScenes& scenes) {
    enqueue(scenes.permanent, Registry::Permanent);
    enqueue(scenes.temporary, Registry::Temporary);
    enqueue(scenes.vignettes, Registry::Vignette);
}

void BaseAssetLoader::free(const std::string& scene) {
    const auto entry = _registered.extract(scene);
    for (const std::string& name : entry.mapped().assetNames) _assets.unload(name);
}

}  // namespace game
