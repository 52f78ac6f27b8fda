#pragma once
#include "features/rewards/Rewarder.h"
#include "services/ServicesManager.h"

namespace game {

class RewardReplacementManager;

enum class SafeMode { Off, On };  // on: keeps a reward that is invalid and has no replacement

// Validates rewards, grants them and shows them. See Rewards.h.
class RewardGeneralSystem : public IService {
public:
    static constexpr rt::Name NAME = "RewardGeneralSystem";
    using Text = std::string_view;

    void injectDependencies(ServicesManager&) override;
    void setAssetManager(AssetManager&);

    // Grants the rewards only once for each key, and marks the key in the same save. Returns what was really
    // given, without empty entries; none if the key was claimed before.
    std::optional<Rewards> claim(Text key, const Rewards&, Text source, Tracking = Tracking::On);
    bool isClaimed(Text key) const;
    void forgetClaims(const std::function<bool(Text key)>& isOver);  // for keys that will not be used again

    // For callers that record the claim themselves, at the same time. If nothing was given for a reward, its
    // entry in the result is empty. A sticker pack is replaced by its stickers.
    Rewards claimRewards(const Rewards&, Text sender, Tracking = Tracking::On, SafeMode = SafeMode::Off);
    Rewards claimRewardsWithStickerPack(const Rewards& rewards, Text sender, Tracking tracking = Tracking::On,
                                        SafeMode mode = SafeMode::Off) {
        return claimRewards(rewards, sender, tracking, mode);
    }
    // Grants only the sticker packs. Returns the other rewards first, and then the stickers.
    Rewards claimStickerRewardsOnly(const Rewards&, Text sender, Tracking = Tracking::On,
                                    SafeMode = SafeMode::Off);
    // See album/StickerPackReward.cpp.
    Rewards rollAndClaimStickerPackRewards(Text stickerPackName, int quantityRolled);

    void showPopup(const Rewards&, RewardShow = {});

    // What the player would get now. These functions change nothing.
    std::optional<RewardDef> validateRewardFromRewardDef(const RewardDef&, Text source = {},
                                                         SafeMode = SafeMode::Off) const;
    std::optional<RewardDef> validateRewardFromObject(const rt::Value& record, Text source = {}) const;
    std::optional<RewardDef> validateRewardFromId(Text replacementId, Text source = {}) const;
    Rewards validateRewardFromRewards(const Rewards&, Text source = {}) const;  // adds up equal rewards
    Rewards whatFits(const RewardDef&) const;  // what fits, and the replacement for the rest
    std::string getCacheMask() const;          // when it changes, validated rewards are outdated

    // True if the player can get the reward, or an entry of its replacement list. Draw prizes only from such
    // rewards.
    bool canBeWon(const RewardDef&) const;

private:
    rt::Ref<RewardReplacementManager> _replacements;
};

}  // namespace game
