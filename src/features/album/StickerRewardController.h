#pragma once
#include "features/rewards/RewardDef.h"

namespace game {

class StickerManager;

// Decides what a pack holds, and awards nothing. Each draw takes a pool by the pack's weights, among the
// pools that still have something for this player, and then a sticker in it.
class StickerRewardController {
public:
    explicit StickerRewardController(StickerManager& album) : _album(album) {}

    // `safeReward` stands in for each draw that finds nothing; without one the pack ends there.
    Rewards rollStickersRewards(std::string_view stickerPackId, int amountRolled = 1,
                                const std::optional<RewardDef>& safeReward = {}) const;
    int surelyRolls(std::string_view stickerPackId) const;  // the least it can yield before it runs out

    static Rewards getStickerPackRewards(std::string_view sticker_pack_id);
    static std::vector<std::string> getRewardAssetNames(const Rewards&);  // the scenes with their pictures

private:
    StickerManager& _album;
};

}  // namespace game
