#include "features/rewards/RewardReplacementManager.h"

#include "features/rewards/Reward.h"
#include "runtime/clock/TimeSource.h"
#include "services/config/BootstrapConfig.h"

namespace game {
namespace {

RewardDef parseEntry(std::string_view name, double amount) {
    if (BootstrapConfig::getConfig(ConfigsNames::REWARDS_CONFIG).has(name)) return rewardNamed(name, amount);
    const std::size_t line = name.find('_');
    const auto* named = line == name.npos ? nullptr : ReplacementNames::find(name.substr(0, line));
    RewardDef reward = named ? (*named)(name.substr(line + 1)) : RewardDef{.name = std::string(name)};
    reward.amount = amount;
    return reward;
}

}  // namespace

std::optional<RewardDef> RewardReplacementManager::ifValid(RewardDef reward) const {
    if (!_checker->isValidReward(reward, rt::now())) return std::nullopt;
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

std::optional<RewardDef> RewardReplacementManager::inPlaceOf(const RewardDef& reward, int count) const {
    const RewardRule* rule = RewardRules::find(reward.type);
    if (!rule || rule->otherwise.empty()) return std::nullopt;
    auto other = validateRewardFromReplacementId(rule->otherwise);
    if (!other) return std::nullopt;
    if (rule->room) other->amount *= count;
    other->originalRewardName = reward.name;
    other->originalRewardAmount = count;
    return other;
}

Rewards RewardReplacementManager::whatFits(const RewardDef& reward) const {
    const RewardRule* rule = RewardRules::find(reward.type);
    const int count = std::max(reward.wholeAmount(), 1);
    const int room = rule && rule->room ? std::clamp(rule->room(reward), 0, count) : count;
    if (room == count) return {reward};
    Rewards parts;
    if (room > 0) parts.push_back(reward);
    for (RewardDef& part : parts) part.amount = room;
    if (const auto rest = inPlaceOf(reward, count - room)) parts.push_back(*rest);
    if (parts.empty()) parts.emplace_back();
    return parts;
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
    if (auto other = inPlaceOf(reward, std::max(reward.wholeAmount(), 1))) return other;
    if (reward.replacement.empty() || !replacesAnother || reward.originalRewardName == reward.name)
        return mode == SafeMode::On ? std::optional(reward) : std::nullopt;

    RewardDef original = parseEntry(reward.originalRewardName, reward.originalRewardAmount);
    if (!reward.originalRewardAsset.empty()) original.asset = reward.originalRewardAsset;
    return original;
}

bool RewardReplacementManager::canBeWon(const RewardDef& reward) const {
    return ifValid(reward) ||
           (!reward.replacement.empty() && validateRewardFromReplacementId(reward.replacement));
}

}  // namespace game
