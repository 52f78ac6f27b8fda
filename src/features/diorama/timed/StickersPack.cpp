#include "features/diorama/timed/StickersPack.h"

#include "features/diorama/timed/DioramaManager.h"
#include "features/rewards/LootTable.h"
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "runtime/Runtime.h"
#include "services/Singleton.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/DioramaNotifications.h"
#include "services/player/User.h"

#include <algorithm>

namespace game {
namespace {

constexpr int MOST_EMPTY_ROLLS = 10;

RewardDef stickerReward(const std::string& id) {
    return {.type = std::string(Rewarder::REWARD_STICKER), .name = id, .asset = id, .amount = 1};
}

}  // namespace

void StickersPackRewardsPool::rollRewards() {
    const DioramaDef* current = _manager.currentDiorama();
    if (!current || debugForceNoRoll) return;
    _rewards.clear();

    // isMysteryPack() may still be false when the player owns all stickers, but has not placed the last.
    const DioramaManager::Ids missing = _manager.getUnclaimedStickers(*current);
    const bool mystery = _manager.isMysteryPack() || missing.empty();
    if (!mystery)
        _rewards.push_back(
            stickerReward(current->ordered ? missing.front() : rt::runtime().random().pick(missing)));
    fillUp(current->mysteryLootId, mystery ? current->rewardsByPack : current->stickersByPack);
}

void StickersPackRewardsPool::fillUp(const std::string& lootId, int count) {
    const Config<LootConfigVO> loot = LootConfigVO::get();
    if (!loot->definitions.contains(lootId)) return;
    LootTable table = *loot->definitions.find(lootId);
    const auto albumRow = std::ranges::find(table.keys, EXTRA_PACK_STICKER, [&table](const std::string& key) {
        return table.loot.get(key).name;
    });
    if (albumRow != table.keys.end() && rollAlbumSticker(Rewarder::REWARD_STICKER_PACK_EXTRA_PACK).empty())
        table.removeRow(std::string(*albumRow));

    for (int emptyRolls = 0; std::ssize(_rewards) < count && emptyRolls < MOST_EMPTY_ROLLS; ++emptyRolls) {
        for (RewardDef prize : table.rollForPrize()) {
            if (prize.name != EXTRA_PACK_STICKER && prize.type == Rewarder::REWARD_STICKER)
                prize = stickerOfAnotherDiorama();
            if (prize.empty()) continue;
            _rewards.push_back(prize);
            emptyRolls = 0;
        }
    }
}

RewardDef StickersPackRewardsPool::stickerOfAnotherDiorama() const {
    std::vector<std::string> candidates;
    for (const DioramaDef* def : _manager.getDioramas(DioramaManager::Among::Active)) {
        if (def == _manager.currentDiorama()) continue;
        for (const std::string& id : _manager.getUnclaimedStickers(*def))
            if (!std::ranges::count(_rewards, id, &RewardDef::name)) candidates.push_back(id);
    }
    return candidates.empty() ? RewardDef() : stickerReward(rt::runtime().random().pick(candidates));
}

Rewards StickersPackRewardsPool::getRewards() {
    Rewards valid;
    for (RewardDef& reward : _rewards) {
        if (reward.name == EXTRA_PACK_STICKER) reward = rollAlbumSticker(EXTRA_PACK);
        if (reward.empty()) continue;
        if (auto checked =
                Singleton::rewardGeneralSystem().validateRewardFromRewardDef(reward, Rewarder::SRC_DIORAMA))
            valid.push_back(*checked);
    }
    return valid;
}

void StickersPackRewardsPool::forceAllSticker() {
    if (!_manager.currentDiorama() || _manager.isMysteryPack()) return;
    debugForceNoRoll = true;
    _rewards.clear();
    for (const std::string& id : _manager.getUnclaimedStickers(*_manager.currentDiorama()))
        _rewards.push_back(stickerReward(id));
}

int StickersPack::stickerPackPrice() const {
    const DioramaDef* current = _manager.currentDiorama();
    return !current ? 0 : _manager.isMysteryPack() ? current->mysteryPackCost : current->starPackCost;
}

int StickersPack::starCurrency() const {
    return std::min(std::max(Singleton::user().getCurrencyBalance("stars"), 0), stickerPackPrice());
}

Rewards StickersPack::getRewards() const {
    return _manager.getStickersPackRewardsPool().getRewards();
}

void StickersPack::claimRewards() {
    auto item = Singleton::storeManager().getStoreObjectBySku(STICKER_PACK_STORE_ITEM);
    if (!item || !canBePurchased()) return;
    item->price_per_unit = stickerPackPrice();
    Singleton::purchaseFlowManager().buy(*item, [](bool bought) {
        if (bought) Singleton::dioramaManager().getStickersPack().grant();
        bus().send(NotificationType::DIORAMA_PURCHASE_COMPLETE);
    });
}

void StickersPack::grant() {
    // Saves the rewards that were really granted, so that the popup shows them: an entry of the pack may
    // stand for a whole loot table, or be replaced by another reward.
    Rewards contents =
        Singleton::rewardGeneralSystem().claimRewards(getRewards(), Rewarder::SRC_STICKERS_PACK);
    std::erase_if(contents, [](const RewardDef& reward) { return reward.empty(); });
    DioramaRecord::setPendingRewards(contents);
    for (const RewardDef& reward : contents)
        if (reward.type == Rewarder::REWARD_STICKER)
            Singleton::trackingManager().dioramaProgress(*_manager.currentDiorama(), reward.asset);
    _manager.getStickersPackRewardsPool().rollRewards();
}

}  // namespace game
