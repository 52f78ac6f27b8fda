// Stickers of the album as prizes.
#include "features/album/StickerManager.h"
#include "features/rewards/Reward.h"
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

const RewardClasses::Entry ENTRY{Rewarder::REWARD_COLLECTION_STICKER, makeReward<StickerCollectionReward>};

}  // namespace

}  // namespace game
