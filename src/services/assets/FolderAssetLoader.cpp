#include "services/assets/FolderAssetLoader.h"

#include "runtime/Runtime.h"
#include "runtime/files/Folder.h"
#include "services/ServicesManager.h"
#include "services/Singleton.h"
#include "services/assets/AssetNames.h"
#include "services/assets/AssetSources.h"
#include "services/assets/DLC.h"

namespace game {
namespace {

constexpr const char* SCANNED_FOLDERS[] = {"spritesheets/", "zlib/", "levels/", "splashscreen/", "JSONData/"};
constexpr const char* FONTS_FOLDER = "fonts/";
constexpr const char* LAYOUTS_FOLDER = "layouts/";
constexpr const char* VIDEO_FOLDER = "videos/";
constexpr const char* FONTS_SCENE = "fonts";
constexpr const char* LOOSE_SOUNDS = "sounds/";

std::string fileNameOf(const std::string& source) {
    return source.substr(source.rfind('/') + 1);
}

bool hasExtension(const std::string& source) {
    return !fileNameOf(source).empty() && !getExtensionFromUrl(source).empty();
}

bool isLooseSound(const std::string& source) {
    return getExtensionFromUrl(source) == "mp3";
}

QueueEntry entryOf(const std::string& source) {
    const std::string stem = getBasenameFromUrl(source);
    return {source, isLooseSound(source) ? LOOSE_SOUNDS + stem : stem, getScale(stem)};
}

std::vector<QueueEntry> filesIn(const char* folder) {
    std::vector<QueueEntry> files;
    for (const std::string& source : listContent(folder))
        if (hasExtension(source)) files.push_back(entryOf(source));
    return files;
}

}  // namespace

BaseAssetLoader& Singleton::assetLoader() {
    return servicesManager().getService<FolderAssetLoader, AssetManager>();
}

void FolderAssetLoader::build() {
    BaseAssetLoader::build();
    loadSpritesheetsIntoDictionary();
}

void FolderAssetLoader::loadSpritesheetsIntoDictionary() {
    if (std::exchange(_scanned, true)) return;
    on(DLC::instance(), DLCFileEvent::EVENT_FILE_READY, [this](const DLCFileEvent& file) {
        const auto holdsIt = [&](const char* folder) { return file.relativePath.starts_with(folder); };
        if (std::ranges::any_of(SCANNED_FOLDERS, holdsIt)) addDownloadedFile(file.absolutePath);
    });
    for (const char* folder : SCANNED_FOLDERS) {
        for (const QueueEntry& file : filesIn(folder)) {
            const std::string scene = getSceneFromFileName(fileNameOf(file.source));
            _allObjects[isLooseSound(file.source) ? LOOSE_SOUNDS + scene : scene].push_back(file);
        }
    }
}

void FolderAssetLoader::addDownloadedFile(const std::string& absolutePath) {
    if (!hasExtension(absolutePath)) return;
    const std::string fileName = fileNameOf(absolutePath);
    std::vector<QueueEntry>& files = _allObjects[getSceneFromFileName(fileName)];
    std::erase_if(files, [&fileName](const QueueEntry& file) { return fileNameOf(file.source) == fileName; });
    files.push_back(entryOf("file:" + absolutePath));
}

void FolderAssetLoader::enqueueFonts() {
    if (_fontsQueued && sceneExists(FONTS_SCENE)) return;
    enqueuePermanentScenes({FONTS_SCENE});
    for (const QueueEntry& font : filesIn(FONTS_FOLDER)) _assets.enqueueWithName(font);
    _fontsQueued = isFolderSource(FONTS_FOLDER);
}

std::vector<QueueEntry> FolderAssetLoader::getLayoutNames() const {
    return filesIn(LAYOUTS_FOLDER);
}

std::string FolderAssetLoader::getVideoUrl(const std::string& videoName) const {
    return "file://" + rt::runtime().package().root() + "/" + VIDEO_FOLDER + videoName;
}

}  // namespace game
