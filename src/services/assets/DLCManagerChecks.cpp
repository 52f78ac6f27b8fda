// A file counts as downloaded if it is on the device, even if it was shipped. The manifests only tell which
// files belong together, so that a feature waits for all of them.
#include "services/assets/AssetSources.h"
#include "services/assets/DLCManager.h"

namespace game {
namespace {

using rt::Value;

constexpr const char* IMAGE_EXTENSIONS[] = {".png", ".webp", ".atf"};
constexpr const char* PICTURES_OF_A_PART[] = {"background", "leftCharacterBody", "leftCharacterHead",
                                              "rightCharacterBody", "rightCharacterHead"};

std::string sheet(std::string_view name, std::string_view ending = {}) {
    return std::string(DLCManager::DIRECTORY).append(name).append(ending);
}

// One rig has all faces and the body of a character, so "orlo_head_glad" and "orlo_body" are both in the
// sheet "rig_orlo".
std::string rigSheetOf(std::string_view picture) {
    return std::string("rig_").append(
        picture.substr(0, std::min(picture.find("_head"), picture.find("_body"))));
}

}  // namespace

bool DLCManager::isFileDownloaded(Text fileName) const {
    return _downloadedFiles.contains(fileName) || findContent(fileName);
}

bool DLCManager::hasImage(Text name) const {
    return std::ranges::any_of(IMAGE_EXTENSIONS,
                               [&](Text extension) { return isFileDownloaded(sheet(name, extension)); });
}

bool DLCManager::hasAllListed(Text pathPrefix) const {
    for (auto path = _listedFiles.lower_bound(pathPrefix);
         path != _listedFiles.end() && path->starts_with(pathPrefix); ++path)
        if (!isFileDownloaded(*path)) return false;
    return true;
}

bool DLCManager::isAtlasDownloaded(Text atlasName) const {
    const std::string firstPage = std::string(atlasName) + "-0";
    return isFileDownloaded(sheet(firstPage, ".xml")) && hasImage(firstPage) &&
           hasAllListed(sheet(atlasName, "-"));
}

// Shipped worlds have neither a map nor an icon, so these are required only if a manifest lists them.
bool DLCManager::isWorldLoaded(int worldId) const {
    const std::string world = std::to_string(worldId);
    return isFileDownloaded("levels/episode_" + world + ".zobj") && hasPicture("window_bg_" + world) &&
           hasAllListed("maps/hm_" + world + ".zobj") && hasAllListed(sheet("world" + world, "_icon"));
}

// Only a downloaded skin has a "skelrigs_" sheet with all its figures, so this sheet is required only if a
// manifest lists it. A shipped skin has a sheet for each figure.
bool DLCManager::isHeistSkinDownloaded(Text skin) const {
    const std::string atlas = "heist_" + std::string(skin);
    return isAtlasDownloaded(atlas) && hasAllListed(sheet("skelrigs_" + atlas, "-"));
}

std::string DLCManager::callToActionAtlas(int season) {
    if (season == 1 || season == 2) return "narrativeCTA_s1_s2";
    if (season == 3 || season == 4) return "narrativeCTA_s3_s4";
    return "narrativeCTA_s" + std::to_string(season);
}

bool DLCManager::checkNarrativeFilesDownloaded(const Value& season) const {
    std::set<Text> names;
    for (const Value& episode : season["episodes"].elements())
        for (const Value& scene : episode["scenes"].elements())
            for (const Value& part : scene["parts"].elements())
                for (const char* field : PICTURES_OF_A_PART) names.insert(part[field].text());
    return std::ranges::all_of(
        names, [this](Text name) { return name.empty() || hasImage(rigSheetOf(name)) || hasPicture(name); });
}

bool DLCManager::isNarrativeDownloaded(const Value& season) const {
    return checkNarrativeFilesDownloaded(season) &&
           isAtlasDownloaded(callToActionAtlas(season["id"].toInt()));
}

bool DLCManager::isSeasonalNarrativeDownloaded(const Value& season, Text seasonalSkin) const {
    return checkNarrativeFilesDownloaded(season) &&
           hasImage("narrativeSeasonal_" + std::string(seasonalSkin) + "-0") &&
           hasImage("narrativeCoverSeason_seasonal-0");
}

}  // namespace game
