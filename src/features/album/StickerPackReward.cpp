// Sticker packs as prizes. Claiming a pack opens it, and grants the stickers in it.
#include "features/album/StickerManager.h"
#include "features/diorama/timed/StickersPack.h"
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

constexpr std::string_view EMPTY_PACK = "empty_pack";

bool albumHasRoom() {
    return std::ranges::any_of(Singleton::stickerManager().getStickersDefs(), [](const StickerDef* sticker) {
        return sticker->enabled() && sticker->canComeFromAPack();
    });
}

bool holdsAnything(RewardDef& pack, rt::Milliseconds) {
    return !pack.originalRewardName.empty() || albumHasRoom();
}

std::string stateOfTheAlbum() {
    return albumHasRoom() ? "" : "full";
}

// If too few stickers are left, other rewards replace the missing ones.
Rewards stickersIn(const RewardDef& pack) {
    std::optional<RewardDef> safeReward;
    if (!pack.originalRewardName.empty())
        safeReward = rewardNamed(pack.originalRewardName, pack.originalRewardAmount);
    Rewards rolled = Singleton::stickerManager().stickerRewardController().rollStickersRewards(
        AlbumSettings::packId(pack.name), pack.wholeAmount(), safeReward);
    if (std::ssize(rolled) == pack.wholeAmount()) return rolled;
    if (const auto instead = Singleton::rewardGeneralSystem().validateRewardFromId(EMPTY_PACK))
        rolled.push_back(*instead);
    return rolled;
}

const RewardClasses::Entry ENTRY{Rewarder::REWARD_STICKER_PACK, makeReward<StickerPackReward>};
const RewardRules::Entry RULE{
    Rewarder::REWARD_STICKER_PACK,
    {.holds = holdsAnything, .otherwise = EMPTY_PACK, .contents = stickersIn, .state = stateOfTheAlbum}};

}  // namespace

Rewards RewardGeneralSystem::rollAndClaimStickerPackRewards(Text stickerPackName, int quantityRolled) {
    return claimRewards(Singleton::stickerManager().rollStickersRewards(
                            AlbumSettings::packId(stickerPackName), quantityRolled),
                        stickerPackName, Tracking::Off);
}

RewardDef StickersPackRewardsPool::rollAlbumSticker(std::string_view pack) {
    const Rewards rolled = Singleton::stickerManager().rollStickersRewards(AlbumSettings::packId(pack));
    return rolled.empty() ? RewardDef() : rolled.front();
}

}  // namespace game
