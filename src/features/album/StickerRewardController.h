#pragma once
#include "features/rewards/RewardDef.h"

namespace game {

class StickerManager;

// Decides what a pack contains, but grants nothing. Each draw first chooses a pool by the pack's weights,
// among the pools that still have something for this player, and then a sticker from it.
class StickerRewardController {
public:
    explicit StickerRewardController(StickerManager& album) : _album(album) {}

    // `safeReward` replaces each draw that finds nothing; without a `safeReward`, the pack ends at that draw.
    Rewards rollStickersRewards(std::string_view stickerPackId, int amountRolled = 1,
                                const std::optional<RewardDef>& safeReward = {}) const;
    int surelyRolls(std::string_view stickerPackId) const;  // the number of draws that certainly succeed

    static Rewards getStickerPackRewards(std::string_view sticker_pack_id);
    static std::vector<std::string> getRewardAssetNames(const Rewards&);  // scenes with their pictures

private:
    StickerManager& _album;
};

}  // namespace game
