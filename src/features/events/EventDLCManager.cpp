#include "features/events/EventDLCManager.h"

#include "data/Log.h"
#include "features/events/EventDef.h"
#include "services/Singleton.h"
#include "services/assets/AssetManager.h"
#include "services/assets/AssetSources.h"
#include "services/worlds/LevelLoaderHelper.h"
#include "ui/effects/armatures/SkeletonAnimationManager.h"

namespace game {
namespace {

constexpr const char* FOLDER = "spritesheets/";

bool isPageOf(std::string_view package, std::string_view source) {
    std::string_view file = source.substr(source.rfind('/') + 1);
    if (!file.starts_with(package) || !file.substr(package.size()).starts_with('-')) return false;
    file.remove_prefix(package.size() + 1);
    const std::size_t digits = file.find_first_not_of("0123456789");
    return digits > 0 && digits != file.npos && file[digits] == '.';
}

std::optional<std::string> pictureOf(const std::string& page) {
    for (const char* ending : {".atf", ".webp", ".png"})
        if (auto source = findContent(page + ending)) return source;
    return {};
}

}  // namespace

void EventDLCManager::checkDLCAssetsToLoad(const EventDef& event, Queue& queue) {
    Entry& entry = queue[event.id] = {event.dlcPackageName, event.armaturePackage, event.levelFiles};
    entry.enqueuedArmatures = entry.armatures.empty();
    if (!entry.levelFiles.empty()) entry.enqueuedLevels = false;
}

void EventDLCManager::loadDLCAssets(Queue& queue) {
    for (auto& [id, entry] : queue) {
        bool isWhole = !entry.packages.empty();
        for (const std::string& name : entry.packages) {
            const Package package = enqueue(name);
            isWhole &= package == Package::Queued;
            if (package == Package::Incomplete) break;
        }
        entry.enqueuedXML = entry.enqueuedIMG = isWhole;

        if (!std::exchange(entry.enqueuedArmatures, true)) {
            SkeletonAnimationManager::Names names;
            for (const std::string& armature : entry.armatures) names.push_back(rt::Name::of(armature));
            Singleton::skeletonAnimationManager().queueSkeletons(names);
        }
        if (entry.enqueuedLevels == false) {
            LevelLoaderHelper::getInstance().enqueueLevels(entry.levelFiles);
            entry.enqueuedLevels = true;
        }
    }
}

// Queues all files of a package, or none.
EventDLCManager::Package EventDLCManager::enqueue(const std::string& package) {
    if (_alreadyLoaded.contains(package)) return Package::Queued;
    if (package.find('/') != package.npos || package.find("..") != package.npos) return Package::Incomplete;
    const auto files = std::ranges::count_if(
        listContent(FOLDER), [&package](const auto& source) { return isPageOf(package, source); });
    if (files == 0) return Package::NotThere;
    if (files % 2 != 0) return Package::Incomplete;

    std::vector<std::string> sources;
    for (int index = 0; index < files / 2; ++index) {
        const std::string page =
            std::string(FOLDER).append(package).append("-").append(std::to_string(index));
        const auto description = findContent(page + ".xml"), picture = pictureOf(page);
        if (!description || !picture) return Package::NotThere;
        sources.insert(sources.end(), {*description, *picture});
    }
    for (const std::string& source : sources) {
        rt::getLogger("Events").debug("[EventManager] Queuing DLC path: %s", source.c_str());
        Singleton::assetManager().enqueueWithName({source});
    }
    _alreadyLoaded.insert(package);
    return Package::Queued;
}

}  // namespace game
