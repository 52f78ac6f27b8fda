#include "services/assets/DLCManager.h"

#include "data/Log.h"
#include "services/GameConfig.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/AssetSources.h"
#include "services/assets/DLC.h"
#include "services/bus/NotificationType.h"
#include "services/device/PlatformUtil.h"
#include "services/player/LocalPersist.h"
#include "services/player/User.h"

namespace game {
namespace {

using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("Downloads");
constexpr double PAUSE_BETWEEN_BUNDLES = 1;
constexpr double RETRY_SECONDS[] = {5, 20, 80};  // after the last retry, the series waits for an app restart
constexpr std::string_view FINISHED = "bundlesAlreadyDownloaded";

struct DLCTracker {
    static void trackManifestStart(const std::string& bundle) {
        Singleton::trackingManager().taskStart(task(bundle));
    }
    static void trackManifestError(const std::string& bundle) {
        Singleton::trackingManager().taskUpdate(task(bundle));
    }
    static void trackManifestEnd(const std::string& bundle) {
        Singleton::trackingManager().taskEnd(task(bundle));
    }

    static Value task(const std::string& bundle) {
        return Value::object({{"event_id", "DLC"}, {"task_id", "DLC"}, {"sub_event_id", "DLC_" + bundle}});
    }
};

std::vector<std::string> configuredSeries() {
    const Config<DLCConfigVO> config = DLCConfigVO::get();
    const auto found = config->bundlesToDownload.find(std::string(PlatformUtil::getPlatformForDLC()));
    return found == config->bundlesToDownload.end() ? std::vector<std::string>() : found->second;
}

LocalPersist& device() {
    return Singleton::service<LocalPersist>();
}

}  // namespace

Config<DLCConfigVO> DLCConfigVO::get() {
    return BootstrapConfig::getConfig<DLCConfigVO>(ConfigsNames::DLC_CONFIG);
}

const rt::FieldList& DLCConfigVO::fields() {
    static const rt::FieldList list{{"enabled", &DLCConfigVO::enabled},
                                    {"bundlesToDownload", &DLCConfigVO::bundlesToDownload},
                                    {"dlcWorlds", &DLCConfigVO::dlcWorlds},
                                    {"dlcFolders", &DLCConfigVO::dlcFolders}};
    return list;
}

DLCManager& Singleton::dlcManager() {
    return service<DLCManager>();
}

void DLCManager::initDLC() {
    if (std::exchange(_initialised, true)) return;
    _avoidDLCChecks = PlatformUtil::isSimulator();
    _allDLCDownloaded = _avoidDLCChecks || !DLCConfigVO::get()->enabled;
    if (_allDLCDownloaded)
        return updateGlobalMessage(_avoidDLCChecks ? "No DLC on Desktop." : "DLC disabled.");

    for (const std::string& source : listContent(DIRECTORY))
        if (const std::size_t start = source.rfind(DIRECTORY); start != source.npos)
            _filesInBuild.insert(source.substr(start));
    listen();
    setupFirstBundleToDownload();
}

// The downloader also serves the backend's client, and may report an event twice, so unexpected events are
// ignored.
void DLCManager::listen() {
    const auto concerns = [this](const DLCEvent& event, Step step) {
        return _step == step && event.id == currentDownloadId();
    };
    DLC& dlc = DLC::instance();
    on(dlc, DLCEvent::EVENT_INIT_ERROR, [=, this](const DLCEvent& event) {
        if (concerns(event, Step::WaitingForManifest)) updateGlobalMessage("DLC Initialization Error.");
    });
    on(dlc, DLCFileEvent::EVENT_MANIFEST_READY, [=, this](const DLCFileEvent& event) {
        if (concerns(event, Step::WaitingForManifest)) onManifestReady(event.data);
    });
    on(dlc, DLCFileEvent::EVENT_MANIFEST_ERROR, [=, this](const DLCFileEvent& event) {
        if (!concerns(event, Step::WaitingForManifest)) return;
        LOG.warn("The manifest of %s: %s", event.id.c_str(), event.errorMessage.c_str());
        onManifestError(event.id);
    });
    on(dlc, DLCFileEvent::EVENT_FILE_READY, [=, this](const DLCFileEvent& event) {
        if (concerns(event, Step::ReceivingFiles)) onFileReady(event.relativePath);
    });
    on(dlc, DLCFileEvent::EVENT_FILE_ERROR, [=, this](const DLCFileEvent& event) {
        if (!concerns(event, Step::ReceivingFiles)) return;
        LOG.warn("%s of %s is refused: %s", event.relativePath.c_str(), event.id.c_str(),
                 event.errorMessage.c_str());
        showFailure("Bundle: " + currentBundleName() + "\nError in file " + event.relativePath);
    });
    on(dlc, DLCEvent::EVENT_DLC_FINISHED, [=, this](const DLCEvent& event) {
        if (concerns(event, Step::ReceivingFiles)) onBundleFinished();
    });
}

void DLCManager::setupFirstBundleToDownload() {
    const Value version(Singleton::gameConfig().VERSION);
    if (device().localData().dlcData["version"] != version)
        device().edit(
            [&](LocalData& data) { data.dlcData.set("version", version).set(FINISHED, Value::object()); });

    const Value finished = device().localData().dlcData[FINISHED];
    const std::vector<std::string> series = configuredSeries();
    const auto unfinished = std::ranges::find_if(series, [&](const std::string& name) {
        return finished[name]["bundleId"].toInt() < finished[name]["bundleMaxId"].toInt();
    });
    if (unfinished == series.end()) return startDLC();
    _dlcConfigBundleId = std::size_t(unfinished - series.begin());
    _currentBundleId = finished[*unfinished]["bundleId"].toInt();
    startDLC(*unfinished);
}

void DLCManager::startDLC(Text bundleToDownload) {
    const std::vector<std::string> series = configuredSeries();
    if (!bundleToDownload.empty()) {
        _currentSeries = std::string(bundleToDownload);
    } else {
        if (series.empty()) return updateGlobalMessage("DLCConfig wrong, please check!");
        if (_dlcConfigBundleId >= series.size()) return endWalk();
        _currentBundleId = 1;
        _currentSeries = series[_dlcConfigBundleId++];
    }

    _step = Step::WaitingForManifest;
    try {
        DLC::start(currentDownloadId());
    } catch (const NativeError& error) {
        LOG.warn("%s cannot be started: %s", currentDownloadId().c_str(), error.what());
        return updateGlobalMessage("DLC Initialization Error.");
    }
    if (std::ranges::count(series, _currentSeries) > 0) DLCTracker::trackManifestStart(currentBundleName());
    updateGlobalMessage("Bundle: " + currentBundleName() + " started.\nWaiting for manifest.");
}

std::string DLCManager::currentDownloadId() const {
    return std::string(PlatformUtil::getPlatformForDLC()) + "/" + currentBundleName();
}

void DLCManager::onManifestReady(const Value& manifest) {
    _step = Step::ReceivingFiles;
    _failedAttempts = 0;
    const Value& files = manifest["dlc"]["files"];
    _currentBundleTotalFiles = int(files.size());
    _currentBundleMaxIds = manifest["bundleCount"].toInt();
    _currentBundleDownloadedFiles = 0;
    const bool counts = Singleton::user().devMenusEnabled();
    for (const Value& file : files.elements()) {
        const std::string path = file["name"].toString();
        addFileToList(path);
        if (counts && (_filesInBuild.contains(path) || _downloadedFiles.contains(path)))
            ++_currentBundleDownloadedFiles;
    }
    showCount();
}

// If the game was closed in the middle of a series, the next run first downloads the rest of the series, and
// then goes through all its bundles from the first. So a manifest may arrive twice, but each path is counted
// only once.
void DLCManager::addFileToList(const std::string& path) {
    const std::string fileName = path.substr(path.rfind('/') + 1);
    if (_listedFiles.insert(path).second) ++_files[fileName.substr(0, fileName.find('-'))];
}

void DLCManager::onFileReady(Text path) {
    ++_currentBundleDownloadedFiles;
    addDownloadedFile(path);
    if (Singleton::user().devMenusEnabled()) showCount();
}

void DLCManager::onManifestError(Text id) {
    _step = Step::Resting;
    DLCTracker::trackManifestError(currentBundleName());
    const std::string message = "Bundle: " + std::string(id) + "\nDLC Manifest Error.";
    if (_failedAttempts < std::size(RETRY_SECONDS)) {
        after(RETRY_SECONDS[_failedAttempts++], [this] { startDLC(_currentSeries); });
        return updateGlobalMessage(message);
    }
    _failedAttempts = 0;
    showFailure(message);
    after(PAUSE_BETWEEN_BUNDLES, [this] { startDLC(); });
}

void DLCManager::onBundleFinished() {
    _step = Step::Resting;
    updateGlobalMessage("Bundle: " + currentBundleName() + " downloaded.\nWaiting for new bundle.");
    device().edit([this](LocalData& data) {
        if (!data.dlcData.has(FINISHED)) return;
        data.dlcData.set({FINISHED, _currentSeries}, Value::object({{"bundleId", _currentBundleId},
                                                                    {"bundleMaxId", _currentBundleMaxIds}}));
    });
    DLCTracker::trackManifestEnd(currentBundleName());
    after(PAUSE_BETWEEN_BUNDLES, [this] { downloadNextBundle(); });
}

void DLCManager::downloadNextBundle() {
    if (_currentBundleId >= _currentBundleMaxIds) return startDLC();
    ++_currentBundleId;
    startDLC(_currentSeries);
}

void DLCManager::endWalk() {
    _allDLCDownloaded = _lastFailure.empty();
    updateGlobalMessage(_allDLCDownloaded ? "All DLC downloaded!" : _lastFailure);
}

void DLCManager::showCount() {
    updateGlobalMessage("Bundle: " + currentBundleName() + " | " +
                        std::to_string(_currentBundleDownloadedFiles) + " / " +
                        std::to_string(_currentBundleTotalFiles));
}

void DLCManager::showFailure(std::string message) {
    _lastFailure = message;
    updateGlobalMessage(std::move(message));
}

void DLCManager::updateGlobalMessage(std::string message) {
    _globalMessage = std::move(message);
    bus().send(NotificationType::DLC_REFRESH);
}

}  // namespace game
