// How assets get into the game
//
// Screens ask the scene loader (BaseAssetLoader) for scenes. It enqueues their files here and starts a run
// (LoadRun), which reads for a few milliseconds in each frame, turns each file into assets (RawAssets) and
// puts these into the tables (AssetStore, which has the lookups: getTexture, getXml, getByteArray, ...).
// Atlases are built last, when all their pages have been loaded.
//
// Files on this machine are read on the game's thread, so a load takes the same number of frames in every
// test. That is quick because nothing is decoded yet: pictures are decoded in later frames, sounds while they
// are heard.
//
// A run never fails. A file that is missing or damaged is logged once, and look-ups return a default.
#pragma once
#include "services/assets/AssetStore.h"

namespace game {

class LoadRun;

struct QueueEntry {
    std::string source;          // a path in the package, "file:" and an absolute path, or a web address
    std::string name;            // if empty, the file's name
    std::optional<float> scale;  // of a picture; if empty, the manager's scale
};

// For a host that serves the game's files from another place. Unused, because none of our platforms does so.
struct IURLMapper {
    virtual ~IURLMapper() = default;
    virtual std::string map(const std::string& url) = 0;
    virtual std::string mapAssetName(const std::string& name) = 0;
};

class AssetManager : public AssetStore {
public:
    static constexpr rt::Name NAME = "AssetManager";
    static constexpr rt::Message<> CANCEL{"cancel"};

    enum class Reload { IfMissing, Always };
    using Progress = rt::Function<void(double ratio)>;

    explicit AssetManager(float scaleFactor = 1) : scaleFactor(scaleFactor) {}

    void enqueue(const std::string& fileOrFolder);
    // Returns the name, or "" if nothing was queued.
    std::string enqueueWithName(QueueEntry, Reload = Reload::IfMissing);
    int numQueuedAssets() const { return int(_queue.size()); }

    // Loads everything that is queued, and reports the progress up to 1. It reports 1 exactly once, when
    // these files and those of earlier runs are loaded. It does not wait for earlier runs with files from the
    // web. If there is nothing to load or to wait for, it reports 1 before it returns.
    void loadQueue(Progress);
    void loadQueueAtOnce();  // loads before it returns; not for files from the web
    bool isLoading() const { return !_runs.empty(); }
    void loadFinished();  // sends "assets_loading_complete" on the bus

    void unload(const std::string& name);  // removes a file's assets, even if the file is still being loaded
    void purgeQueue();                     // also cancels loading; its callbacks are not called again
    void purge();

    float scaleFactor;
    int maxConnections = 5;
    bool keepAtlasXmls = false;
    bool keepFontXmls = false;
    std::unique_ptr<IURLMapper> urlMapper;

private:
    friend class LoadRun;
    void finishRuns();

    std::vector<QueueEntry> _queue;
    std::vector<rt::Ref<LoadRun>> _runs;  // oldest first
};

}  // namespace game
