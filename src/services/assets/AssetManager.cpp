#include "services/assets/AssetManager.h"

#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/assets/AssetNames.h"
#include "services/assets/AssetSources.h"
#include "services/assets/LoadRun.h"
#include "services/bus/NotificationType.h"

namespace game {

AssetManager& Singleton::assetManager() {
    return servicesManager().getService<AssetManager>();
}

void AssetManager::enqueue(const std::string& fileOrFolder) {
    if (!isFolderSource(fileOrFolder)) {
        enqueueWithName({fileOrFolder});
        return;
    }
    for (const std::string& entry : listSources(fileOrFolder)) enqueue(entry);
}

std::string AssetManager::enqueueWithName(QueueEntry entry, Reload reload) {
    if (std::ranges::count(_queue, entry.source, &QueueEntry::source) > 0) return "";
    if (entry.name.empty()) entry.name = getBasenameFromUrl(entry.source);
    addZlibAsset(entry.name, entry.name);
    if (reload == Reload::IfMissing && isAssetLoaded(entry.name)) return "";

    if (!entry.scale) entry.scale = entry.name.find("db_") == std::string::npos ? scaleFactor : 1;
    log("Enqueuing '" + entry.name + "." + getExtensionFromUrl(entry.source) + "'");
    return _queue.emplace_back(std::move(entry)).name;
}

void AssetManager::loadQueue(Progress onProgress) {
    rt::require(bool(onProgress), "Argument 'onProgress' must not be null");
    std::vector<QueueEntry> entries = std::exchange(_queue, {});
    bool mustWait = false;
    for (const auto& run : _runs) {
        if (run->isRemote()) continue;
        mustWait = true;
        std::erase_if(entries, [&run](const QueueEntry& entry) { return run->carries(entry.source); });
    }
    if (entries.empty() && !mustWait) return onProgress(1);
    _runs.push_back(rt::make<LoadRun>(*this, std::move(entries), std::move(onProgress)));
    _runs.back()->start();
}

void AssetManager::loadQueueAtOnce() {
    rt::make<LoadRun>(*this, std::exchange(_queue, {}), [](double) {})->readAll();
}

// Loading runs end in the order in which they started, because a later run may need files of an earlier one.
// Downloads from the web do not delay later runs.
void AssetManager::finishRuns() {
    bool earlierOneIsLoading = false;
    for (const auto& run : std::vector(_runs)) {
        if (!run->isDone()) earlierOneIsLoading |= !run->isRemote();
        if (!run->isDone() || earlierOneIsLoading) continue;
        if (std::erase(_runs, run) > 0) run->reportEnd();
    }
}

void AssetManager::loadFinished() {
    bus().send(NotificationType::ASSETS_LOADING_COMPLETE);
}

void AssetManager::unload(const std::string& name) {
    std::erase_if(_queue, [&name](const QueueEntry& entry) { return entry.name == name; });
    for (const auto& run : _runs) run->abandon(name);
    removeZlibAssets(name);
}

void AssetManager::purgeQueue() {
    _queue.clear();
    for (const auto& run : std::exchange(_runs, {})) run->cancel();
    send(CANCEL);
}

void AssetManager::purge() {
    log("Purging all assets, emptying queue");
    purgeQueue();
    clearTables();
}

}  // namespace game
