#include "features/rewards/RewardGeneralSystem.h"

#include "data/Log.h"
#include "features/rewards/Reward.h"
#include "features/rewards/RewardReplacementManager.h"
#include "services/config/BootstrapConfig.h"
#include "services/gs/GS.h"
#include "services/player/StateMapper.h"
#include "services/texts/TimeFormat.h"

#include <algorithm>

namespace game {
namespace {

// Key -> time of the claim.
StateMapper claims() {
    return StateMapper("claims");
}

}  // namespace

RewardGeneralSystem& Singleton::rewardGeneralSystem() {
    return service<RewardGeneralSystem>();
}

void RewardGeneralSystem::injectDependencies(ServicesManager&) {
    _replacements = rt::make<RewardReplacementManager>();
    _replacements->init();
}

void RewardGeneralSystem::setAssetManager(AssetManager& assets) {
    _replacements->setAssetManager(assets);
}

// ---- granting ----

std::optional<Rewards> RewardGeneralSystem::claim(Text key, const Rewards& rewards, Text source,
                                                  Tracking tracking) {
    rt::require(!key.empty(), "A claim needs a key");
    if (isClaimed(key)) return std::nullopt;
    Singleton::gs().saveSoon();
    rt::getLogger("audit.claim").info("%s, %s", std::string(key).c_str(), std::string(source).c_str());
    claims().set({key}, TimeFormat::timestamp());  // before the grant, because its listeners may claim again
    Rewards granted = claimRewards(rewards, source, tracking);
    std::erase_if(granted, [](const RewardDef& reward) { return reward.empty(); });
    return granted;
}

bool RewardGeneralSystem::isClaimed(Text key) const {
    return !claims().get({key}).isNothing();
}

void RewardGeneralSystem::forgetClaims(const std::function<bool(Text key)>& isOver) {
    const rt::Value all = claims().getRootObject();
    for (const auto& [key, time] : all.members())
        if (isOver(key)) claims().set({key}, {});
}

// Validates all rewards before it grants the first. So a player with room for one heart can still get two.
Rewards RewardGeneralSystem::claimRewards(const Rewards& rewards, Text sender, Tracking tracking,
                                          SafeMode mode) {
    const auto validated = [&](const RewardDef& reward) {
        return validateRewardFromRewardDef(reward, sender, mode).value_or(RewardDef());
    };
    Rewards valid;
    for (const RewardDef& reward : rewards) {
        RewardDef due = validated(reward);
        const RewardRule* rule = RewardRules::find(due.type);
        if (rule && rule->contents)
            std::ranges::transform(rule->contents(due), std::back_inserter(valid), validated);
        else
            valid.push_back(std::move(due));
    }
    return Rewarder::claimRewards(valid, sender, tracking);
}

Rewards RewardGeneralSystem::claimStickerRewardsOnly(const Rewards& rewards, Text sender, Tracking tracking,
                                                     SafeMode mode) {
    Rewards packs, others;
    std::ranges::partition_copy(
        rewards, std::back_inserter(packs), std::back_inserter(others),
        [](const RewardDef& reward) { return reward.type == Rewarder::REWARD_STICKER_PACK; });
    std::ranges::copy(claimRewards(packs, sender, tracking, mode), std::back_inserter(others));
    return others;
}

void RewardGeneralSystem::showPopup(const Rewards& rewards, RewardShow show) {
    Rewarder::showRewardPopups(rewards, std::move(show));
    _replacements->refreshAvatarMask();
}

// ---- validating ----

std::optional<RewardDef> RewardGeneralSystem::validateRewardFromRewardDef(const RewardDef& reward, Text,
                                                                          SafeMode mode) const {
    return _replacements->validateRewardFromRewardDef(reward, mode);
}

std::optional<RewardDef> RewardGeneralSystem::validateRewardFromObject(const rt::Value& record,
                                                                       Text source) const {
    return validateRewardFromRewardDef(RewardDef::fromJSONObject(record), source);
}

std::optional<RewardDef> RewardGeneralSystem::validateRewardFromId(Text replacementId, Text) const {
    return _replacements->validateRewardFromReplacementId(replacementId);
}

Rewards RewardGeneralSystem::validateRewardFromRewards(const Rewards& rewards, Text source) const {
    const auto addTo = [&](Rewards& sums, const RewardDef& reward) {
        // An unlimited booster has the name of the plain one, and its amount is a time.
        const auto same = std::ranges::find_if(sums, [&reward](const RewardDef& other) {
            return other.name == reward.name && other.isTimed() == reward.isTimed() && !other.name.empty();
        });
        if (same == sums.end()) return sums.push_back(reward);
        RewardDef sum = *same;
        sum.amount += reward.amount;
        sum.replacement.clear();  // a replacement list is for one reward, not for a sum
        *same = validateRewardFromRewardDef(sum, source).value_or(sum);
    };
    Rewards valid, whatComes;
    for (const RewardDef& reward : rewards)
        if (const auto kept = validateRewardFromRewardDef(reward, source)) addTo(valid, *kept);
    for (const RewardDef& reward : valid)
        for (const RewardDef& part : whatFits(reward)) addTo(whatComes, part);
    return whatComes;
}

Rewards RewardGeneralSystem::whatFits(const RewardDef& reward) const {
    return _replacements->whatFits(reward);
}

bool RewardGeneralSystem::canBeWon(const RewardDef& reward) const {
    return _replacements->canBeWon(reward);
}

std::string RewardGeneralSystem::getCacheMask() const {
    return _replacements->cacheMask();
}

}  // namespace game
