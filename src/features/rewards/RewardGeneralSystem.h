#pragma once
#include "features/rewards/Rewarder.h"
#include "services/ServicesManager.h"

namespace game {

class RewardReplacementManager;

enum class SafeMode { Off, On };  // on: a reward that is invalid and cannot be replaced stays as it is

// Validates rewards, grants them and shows them. Rewards.h tells how.
class RewardGeneralSystem : public IService {
public:
    static constexpr rt::Name NAME = "RewardGeneralSystem";
    using Text = std::string_view;

    void injectDependencies(ServicesManager&) override;
    void setAssetManager(AssetManager&);

    // Grants them once in a player's life, and marks `key` in the same save. Returns what was really given,
    // without empty entries; none, if that key was claimed before.
    std::optional<Rewards> claim(Text key, const Rewards&, Text source, Tracking = Tracking::On);
    bool isClaimed(Text key) const;
    void forgetClaims(const std::function<bool(Text key)>& isOver);  // for keys that cannot come up again

    // For callers that save a mark of their own, in the same turn of the loop. An entry is empty where
    // nothing was given, and a sticker pack becomes its stickers.
    Rewards claimRewards(const Rewards&, Text sender, Tracking = Tracking::On, SafeMode = SafeMode::Off);
    Rewards claimRewardsWithStickerPack(const Rewards& rewards, Text sender, Tracking tracking = Tracking::On,
                                        SafeMode mode = SafeMode::Off) {
        return claimRewards(rewards, sender, tracking, mode);
    }
    // Returns the other rewards, which it does not grant, and then the stickers.
    Rewards claimStickerRewardsOnly(const Rewards&, Text sender, Tracking = Tracking::On,
                                    SafeMode = SafeMode::Off);
    // See album/StickerPackReward.cpp.
    Rewards rollAndClaimStickerPackRewards(Text stickerPackName, int quantityRolled);

    void showPopup(const Rewards&, RewardShow = {});

    // What the player would get now. These change nothing.
    std::optional<RewardDef> validateRewardFromRewardDef(const RewardDef&, Text source = {},
                                                         SafeMode = SafeMode::Off) const;
    std::optional<RewardDef> validateRewardFromObject(const rt::Value& record, Text source = {}) const;
    std::optional<RewardDef> validateRewardFromId(Text replacementId, Text source = {}) const;
    Rewards validateRewardFromRewards(const Rewards&, Text source = {}) const;  // those of one name add up
    Rewards whatFits(const RewardDef&) const;  // what there is room for, and the replacement of the rest
    std::string getCacheMask() const;          // when it changes, validated rewards are stale

    // Whether the player can be given it, or an entry of its replacement list. Draw prizes only among these.
    bool canBeWon(const RewardDef&) const;

private:
    rt::Ref<RewardReplacementManager> _replacements;
};

}  // namespace game
