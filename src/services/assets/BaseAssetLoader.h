// Screens load and free their files by scene
//
//     loader.enqueueTemporaryScenes({"uiMap", "CostumeLookup"});
//     loader.loadScenes(AssetLoaderCallersId::MAP_SCREEN_LOAD_ASSETS, guarded([this] { show(); }));
//
// A scene is a group of files whose names begin alike. Permanent scenes stay loaded. Temporary scenes belong
// to the current screen: enqueueing a list of them first frees all others (the sweep), so home and level
// replace each other in memory. Vignette scenes are freed only by unloadVignettesScenes.
#pragma once
#include "services/assets/AssetLoaderCallersId.h"
#include "services/assets/AssetManager.h"

namespace game {

using Scenes = std::vector<std::string>;

enum class Sweep { Others, Nothing };
enum class LoadDelay { MinimumLoadTime, None };

struct LoadedScenes {
    Scenes permanent, temporary, vignettes;
};

class BaseAssetLoader : public rt::EventDispatcher {
public:
    static constexpr rt::Message<double> ON_PROGRESS{"on progress"};
    static constexpr rt::Message<double> COMPLETE{"complete"};
    static constexpr std::int64_t MINIMUM_LOAD_TIME = 3000;  // milliseconds

    // These return true if they added a scene, or a file that has been downloaded since its scene was added.
    // A scene without files is no error.
    bool enqueueTemporaryScenes(const Scenes&, Sweep = Sweep::Others, const Scenes& preventUnloadScenes = {});
    bool enqueueOnDemandScene(const Scenes& scenes) { return enqueue(scenes, Registry::Temporary); }
    bool enqueueCollectiblesBySetId(const Scenes& setIds) { return enqueue(setIds, Registry::Temporary); }
    bool enqueueVignetteScenes(const Scenes& scenes) { return enqueue(scenes, Registry::Vignette); }
    void enqueuePermanentScenes(const Scenes& scenes) { enqueue(scenes, Registry::Permanent); }
    bool sceneExists(std::string_view scene) const { return _registered.contains(scene); }

    // Loads everything that is enqueued. Each call runs its own callback. If there is no delay and nothing to
    // load, the callback runs before the function returns.
    void loadScenes(std::string_view callerId, rt::Action callback, LoadDelay = LoadDelay::MinimumLoadTime);
    void loadSceneAtOnce(const std::string& scene);  // loads a temporary scene within this frame

    void unloadScenes(const Scenes& scenes) { unload(scenes, Registry::Temporary); }
    void unloadCollectible(const std::string& setId) { unloadScenes({setId}); }
    void unloadVignettesScenes(const Scenes& scenes) { unload(scenes, Registry::Vignette); }
    void unloadAllScenes();  // except the permanent sounds
    LoadedScenes loadedScenes() const;
    void enqueue(const LoadedScenes&);  // the scenes that `loadedScenes` returned earlier
    Scenes allAtlases() const;

    // Scenes that the start and the screens ask for
    void enqueueConfigJSON();
    void enqueuePermanentZlibSpritesheets() { enqueuePermanentScenes({"perm"}); }
    void enqueuePermanentZlib() { enqueuePermanentScenes({PERMANENT_SOUNDS}); }
    void enqueueParticles() { enqueueTemporaryJSON({"ParticleSystem"}); }
    void enqueueTemporaryZlibSpritesheets(const std::string& scene) { enqueueOnDemandScene({scene}); }
    void enqueueTemporaryJSON(const Scenes& fileNames) { enqueueOnDemandScene(fileNames); }
    void enqueueMaps(const Scenes& fileNames) { enqueueOnDemandScene(fileNames); }
    void enqueueXMLLayout(const Scenes& fileNames) { enqueuePermanentScenes(fileNames); }
    void enqueueLevels(const Scenes& fileNames) { enqueuePermanentScenes(fileNames); }

    // Functions that depend on where the files are
    virtual void loadSpritesheetsIntoDictionary() = 0;
    virtual void addDownloadedFile(const std::string& absolutePath) = 0;
    virtual void enqueueFonts() = 0;
    virtual std::vector<QueueEntry> getLayoutNames() const = 0;
    virtual std::string getVideoUrl(const std::string& videoName) const = 0;
    void enqueueLayouts(const std::vector<QueueEntry>&);

protected:
    explicit BaseAssetLoader(AssetManager& assets) : _assets(assets) {}

    AssetManager& _assets;
    std::map<std::string, std::vector<QueueEntry>, std::less<>> _allObjects;  // the files of each scene

private:
    static constexpr const char* PERMANENT_SOUNDS = "sounds-perm";

    enum class Registry { Permanent, Temporary, Vignette };
    struct Registered {
        Registry registry;
        std::set<std::string> assetNames;
        std::set<std::string> sources;
    };

    bool enqueue(const Scenes&, Registry);
    void unloadUnusedScenes(const Scenes& wanted, const Scenes& spared);
    void unload(const Scenes&, Registry);
    void free(const std::string& scene);
    void finishLoad(const std::string& callerId, const rt::Action& callback);

    std::map<std::string, Registered, std::less<>> _registered;
};

}  // namespace game
