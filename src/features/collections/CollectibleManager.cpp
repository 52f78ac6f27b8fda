#include "features/collections/CollectibleManager.h"

#include "features/collections/CollectionsConfigVO.h"
#include "features/events/EventManager.h"
#include "runtime/clock/TimeSource.h"
#include "services/player/User.h"

namespace game {
namespace {

using Text = std::string_view;

bool owns(Text id) {
    return Singleton::user().getCollectionValue(id) >= 0;
}

void obtain(Text id) {
    Singleton::user().setCollectionValue(id, rt::now());
}

Components withoutOwned(Components components) {
    std::erase_if(components, [](const ComponentDef& component) { return owns(component.component_id); });
    return components;
}

bool canBeHad(const CollectibleDef& def) {
    return def.enabled && (def.event_id.empty() || Singleton::eventManager().isActive(def.event_id));
}

}  // namespace

CollectibleManager& Singleton::collectibleManager() {
    return service<CollectibleManager>();
}

Config<CollectionsConfigVO> CollectibleManager::getCollectionsConfig() const {
    return CollectionsConfigVO::get();
}

Config<CollectionLists> CollectibleManager::getCollectionListConfig() const {
    return BootstrapConfig::getConfig<CollectionLists>(ConfigsNames::COLLECTION_LIST_CONFIG);
}

void CollectibleManager::init() {
    readTuning();
    _collectibles = getCollectibleConfig();
    _components = getComponentsConfig();
    _compsByCollectibleKey.clear();
    for (const auto& [id, def] : collectibles()) _compsByCollectibleKey[id] = {};
    for (const auto& [id, component] : components())
        if (Components* set = _compsByCollectibleKey.find(component.collectible_id))
            set->push_back(component);
}

void CollectibleManager::readTuning() {
    const auto config = getCollectionsConfig();
    const auto take = [](auto& value, auto configured) {
        if (configured > 0) value = configured;
    };
    _tuning = {};
    take(_tuning.DUPLICATE_METER_MAX, config->duplicate_meter_max);
    take(_tuning.COMMON_DUPLICATE_VALUE, config->duplicate_value_common);
    take(_tuning.UNCOMMON_DUPLICATE_VALUE, config->duplicate_value_uncommon);
    take(_tuning.RARE_DUPLICATE_VALUE, config->duplicate_value_rare);
    take(_tuning.REG_COMMON_DROP_RATE, config->reg_common_rate);
    take(_tuning.REG_UNCOMMON_DROP_RATE, config->reg_uncommon_rate);
    take(_tuning.REG_RARE_DROP_RATE, config->reg_rare_rate);
    take(_tuning.PLUS_COMMON_DROP_RATE, config->plus_common_rate);
    take(_tuning.PLUS_UNCOMMON_DROP_RATE, config->plus_uncommon_rate);
    take(_tuning.PLUS_RARE_DROP_RATE, config->plus_rare_rate);
    take(_tuning.DUPE_COMMON_DROP_RATE, config->dupe_common_rate);
    take(_tuning.DUPE_UNCOMMON_DROP_RATE, config->dupe_uncommon_rate);
    take(_tuning.DUPE_RARE_DROP_RATE, config->dupe_rare_rate);
    take(_tuning.COLLECTIBLE_LOAD_AMOUNT, config->collectionsLoadAmount);
}

int CollectibleManager::getDuplicateValue(Text rarity) const {
    if (rarity == COMP_RARITY_COMMON) return _tuning.COMMON_DUPLICATE_VALUE;
    if (rarity == COMP_RARITY_UNCOMMON) return _tuning.UNCOMMON_DUPLICATE_VALUE;
    if (rarity == COMP_RARITY_RARE) return _tuning.RARE_DUPLICATE_VALUE;
    return rarity == COMP_RARITY_EPIC ? _tuning.EPIC_DUPLICATE_VALUE : 0;
}

// ---- what the player owns ----

bool CollectibleManager::claimComponent(Text id) {
    const ComponentDef* component = components().find(id);
    if (!component) return false;
    if (!owns(id)) {
        obtain(id);
        return false;
    }
    User& user = Singleton::user();
    user.setCollectionDuplicateMeter(user.collectionDuplicateMeter() +
                                     getDuplicateValue(component->component_type));
    return true;
}

bool CollectibleManager::claimCollectible(Text id) {
    if (!collectibles().contains(id) || owns(id)) return false;
    obtain(id);
    return true;
}

bool CollectibleManager::hasComponentByName(Text id) const {
    return knowsComponent(id) && owns(id);
}

bool CollectibleManager::hasComponent(const ComponentDef& component) {
    return component.enabled && owns(component.component_id);
}

bool CollectibleManager::hasComponents(const Components& components) {
    return std::ranges::all_of(components, hasComponent);
}

bool CollectibleManager::isMade(Text collectibleId) {
    return owns(collectibleId);
}

bool CollectibleManager::ownsAllComponents() const {
    const auto isComplete = [](const auto& set) { return hasComponents(set.second); };
    return !_compsByCollectibleKey.empty() && std::ranges::all_of(_compsByCollectibleKey, isComplete);
}

void CollectibleManager::addAllCollectibles() {
    for (const auto& [id, def] : collectibles())
        if (canBeHad(def)) claimCollectible(id);
}

void CollectibleManager::addAllMysteryComponents() {
    for (const auto& [id, def] : collectibles()) {
        if (!canBeHad(def)) continue;
        for (const ComponentDef& component : componentsOf(id)) obtain(component.component_id);
    }
}

// ---- what chance may give ----

Components CollectibleManager::eligibleOf(Text collectibleId, std::optional<Text> rarity) const {
    const CollectibleDef* def = collectibles().find(collectibleId);
    if (!def || !def->event_id.empty() ||
        std::ranges::count(getCollectionsConfig()->non_random_collectibles, collectibleId))
        return {};
    Components eligible;
    for (const ComponentDef& component : *_compsByCollectibleKey.find(collectibleId))
        if (component.enabled && (!rarity || component.component_type == *rarity))
            eligible.push_back(component);
    return eligible;
}

Components CollectibleManager::getUnownedComps(Text rarity) const {
    Components all;
    for (const auto& [id, set] : _compsByCollectibleKey)
        std::ranges::move(getUnownedCompsFromSet(id, rarity), std::back_inserter(all));
    return all;
}

Components CollectibleManager::getUnownedCompsFromSet(Text collectibleId, Text rarity) const {
    return withoutOwned(eligibleOf(collectibleId, rarity));
}

Components CollectibleManager::getUnownedCompsFromSetWithoutRarity(Text collectibleId) const {
    const Components eligible = eligibleOf(collectibleId), missing = withoutOwned(eligible);
    return eligible.size() - missing.size() == 1 ? Components() : missing;
}

Components CollectibleManager::getAllCompsWithUnownedCollectible(Text rarity) const {
    Components all;
    for (const auto& [id, set] : _compsByCollectibleKey)
        if (!hasComponents(set))
            std::ranges::move(getAllCompsFromSetWithUnownedCollectible(id, rarity), std::back_inserter(all));
    return all;
}

Components CollectibleManager::getAllCompsFromSetWithUnownedCollectible(Text collectibleId,
                                                                        Text rarity) const {
    return owns(collectibleId) ? Components() : eligibleOf(collectibleId, rarity);
}

Components
CollectibleManager::getAllCompsFromSetWithUnownedCollectibleWithoutRarity(Text collectibleId) const {
    return owns(collectibleId) ? Components() : eligibleOf(collectibleId);
}

rt::OrderedMap<double> CollectibleManager::generateComponentTable(Chances chances, Filters filters) const {
    rt::OrderedMap<double> table;
    for (const auto& [id, component] : components()) {
        const CollectibleDef* def = collectibles().find(component.collectible_id);
        if (!component.enabled || !def || !def->event_id.empty()) continue;
        if (filters.filterOwnedCollectibles && owns(component.collectible_id)) continue;
        if (filters.filterOwnedComponents && owns(id)) continue;
        if (component.component_type == COMP_RARITY_COMMON) table[id] = chances.common;
        if (component.component_type == COMP_RARITY_UNCOMMON) table[id] = chances.uncommon;
        if (component.component_type == COMP_RARITY_RARE) table[id] = chances.rare;
    }
    return table;
}

// ---- categories ----

std::string CollectibleManager::getCategoryNameByCollectionId(Text collectibleId) const {
    const auto lists = getCollectionListConfig();
    for (const auto& [category, list] : *lists)
        if (std::ranges::count(list, collectibleId, &CollectionEntry::collectible_id)) return category;
    return {};
}

int CollectibleManager::calculatePiecesByCategory(Text category) const {
    return int(std::ranges::count_if(listOf(category), [this](const CollectionEntry& entry) {
        const CollectibleDef* def = collectibles().find(entry.collectible_id);
        return def && def->enabled && owns(entry.collectible_id) &&
               hasComponents(componentsOf(entry.collectible_id));
    }));
}

std::map<std::string, int> CollectibleManager::enabledCollectionsByList() const {
    std::map<std::string, int> counts;
    const auto lists = getCollectionListConfig();
    for (const auto& [category, list] : *lists) counts[category] = int(sortCustomData(list).size());
    return counts;
}

CollectionList CollectibleManager::sortCustomData(const CollectionList& list, Completed completed) const {
    CollectionList sorted;
    for (CollectionEntry entry : list) {
        const Components* set = _compsByCollectibleKey.find(entry.collectible_id);
        const bool made = owns(entry.collectible_id);
        if (!entry.enabled || !set || (made && completed == Completed::Filtered)) continue;
        const int held = int(std::ranges::count_if(*set, hasComponent));
        entry.unlockedComponents = made ? RANK_MADE : held == std::ssize(*set) ? RANK_READY : held;
        sorted.push_back(std::move(entry));
    }
    std::ranges::stable_sort(sorted, std::greater(), [](const CollectionEntry& entry) {
        return std::pair(entry.unlockedComponents, entry.episode_num);
    });
    return sorted;
}

}  // namespace game
