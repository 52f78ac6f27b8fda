#pragma once
#include "data/ClassRegistry.h"
#include "features/rewards/RewardChecker.h"
#include "features/rewards/RewardGeneralSystem.h"

namespace game {

// A replacement list may contain names that are not in "RewardsConfig", such as "avatar_otter". A feature
// registers for the word before the underscore, and gets the rest as `id`.
using ReplacementNames = rt::ClassRegistry<RewardDef(std::string_view id)>;

// Chooses what the player gets for a reward: the first valid entry of its replacement list, or else the
// reward itself, or else the default replacement for its type. If none of these is valid, but the reward was
// itself taken from a replacement list earlier, the player gets the reward that was replaced at that time.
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
    std::optional<RewardDef> inPlaceOf(const RewardDef&, int count) const;  // the type's default replacement

    rt::Ref<RewardChecker> _checker = rt::make<RewardChecker>();
};

}  // namespace game
