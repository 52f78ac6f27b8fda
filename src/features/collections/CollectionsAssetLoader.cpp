#include "features/collections/CollectionsAssetLoader.h"

#include "features/collections/CollectibleManager.h"
#include "features/events/EventManager.h"
#include "services/ServicesManager.h"
#include "services/player/User.h"

namespace game {
namespace {

using Collectible = CollectionsAssetLoader::Collectible;

constexpr std::string_view ALWAYS_LISTED = "C-1153";

// After an event's end, its collectible stays listed only if the player has all its components.
bool isListed(const std::string& key, const CollectibleDef& def, bool hasAllComponents) {
    if (key == ALWAYS_LISTED) return true;
    return def.enabled &&
           (def.event_id.empty() || Singleton::eventManager().isActive(def.event_id) || hasAllComponents);
}

bool cut(std::vector<Collectible>& list, std::size_t most) {
    if (list.size() <= most) return false;
    list.resize(most);
    return true;
}

}  // namespace

CollectionsAssetLoader& CollectionsAssetLoader::instance() {
    return Singleton::service<CollectionsAssetLoader>();
}

void CollectionsAssetLoader::resetInstance() {
    instance()._lastIndexLoaded = 0;
    instance()._isFullyLoaded = false;
}

void CollectionsAssetLoader::loadCollectiblesSprites(rt::Action loaded, std::optional<Scenes> sets) {
    _lastIndexLoaded += COLLECTIBLES_PER_CHUNK;
    if (!sets) {
        sets.emplace();
        const Lists lists = buildCollectionDataList();
        for (const auto* list : {&lists.todo, &lists.done})
            for (const Collectible& collectible : *list) sets->push_back(collectible.key);
    }
    BaseAssetLoader& loader = Singleton::assetLoader();
    const bool anyIsNew = loader.enqueueCollectiblesBySetId(*sets);
    if (!loaded) return;
    if (!anyIsNew) return loaded();
    loader.loadScenes(AssetLoaderCallersId::COLLECTIONS_ASSET_LOADER_ON_LOAD_NEW_ASSETS_COMPLETE,
                      std::move(loaded), LoadDelay::None);
}

CollectionsAssetLoader::Lists CollectionsAssetLoader::buildCollectionDataList() {
    const CollectibleManager& manager = Singleton::collectibleManager();
    Lists lists;
    for (const auto& [key, comps] : manager.compsByCollectibleKey()) {
        const CollectibleDef& def = *manager.collectibles().find(key);
        const bool hasAll = manager.hasComponents(comps);
        if (!isListed(key, def, hasAll)) continue;
        const std::int64_t claimedAt = Singleton::user().getCollectionValue(key);
        (claimedAt < 0 ? lists.todo : lists.done)
            .push_back({key, def.id, comps, !def.event_id.empty(), claimedAt, claimedAt < 0 && hasAll});
    }
    std::ranges::sort(lists.todo, {},
                      [](const Collectible& c) { return std::tuple(!c.craftable, !c.ofAnEvent, c.id); });
    std::ranges::sort(lists.done, {}, [](const Collectible& c) { return std::pair(c.timestamp, c.id); });

    const auto window = std::size_t(_lastIndexLoaded + COLLECTIBLES_PER_CHUNK - 1);
    const bool todoIsCut = cut(lists.todo, window), doneIsCut = cut(lists.done, window);
    _isFullyLoaded = !todoIsCut && !doneIsCut;
    return lists;
}

}  // namespace game
