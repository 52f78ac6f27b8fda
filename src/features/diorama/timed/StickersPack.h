#pragma once

#include "features/rewards/RewardDef.h"

namespace game {

class DioramaManager;

// The contents of the next pack. They are chosen before the sale, because an empty pack must not be sold.
class StickersPackRewardsPool {
public:
    // In the loot table, a row of this name stands for a random sticker from the album's EXTRA_PACK.
    static constexpr std::string_view EXTRA_PACK_STICKER = "sticker_loot_id";
    static constexpr std::string_view EXTRA_PACK = "extra_pack";

    explicit StickersPackRewardsPool(DioramaManager& manager) : _manager(manager) { rollRewards(); }

    void rollRewards();
    Rewards getRewards();  // as the player would receive them now

    void forceAllSticker();  // for developers
    bool debugForceNoRoll = false;

private:
    void fillUp(const std::string& lootId, int count);
    // Empty if the album has no sticker left; see album/StickerPackReward.cpp.
    static RewardDef rollAlbumSticker(std::string_view pack);
    RewardDef stickerOfAnotherDiorama() const;

    DioramaManager& _manager;
    Rewards _rewards;
};

// The pack on sale: a star pack until the diorama is complete, then a mystery pack.
class StickersPack {
public:
    explicit StickersPack(DioramaManager& manager) : _manager(manager) {}

    int stickerPackPrice() const;
    int starCurrency() const;  // the player's stars, up to the price
    bool canBePurchased() const { return starCurrency() >= stickerPackPrice() && !getRewards().empty(); }
    Rewards getRewards() const;
    void claimRewards();  // buys the pack; its rewards stay pending until they have been shown

private:
    void grant();

    DioramaManager& _manager;
};

}  // namespace game
