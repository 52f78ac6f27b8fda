#include "features/rewards/LootTable.h"

#include "data/Log.h"
#include "data/MathUtil.h"
#include "data/StringUtil.h"
#include "features/rewards/Rewards.h"
#include "runtime/Runtime.h"
#include "services/player/UnlimitedBoosterConfigVO.h"

#include <algorithm>

namespace game {
namespace {

using namespace Rewarder;
using rt::Value;

constexpr rt::Logger LOG = rt::getLogger("Rewards");

struct FixedKind {
    Text word, type, asset;
};

// The row's reward_type is also the name of the reward.
constexpr FixedKind FIXED_KINDS[] = {
    {"unlimited_lives", REWARD_UNLIMITED_LIVES, "unlimited_lives_icon_reward"},
    {"uranium", REWARD_CURRENCY, "uranium"},
    {"coal", REWARD_CURRENCY, "currency_coal"},
    {"vessa_coins", REWARD_VESSA_COINS, "vessaCoins"},
    {"heist_bag", REWARD_HEIST_BAG, "heist_equipment_bag"},
    {"weekend_league_key", REWARD_EVENT_CURRENCY, "weekendLeague_ticket"},
    {"pearls", REWARD_PEARLS, "action_pearl_big"},
};

constexpr std::pair<Text, Text> ICON_OF_UNLIMITED[] = {
    {"plus_extra_moves", "unlimited_extra_moves_claim_reward"},
    {"rainbow_double", "unlimited_double_rainbow_claim_reward"},
    {"rainbow", "unlimited_rainbow_claim_reward"}};

RewardDef kind(Text type, Text name, Text asset) {
    return {std::string(type), std::string(name), std::string(asset)};
}

std::string iconOfRarity(Text rarity) {
    std::string icon = "component_";
    for (const unsigned char letter : rarity) icon += char(std::tolower(letter));
    return icon;
}

RewardDef unlimitedBooster(Text word) {
    const auto config = UnlimitedBoosterConfigVO::get();
    const auto* booster = config->unlimited_boosters.type.find(word);
    if (!booster) {
        LOG.warn("A loot table loses its row \"%s\": UnlimitedBoostersConfig lacks it",
                 std::string(word).c_str());
        return {};
    }
    const auto icon = std::ranges::find(ICON_OF_UNLIMITED, booster->name, &std::pair<Text, Text>::first);
    return kind(REWARD_UNLIMITED_BOOSTER, booster->name,
                icon == std::end(ICON_OF_UNLIMITED) ? "" : icon->second);
}

RewardDef component(Text id) {
    const Value definition = BootstrapConfig::getConfig(ConfigsNames::COMPONENTS_CONFIG)["definitions"][id];
    if (definition.isObject())
        return kind(REWARD_COMPONENT, id, iconOfRarity(definition["component_type"].text()));
    LOG.warn("A loot table loses its row \"%s\": ComponentsConfig lacks it", std::string(id).c_str());
    return {};
}

// Returns type, name and icon; empty for a row that is left out.
RewardDef classify(const Value& row) {
    const Text word = row["reward_type"].text();
    if (const auto goods = goodsNamed(word)) return *goods;
    if (const auto fixed = std::ranges::find(FIXED_KINDS, word, &FixedKind::word);
        fixed != std::end(FIXED_KINDS))
        return kind(fixed->type, word, fixed->asset);
    if (word == REWARD_UNLIMITED_EXTRA_MOVES || word == REWARD_UNLIMITED_RAINBOW ||
        word == REWARD_UNLIMITED_RAINBOW_DOUBLE)
        return unlimitedBooster(word);
    if (std::ranges::count(REWARD_COMPONENT_LIST, word))
        return kind(word, "", iconOfRarity(word.substr(word.rfind('-') + 1)));
    if (word == REWARD_COMPONENT) return component(row["name"].text());
    if (const auto avatar = avatarNamed(word)) return *avatar;
    if (word == REWARD_STICKER) return kind(word, word, row["name"].text());
    return kind(REWARD_LOOT_TABLE, word, "");
}

}  // namespace

LootTable LootTable::fromJSONObject(const Value& record) {
    LootTable table{record["id"].toString(), record["desc"].toString(), record["box_description"].toString(),
                    record["extraid"].toString(), record["giftall"].toBool()};
    for (const auto& [key, row] : record["loot"].members()) {
        RewardDef reward = row.isObject() ? classify(row) : RewardDef();
        if (reward.empty()) continue;
        reward.id = key;
        reward.amount = row["quantity"].toDouble();
        reward.replacement = row["replacement"].toString();
        reward.unique = row["unique"].toBool();
        if (const Text sets = row["collectible_id"].text(); !sets.empty())
            for (const Text set : rt::StringUtil::split(sets, ',')) reward.collectible_id.emplace_back(set);
        table.keys.push_back(key);
        table.loot[key] = std::move(reward);
        table.weights[key] = row["weight"].toDouble();
    }
    return table;
}

std::string LootTable::rollKey() const {
    if (weights.empty()) return {};
    return rt::MathUtil::rouletteSelect(rt::runtime().random(), weights)
        .value_or(std::prev(weights.end())->first);
}

Rewards LootTable::rollForPrize() const {
    if (!giftall) return {loot.get(rollKey())};
    Rewards all;
    for (const std::string& key : keys) all.push_back(loot.get(key));
    return all;
}

void LootTable::removeRow(std::string_view row) {
    const std::string key(row);  // `row` may point into an object that is erased below
    std::erase(keys, key);
    loot.erase(key);
    weights.erase(key);
}

void LootTable::removeRows(const std::function<bool(const RewardDef&)>& isUnwanted) {
    for (const std::string& key : std::vector(keys))
        if (isUnwanted(loot[key])) removeRow(key);
}

LootTable LootTable::whatCanBeWon() const {
    const RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    LootTable rest = *this;
    rest.removeRows([&](const RewardDef& row) { return !rewards.canBeWon(row); });
    if (!rest.keys.empty()) return rest;
    rest = *this;
    rest.removeRows([&](const RewardDef& row) { return !rewards.validateRewardFromRewardDef(row); });
    return rest;
}

Config<LootConfigVO> LootConfigVO::get() {
    return BootstrapConfig::getConfig<LootConfigVO>(ConfigsNames::LOOT_CONFIG);
}

void fromValue(const Value& document, LootConfigVO& config) {
    const auto filled = [&](Text key) {
        return document[key] == "" || document[key] == Value::array() ? Value() : document[key];
    };
    const auto tablesIn = [&](Text key) {
        rt::OrderedMap<LootTable> tables;
        for (const auto& [name, record] : document[key].members())
            tables[name] = LootTable::fromJSONObject(record);
        return tables;
    };
    config = {filled("ab"),        tablesIn("definitions"), filled("store"),
              filled("lootPools"), tablesIn("questsV2"),    filled("extraQuestsReward")};
}

}  // namespace game
