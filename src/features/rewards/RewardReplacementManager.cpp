#include "features/rewards/RewardReplacementManager.h"

#include "features/social/avatars/AvatarsManager.h"
#include "runtime/Runtime.h"
#include "services/config/BootstrapConfig.h"

namespace game {
namespace {

RewardDef parseEntry(std::string_view name, double amount) {
    if (BootstrapConfig::getConfig(ConfigsNames::REWARDS_CONFIG).has(name)) return rewardNamed(name, amount);
    const std::string id(name.substr(name.find('_') + 1));
    if (name.starts_with("avatar_"))
        return {"avatar", id, Singleton::service<AvatarsManager>().getAvatarAssetIdFromAvatarIdString(id),
                amount};
    if (name.starts_with("component_")) return {"collection_sticker", id, id, amount};
    return {.name = std::string(name), .amount = amount};
}

}  // namespace

std::optional<RewardDef> RewardReplacementManager::ifValid(RewardDef reward) const {
    if (!_checker->isValidReward(reward, rt::runtime().time().now())) return std::nullopt;
    return reward;
}

std::optional<RewardDef>
RewardReplacementManager::validateRewardFromReplacementId(std::string_view replacementId) const {
    const rt::Value list =
        BootstrapConfig::getConfig(ConfigsNames::REWARDS_REPLACEMENT_CONFIG)[replacementId];
    for (const rt::Value& entry : list.elements())
        if (auto valid = ifValid(parseEntry(entry["reward_name"].text(), entry["amount"].toDouble())))
            return valid;
    return std::nullopt;
}

std::optional<RewardDef> RewardReplacementManager::validateRewardFromRewardDef(const RewardDef& reward,
                                                                               SafeMode mode) const {
    const bool replacesAnother = !reward.originalRewardName.empty();
    if (auto entry =
            reward.replacement.empty() ? std::nullopt : validateRewardFromReplacementId(reward.replacement)) {
        entry->replacement = reward.replacement;
        entry->rarity = reward.rarity;
        entry->originalRewardName = replacesAnother ? reward.originalRewardName : reward.name;
        entry->originalRewardAmount = replacesAnother ? reward.originalRewardAmount : reward.wholeAmount();
        entry->originalRewardAsset = replacesAnother ? reward.originalRewardAsset : reward.asset;
        return entry;
    }
    if (auto itself = ifValid(reward)) return itself;
    if (reward.replacement.empty() || !replacesAnother || reward.originalRewardName == reward.name)
        return mode == SafeMode::On ? std::optional(reward) : std::nullopt;

    RewardDef original = parseEntry(reward.originalRewardName, reward.originalRewardAmount);
    if (!reward.originalRewardAsset.empty()) original.asset = reward.originalRewardAsset;
    return original;
}

}  // namespace game
