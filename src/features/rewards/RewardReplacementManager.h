#pragma once
#include "data/ClassRegistry.h"
#include "features/rewards/RewardChecker.h"
#include "features/rewards/RewardGeneralSystem.h"

namespace game {

// A replacement list may name what "RewardsConfig" does not list: "avatar_otter". A feature that knows such
// names registers for the word before the underscore, and is given the rest.
using ReplacementNames = rt::ClassRegistry<RewardDef(std::string_view id)>;

// What is granted for a reward: the first valid entry of its replacement list; else the reward itself; else
// what its kind has for such cases; else the one that it had replaced earlier; else nothing.
class RewardReplacementManager : public rt::Object {
public:
    void init() { _checker->init(); }
    void setAssetManager(AssetManager& assets) { _checker->setAssetManager(assets); }

    std::optional<RewardDef> validateRewardFromRewardDef(const RewardDef&, SafeMode) const;
    std::optional<RewardDef> validateRewardFromReplacementId(std::string_view replacementId) const;

    Rewards whatFits(const RewardDef&) const;

    bool canBeWon(const RewardDef&) const;

    std::string cacheMask() const { return _checker->cacheMask(); }
    void refreshAvatarMask() { _checker->refreshMask(); }
    RewardChecker& rewardChecker() const { return *_checker; }

private:
    std::optional<RewardDef> ifValid(RewardDef) const;
    std::optional<RewardDef> inPlaceOf(const RewardDef&, int count) const;  // by its kind

    rt::Ref<RewardChecker> _checker = rt::make<RewardChecker>();
};

}  // namespace game
