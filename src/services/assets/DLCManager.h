// What is downloaded, and whether it has arrived
//
// "DLCConfig" names series of bundles for each platform. Once in each run, the manager goes through them, one
// numbered bundle after another. Files that are already on the device are not fetched again. Nothing waits
// for this: features call the checks below, which return true as soon as the files have arrived.
#pragma once
#include "services/config/BootstrapConfig.h"

#include <set>

namespace game {

class IDioramaDef;

struct DLCConfigVO {
    bool enabled = false;
    // Platform -> its series. The series "worlds" has the bundles "worlds1", "worlds2" and so on.
    std::map<std::string, std::vector<std::string>> bundlesToDownload;
    rt::Value dlcWorlds, dlcFolders;

    static Config<DLCConfigVO> get();
    static const rt::FieldList& fields();
};

class DLCManager : public IService {
public:
    static constexpr rt::Name NAME = "DLCManager";
    static constexpr std::string_view DIRECTORY = "spritesheets/";
    using Text = std::string_view;

    void initDLC();
    void startDLC(Text bundleToDownload = {});  // continues the named series, or begins the next one
    bool isDLCDownloaded() const { return _avoidDLCChecks || _allDLCDownloaded; }
    void addDownloadedFile(Text fileName) { _downloadedFiles.emplace(fileName); }

    // For the developers' screens. "dlcRefresh" is sent when the message changes.
    const std::string& globalMessage() const { return _globalMessage; }
    // Atlas -> how many of its files the manifests list.
    const std::map<std::string, int>& getFiles() const { return _files; }

    // ---- true if it is on the device, shipped or downloaded ----
    bool isFileDownloaded(Text fileName) const;
    bool isAtlasDownloaded(Text atlasName) const;
    bool isWorldLoaded(int worldId) const;
    bool isHeistSkinDownloaded(Text skin) const;
    bool isDioramaDownloaded(const IDioramaDef&) const;  // defined in features/diorama
    // The season's record: {id, episodes: [{scenes: [{parts}]}]}
    bool isNarrativeDownloaded(const rt::Value& narrativeSeason) const;
    bool isSeasonalNarrativeDownloaded(const rt::Value& seasonalNarrative, Text seasonalSkin) const;
    static std::string callToActionAtlas(int season);  // the pictures of the season's paid parts

private:
    void listen();
    void setupFirstBundleToDownload();
    void onManifestReady(const rt::Value& manifest);
    void addFileToList(const std::string& path);
    void onFileReady(Text path);
    void onManifestError(Text id);
    void onBundleFinished();
    void downloadNextBundle();
    void endWalk();
    void showCount();
    void showFailure(std::string message);
    void updateGlobalMessage(std::string message);
    std::string currentBundleName() const { return _currentSeries + std::to_string(_currentBundleId); }
    std::string currentDownloadId() const;

    bool hasImage(Text name) const;
    bool hasPicture(Text name) const { return hasImage(name) || isAtlasDownloaded(name); }
    bool hasAllListed(Text pathPrefix) const;
    bool checkNarrativeFilesDownloaded(const rt::Value& season) const;

    enum class Step { Resting, WaitingForManifest, ReceivingFiles };
    Step _step = Step::Resting;
    std::string _currentSeries;
    int _currentBundleId = 1, _currentBundleMaxIds = 0;
    int _currentBundleTotalFiles = 0, _currentBundleDownloadedFiles = 0;
    std::size_t _dlcConfigBundleId = 0;  // index of the next series
    std::size_t _failedAttempts = 0;     // at the current manifest
    bool _initialised = false, _allDLCDownloaded = false, _avoidDLCChecks = false;
    std::string _globalMessage, _lastFailure;

    using Paths = std::set<std::string, std::less<>>;
    std::map<std::string, int> _files;
    Paths _listedFiles, _downloadedFiles, _filesInBuild;
};

}  // namespace game
