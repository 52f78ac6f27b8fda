#include "features/diorama/progression/ChestController.h"

#include "data/MathUtil.h"
#include "features/diorama/progression/Diorama.h"
#include "features/diorama/progression/DioramaPersistence.h"
#include "runtime/Runtime.h"
#include "services/Singleton.h"
#include "services/config/ConfigsNames.h"

#include <algorithm>

namespace game {

const rt::FieldList& ChestTierDef::Chance::fields() {
    static const rt::FieldList list{
        {"name", &Chance::name}, {"amount", &Chance::amount}, {"weight", &Chance::weight}};
    return list;
}

const rt::FieldList& ChestTierDef::fields() {
    static const rt::FieldList list{
        {"tier", &ChestTierDef::tier}, {"cost", &ChestTierDef::cost}, {"rewards", &ChestTierDef::rewards}};
    return list;
}

void fromValue(const rt::Value& document, DioramaChestConfigVO& config) {
    for (const auto& [key, tier] : document.members())
        config.tiers.push_back(rt::readRecord<ChestTierDef>(tier));
    if (document.isObject() && std::ranges::count(config.tiers, 1, &ChestTierDef::tier) == 0)
        throw rt::LoadError("it has no tier 1, with which everybody begins");
}

Config<DioramaChestConfigVO> DioramaChestConfigVO::get() {
    return BootstrapConfig::getConfig<DioramaChestConfigVO>(ConfigsNames::DIORAMA_CHEST_CONFIG);
}

ChestController::ChestController(IDioramaChestPersistence& persistence, Config<DioramaChestConfigVO> config)
    : _persistence(persistence), _config(std::move(config)) {
    const int lastTier = std::max(int(_config->tiers.size()), 1);
    if (_persistence.getLastChestTier() > lastTier) _persistence.setLastChestTier(lastTier);
}

const ChestTierDef& ChestController::getTier() const {
    const auto found =
        std::ranges::find(_config->tiers, _persistence.getLastChestTier(), &ChestTierDef::tier);
    if (found == _config->tiers.end()) throw DioramaError("User tier doesn't exist in the config");
    return *found;
}

std::vector<ChestTierDef::Chance> ChestController::grantableRewards() const {
    std::vector<ChestTierDef::Chance> chances = getTier().rewards;
    std::erase_if(chances, [](const ChestTierDef::Chance& chance) {
        return chance.weight <= 0 ||
               !Singleton::rewardGeneralSystem().canBeWon(rewardNamed(chance.name, chance.amount));
    });
    return chances;
}

bool ChestController::canClaimChest() const {
    return getTier().cost <= _persistence.getUserStars() && !grantableRewards().empty();
}

RewardDef ChestController::claimChest() {
    const ChestTierDef& tier = getTier();
    const std::vector<ChestTierDef::Chance> chances = grantableRewards();
    const auto drawn = rt::MathUtil::rouletteSelectFromArray(
        rt::runtime().random(), chances, [](const ChestTierDef::Chance& chance) { return chance.weight; });
    if (!drawn) throw DioramaError("Call canClaimChest()");

    _persistence.setUserStars(_persistence.getUserStars() - tier.cost);
    if (int(_config->tiers.size()) > tier.tier) _persistence.setLastChestTier(tier.tier + 1);
    return rewardNamed(chances[*drawn].name, chances[*drawn].amount);
}

void ChestController::resetTier() {
    _persistence.setLastChestTier(1);
}

}  // namespace game
