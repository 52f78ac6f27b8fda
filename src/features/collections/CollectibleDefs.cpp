#include "features/collections/CollectibleDefs.h"

#include "features/rewards/Rewarder.h"
#include "features/store/StoreManager.h"
#include "services/Singleton.h"
#include "services/player/UnlimitedBoosterConfigVO.h"

namespace game {
namespace {

using namespace Rewarder;

// Empty for a key that names no prize.
RewardDef rewardOfKey(const std::string& key) {
    const StoreManager& store = Singleton::storeManager();
    for (const Text type : {REWARD_BOOSTER, REWARD_PREGAME_BOOSTER, REWARD_CURRENCY})
        if (const auto item = store.getStoreItem(type, key)) return {std::string(type), key, item->asset};
    if (key == REWARD_LIFE) return {key, key, store.life() ? store.life()->asset : "heart"};
    if (key == REWARD_UNLIMITED_LIVES) return {key, key, "unlimited_lives_icon_reward"};
    const auto config = UnlimitedBoosterConfigVO::get();
    if (const auto* booster = config->unlimited_boosters.type.find(key))
        return {std::string(REWARD_UNLIMITED_BOOSTER), booster->name, booster->asset};
    return {};
}

}  // namespace

std::string ComponentDef::rarityKey(std::string_view prefix) const {
    std::string key(prefix);
    for (const unsigned char letter : component_type) key += char(std::tolower(letter));
    return key;
}

void CollectibleDef::afterRead(const rt::Value& record) {
    rewards.clear();
    for (const auto& [key, amount] : record.members()) {
        const auto isIt = [&](const rt::Field& field) { return key == field.name(); };
        if (std::ranges::any_of(fields().all(), isIt)) continue;
        RewardDef reward = rewardOfKey(key);
        reward.amount = amount.toDouble();
        if (!reward.empty()) rewards.push_back(std::move(reward));
    }
}

std::vector<CollectionCategoryDef> CollectibleCategoriesConfigVO::definitionsArray() const {
    std::vector<CollectionCategoryDef> all;
    for (const auto& [key, category] : definitions) all.push_back(category);
    return all;
}

Config<ComponentConfigVO> ComponentConfigVO::get() {
    return BootstrapConfig::getConfig<ComponentConfigVO>(ConfigsNames::COMPONENTS_CONFIG);
}

Config<CollectibleConfigVO> CollectibleConfigVO::get() {
    return BootstrapConfig::getConfig<CollectibleConfigVO>(ConfigsNames::COLLECTIBLES_CONFIG);
}

Config<CollectibleCategoriesConfigVO> CollectibleCategoriesConfigVO::get() {
    return BootstrapConfig::getConfig<CollectibleCategoriesConfigVO>(
        ConfigsNames::COLLECTIBLE_CATEGORIES_CONFIG);
}

const rt::FieldList& ComponentDef::fields() {
    using C = ComponentDef;
    static const rt::FieldList list{{"component_id", &C::component_id},
                                    {"component_name", &C::component_name},
                                    {"component_description", &C::component_description},
                                    {"component_type", &C::component_type},
                                    {"collectible_id", &C::collectible_id},
                                    {"collectible_name", &C::collectible_name},
                                    {"component_num", &C::component_num},
                                    {"enabled", &C::enabled}};
    return list;
}

const rt::FieldList& CollectibleDef::fields() {
    using C = CollectibleDef;
    static const rt::FieldList list{{"collectible_id", &C::collectible_id},
                                    {"event_id", &C::event_id},
                                    {"collectible_name", &C::collectible_name},
                                    {"collectible_description", &C::collectible_description},
                                    {"collectible_type", &C::collectible_type},
                                    {"sticker_id", &C::sticker_id},
                                    {"vignette_id", &C::vignette_id},
                                    {"costume_id", &C::costume_id},
                                    {"id", &C::id},
                                    {"enabled", &C::enabled},
                                    {"category", &C::category},
                                    {"featured", &C::featured}};
    return list;
}

const rt::FieldList& CollectionCategoryDef::fields() {
    using C = CollectionCategoryDef;
    static const rt::FieldList list{
        {"name", &C::name}, {"key", &C::key}, {"asset", &C::asset}, {"sort", &C::sort}};
    return list;
}

const rt::FieldList& CollectionEntry::fields() {
    using E = CollectionEntry;
    static const rt::FieldList list{
        {"collectible_id", &E::collectible_id}, {"enabled", &E::enabled}, {"episode_num", &E::episode_num}};
    return list;
}

}  // namespace game
