// Stickers of the album as prizes.
#include "features/album/StickerManager.h"
#include "features/rewards/Reward.h"
#include "features/rewards/RewardReplacementManager.h"
#include "features/rewards/Rewards.h"

namespace game {
namespace {

class StickerCollectionReward : public Reward {
public:
    StickerCollectionReward(RewardDef def, std::string_view origin) : Reward(std::move(def), origin) {
        auditByName();
    }

private:
    StickerDef* sticker() const { return Singleton::stickerManager().getStickerDef(_def.name); }
    bool canBeAwarded() const override { return sticker(); }
    int userValue() const override { return sticker()->duplicatedAmount(); }
    void awardToUser() override { sticker()->awardSticker(_def.wholeAmount()); }
};

bool albumTakes(RewardDef& sticker, rt::Milliseconds) {
    return Singleton::stickerManager().canClaimSticker(sticker.name);
}

const RewardClasses::Entry ENTRY{Rewarder::REWARD_COLLECTION_STICKER, makeReward<StickerCollectionReward>};

const RewardRules::Entry RULE{Rewarder::REWARD_COLLECTION_STICKER, {.holds = albumTakes}};

const ReplacementNames::Entry IN_A_LIST{
    "component", [](std::string_view id) {
        return RewardDef{"collection_sticker", std::string(id), std::string(id)};
    }};

}  // namespace
}  // namespace game
