#include "features/album/StickerManager.h"

#include "data/MathUtil.h"
#include "features/album/StickerAlbumFTUEChecker.h"
#include "features/album/book/AlbumHelpPopups.h"
#include "features/album/packs/StickerPackClaimV2Popup.h"
#include "features/rewards/Rewards.h"
#include "features/store/StoreManager.h"
#include "runtime/Runtime.h"
#include "services/assets/DLCManager.h"
#include "services/bus/AlbumNotifications.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/player/SavedMembers.h"
#include "services/player/User.h"
#include "services/player/UserData.h"

namespace game {
namespace {

using namespace UserData;
using rt::Value;

const SavedMembers ALBUM{"features.Stickers",
                         {{"stickers", Take::Further, When::Noted},
                          {"stickers.*.duplicatedAmount", Take::Earned},
                          {"pagesRewards", Take::Further, When::Noted},
                          {"milestonesClaimed", Take::Further},
                          {"collectionsMoved", Take::Further}}};

StateMapper album() {
    return StateMapper("features.Stickers");
}

RewardGeneralSystem& rewards() {
    return Singleton::rewardGeneralSystem();
}

Rewards grant(const Rewards& due, std::string_view source) {
    Rewards granted = rewards().claimRewards(due, source);
    std::erase_if(granted, [](const RewardDef& reward) { return reward.empty(); });
    return granted;
}

Stickers only(Stickers stickers, bool (StickerDef::*is)() const) {
    std::erase_if(stickers, std::not_fn(is));
    return stickers;
}

Rewards drawChest() {
    const auto config = ChestConfigVO::get();
    if (config->dropRates.empty()) return {};
    const std::string rarity = rt::MathUtil::rouletteSelect(rt::runtime().random(), config->dropRates)
                                   .value_or(std::prev(config->dropRates.end())->first);
    return config->getChestFromRarity(rarity).value_or(Rewards{consolationPrize()});
}

}  // namespace

StickerManager& Singleton::stickerManager() {
    return service<StickerManager>();
}

void StickerManager::injectDependencies(ServicesManager&) {
    readConfiguration();
    readProgress();
    _ftueChecker = rt::make<StickerAlbumFTUEChecker>();

    on(bus(), NotificationType::STATE_RECOVER_COMPLETED, [this] { readProgress(); });
    once(bus(), NotificationType::SHOW_ALBUM_FTUE_POPUP,
         [] { rt::make<AlbumStickerFTUEPopup>()->displayPopUp(); });
    on(bus(), NotificationType::GIVE_ALBUM_FTUE_REWARD, [this] { giveTutorialSticker(); });
}

void StickerManager::readConfiguration() {
    const auto config = StickersCollectionConfigVO::get();
    for (const auto& [id, configured] : config->stickers.members())
        for (const std::string& twin : {id, StickerDef::holoIdOf(id)})
            _inOrder.push_back(&(_stickers[twin] = StickerDef(twin, configured)));

    const auto book = AlbumConfigVO::get();
    for (const auto& [number, page] : book->pages)
        for (const std::string& id : page.stickers) _stickerPages[id] = Value(number).toInt();
}

void StickerManager::readProgress() {
    Singleton::user().migrateCollectionToStickers();
    const Value saved = album().get({DM_STICKERS});
    for (StickerDef* sticker : _inOrder) sticker->fromJSONObject(saved[sticker->id()]);
}

void StickerManager::save(const StickerDef& sticker) {
    Singleton::gs().saveSoon();
    const Value record = sticker.toJSONObject();
    album().set({DM_STICKERS, sticker.id()}, record.empty() ? Value() : record);
}

// ---- the stickers ----

StickerDef* StickerManager::getStickerDef(Text id) {
    const auto found = _stickers.find(id);
    return found == _stickers.end() ? nullptr : &found->second;
}

Stickers StickerManager::getStickersUnlocked() const {
    return only(_inOrder, &StickerDef::isOwned);
}

Stickers StickerManager::getStickersPlaced() const {
    return only(_inOrder, &StickerDef::isPlaced);
}

bool StickerManager::hasAnyHoloStickers() const {
    return std::ranges::any_of(getStickersUnlocked(), &StickerDef::isHolo);
}

bool StickerManager::isStickerDownloaded(Text atlas) {
    return Singleton::dlcManager().isAtlasDownloaded(atlas);
}

bool StickerManager::stickerAssetsDownloaded() {
    const auto isThere = [](const StickerDef* sticker) {
        return sticker->isHolo() || isStickerDownloaded(sticker->id());
    };
    return _allDownloaded = _allDownloaded || std::ranges::all_of(_inOrder, isThere);
}

bool StickerManager::canClaimSticker(Text id) {
    const StickerDef* sticker = getStickerDef(id);
    if (!sticker || !(_allDownloaded || isStickerDownloaded(sticker->atlas()))) return false;
    return sticker->canComeFromAPack();
}

RewardDef StickerManager::rewardOf(const StickerDef& sticker) {
    return {.type = std::string(Rewarder::REWARD_COLLECTION_STICKER),
            .name = sticker.id(),
            .asset = sticker.id(),
            .amount = 1,
            .rarity = sticker.isHolo() ? std::string(StickerRarityTypes::HOLO) : sticker.stickerRarity()};
}

// ---- packs ----

int StickerManager::stickersLeftFor(Text packName) const {
    return _rewards.surelyRolls(AlbumSettings::packId(packName));
}

AbstractStoreObject StickerManager::getStickerPackPurchaseStoreData(const StickerPackStoreItemVO& row) {
    return {.type = std::string(StoreManager::STICKER_PACK),
            .name = row.sticker_pack_id,
            .price_per_unit = double(row.price),
            .currency_type = row.currency_type,
            .amount = 1};
}

// ---- what the album pays ----

Rewards StickerManager::getRewardsForPage(Text number) {
    const auto book = AlbumConfigVO::get();
    const AlbumPageVO* page = book->pages.find(number);
    if (!page || !album().get({DM_PAGES_REWARDS, number}).isNothing()) return {};
    const auto isMissing = [this](const std::string& id) {
        const StickerDef* sticker = getStickerDef(id);
        return sticker && !sticker->isOwned();
    };
    if (std::ranges::any_of(page->stickers, isMissing)) return {};
    return rewards().validateRewardFromRewards(PageRewardsConfigVO::get()->rewards.get(page->pageRewardId));
}

Rewards StickerManager::awardPageRewards(Text page) {
    const Rewards due = getRewardsForPage(page);
    if (due.empty()) return {};
    Singleton::gs().saveSoon();
    // Mark the page as paid before the grant, which may unlock a sticker and so start this check again.
    album().set({DM_PAGES_REWARDS, page, "claimedAt"}, rt::now());
    return grant(due, Rewarder::SRC_STICKER_PAGE_COMPLETE);
}

int StickerManager::milestoneProgress() const {
    const int placed = int(getStickersPlaced().size());
    const int claimed = std::max(0, album().get({DM_MILESTONES_CLAIMED}).toInt());
    if (claimed <= placed) return placed - claimed;

    // The configuration has removed stickers. The player keeps the chests that were already paid.
    const int rest = placed % AlbumSettings::get().milestoneRewardAmount;
    album().set({DM_MILESTONES_CLAIMED}, placed - rest);
    return rest;
}

std::vector<Rewards> StickerManager::claimMilestoneChests() {
    const int size = AlbumSettings::get().milestoneRewardAmount, unpaid = milestoneProgress();
    std::vector<Rewards> chests(std::size_t(unpaid / size));
    if (chests.empty()) return {};
    Singleton::gs().saveSoon();
    album().set({DM_MILESTONES_CLAIMED}, int(getStickersPlaced().size()) - unpaid % size);
    for (Rewards& chest : chests)
        chest = grant(rewards().validateRewardFromRewards(drawChest()), Rewarder::SRC_STICKER_MILESTONE);
    return chests;
}

// ---- the album's tutorial ----

bool StickerManager::stickerAlbumFTUEShow() {
    const StickerDef* sticker = getStickerDef(AlbumSettings::get().tutorialStickerId);
    return !sticker || sticker->isPlaced();
}

bool StickerManager::stickerAlbumPart2FTUEShow() const {
    return _ftueChecker->hasShownFTUEPart2();
}

StickerAlbumFTUEChecker& StickerManager::localFTUEChecker() const {
    return *_ftueChecker;
}

// The tutorial waits for STICKER_UNLOCKED, so send it even if the player already has this sticker.
void StickerManager::giveTutorialSticker() {
    const auto goOn = [] {
        bus().send(NotificationType::STICKER_UNLOCKED, Value::object({{"id", "FTUE_sticker"}}));
    };
    const StickerDef* sticker = getStickerDef(AlbumSettings::get().tutorialStickerId);
    if (!sticker || sticker->isOwned()) {
        after(0, goOn);
        return;
    }
    if (std::exchange(_tutorialStickerGiven, true)) return;

    const Rewards gift{rewardOf(*sticker)};
    const auto pack = rt::make<StickerPackClaimV2Popup>(Rewarder::REWARD_STICKER_PACK_MYSTERY_PACK, gift,
                                                        StickerPackClaimV2Popup::Occasion::Tutorial);
    // SafeMode::On grants the sticker even if the album would refuse it: the tutorial waits for it.
    pack->setExitCallback([gift] { rewards().claimRewards(gift, "tutorial", Tracking::On, SafeMode::On); });
    pack->displayPopUp();
}

}  // namespace game
