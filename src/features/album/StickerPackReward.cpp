// Sticker packs as prizes. A pack is opened before the claim, and its stickers are claimed.
#include "features/album/StickerManager.h"
#include "features/rewards/Reward.h"
#include "features/rewards/Rewards.h"

namespace game {
namespace {

class StickerPackReward : public Reward {
public:
    StickerPackReward(RewardDef def, std::string_view origin) : Reward(std::move(def), origin) {
        auditByName();
    }

private:
    int userValue() const override { return 0; }
    void awardToUser() override {}
};

// A pack for an album that is full gives what the list "empty_pack" offers.
Rewards stickersIn(const RewardDef& pack) {
    std::optional<RewardDef> safeReward;
    if (!pack.originalRewardName.empty())
        safeReward = rewardNamed(pack.originalRewardName, pack.originalRewardAmount);
    const Rewards rolled = Singleton::stickerManager().stickerRewardController().rollStickersRewards(
        AlbumSettings::packId(pack.name), pack.wholeAmount(), safeReward);
    if (!rolled.empty()) return rolled;
    const auto instead = Singleton::rewardGeneralSystem().validateRewardFromId("empty_pack");
    return instead ? Rewards{*instead} : Rewards();
}

const RewardClasses::Entry ENTRY{Rewarder::REWARD_STICKER_PACK, makeReward<StickerPackReward>};
const RewardRules::Entry RULE{Rewarder::REWARD_STICKER_PACK, {.contents = stickersIn}};

}  // namespace

Rewards RewardGeneralSystem::rollAndClaimStickerPackRewards(Text stickerPackName, int quantityRolled) {
    return claimRewards(Singleton::stickerManager().rollStickersRewards(
                            AlbumSettings::packId(stickerPackName), quantityRolled),
                        stickerPackName, Tracking::Off);
}

}  // namespace game
