// STAND-IN
#pragma once
#include "features/rewards/RewardDef.h"
#include "runtime/core/Object.h"

namespace game {

struct StickerDef {
    int duplicatedAmount = 0;
    double unlockedAt = 0;

    void awardSticker(int copies) { duplicatedAmount += copies; }
};

struct StickerRewardController {
    // `safeReward` stands in for each roll that finds nothing; without one the rolling ends there.
    Rewards rollStickersRewards(std::string_view packId, int rolls,
                                const std::optional<RewardDef>& safeReward = {}) const {
        Rewards rolled = packs.get(packId);
        if (packs.contains(packId) && (safeReward || std::ssize(rolled) > rolls))
            rolled.resize(std::size_t(rolls), safeReward.value_or(RewardDef()));
        return rolled;
    }

    rt::OrderedMap<Rewards> packs;  // for a test
};

// The album has no stickers, and the packs are empty.
class StickerManager : public rt::Object {
public:
    static constexpr rt::Name NAME = "StickerManager";

    StickerDef* getStickerDef(std::string_view id) { return stickers.find(id); }
    bool canClaimSticker(std::string_view id) const { return stickers.contains(id); }
    StickerRewardController& stickerRewardController() { return _rewards; }

    rt::OrderedMap<StickerDef> stickers;  // for a test

private:
    StickerRewardController _rewards;
};

}  // namespace game
