#include "features/heist/doors/HeistRewardsPool.h"

#include "data/MathUtil.h"
#include "features/heist/doors/HeistFilter.h"
#include "features/rewards/Reward.h"
#include "features/rewards/Rewarder.h"
#include "runtime/Runtime.h"
#include "services/config/BootstrapConfig.h"

namespace game {
namespace {

// An id that "RewardsConfig" lacks is a component: a specific one, or a random one of a rarity.
RewardDef componentNamed(const std::string& id) {
    if (std::ranges::count(Rewarder::REWARD_COMPONENT_LIST, id)) {
        const auto any = RewardClasses::create(id, RewardDef{id, id, id, 1}, "heist");
        if (any->replacement()) return *any->replacement();
    }
    return {std::string(Rewarder::REWARD_COMPONENT), id, id, 1};
}

void readQuantity(const rt::Value& quantity, HeistRewardDef& reward) {
    const std::string text = quantity.toString();
    reward.minAmount = rt::Value(text.substr(0, text.find('-'))).toInt();
    reward.maxAmount = rt::Value(text.substr(text.rfind('-') + 1)).toInt();
}

}  // namespace

std::optional<int> HeistRewardsPool::drawRow(bool golden, const std::vector<int>& excludeRewards) const {
    const HeistFilters filters = HeistFilters::getParsedFilters();
    std::vector<int> rows, weights;
    for (int row = 0; row < int(_pool.size()); ++row) {
        const HeistPoolEntry& entry = _pool[row];
        if (std::ranges::count(excludeRewards, row) || !filters.applyFilterToRewardData(entry)) continue;
        rows.push_back(row);
        weights.push_back(golden ? entry.weightGoldenVault : entry.weightNormalVault);
    }
    if (rows.empty()) return std::nullopt;
    return rows[rt::MathUtil::rouletteSelectFromArray(rt::runtime().random(), weights).value_or(0)];
}

std::optional<HeistRewardDef>
HeistRewardsPool::getRandomRewardDefFromPool(bool golden, std::vector<int>& excludeRewards) const {
    const auto row = drawRow(golden, excludeRewards);
    if (!row) return std::nullopt;
    excludeRewards.push_back(*row);

    const HeistPoolEntry& entry = _pool[*row];
    const bool isKnown = BootstrapConfig::getConfig(ConfigsNames::REWARDS_CONFIG).has(entry.rewardId);
    HeistRewardDef reward;
    static_cast<RewardDef&>(reward) =
        isKnown ? rewardNamed(entry.rewardId, 0) : componentNamed(entry.rewardId);
    readQuantity(entry.quantity, reward);
    reward.id = entry.rewardId;
    reward.rarity = entry.rarity;
    reward.replacement = entry.replacement;
    reward.weightNormalVault = entry.weightNormalVault;
    reward.weightGoldenVault = entry.weightGoldenVault;
    return reward;
}

}  // namespace game
