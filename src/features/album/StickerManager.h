// The sticker album
//
// Packs give stickers, which the player sticks onto their pages by hand. With enough copies of a sticker, the
// player can buy its holo twin. A page pays once, when the player owns all its stickers, and every few placed
// stickers fill a chest. This class decides all of that and saves it in the feature record "Stickers" before
// anything is shown: book/ draws the album, packs/ the packs, and snapshots/ the second album, that of the
// dioramas.
#pragma once
#include "features/album/AlbumConfig.h"
#include "features/album/StickerDef.h"
#include "features/album/StickerRewardController.h"
#include "features/store/AbstractStoreObject.h"
#include "services/ServicesManager.h"

namespace game {

class StickerAlbumFTUEChecker;

class StickerManager : public IService {
public:
    static constexpr rt::Name NAME = "StickerManager";
    using Text = std::string_view;

    void injectDependencies(ServicesManager&) override;

    // ---- the stickers; lists keep the document's order, with each holo right after its plain twin ----
    StickerDef* getStickerDef(Text id);
    const Stickers& getStickersDefs() const { return _inOrder; }
    Stickers getStickersUnlocked() const;
    Stickers getStickersPlaced() const;
    bool hasAnyHoloStickers() const;
    const std::map<std::string, int>& stickerPages() const { return _stickerPages; }  // no holos
    static bool isStickerDownloaded(Text atlas);
    bool stickerAssetsDownloaded();
    bool canClaimSticker(Text id);
    static RewardDef rewardOf(const StickerDef&);
    static void save(const StickerDef&);

    // ---- packs ----
    const StickerRewardController& stickerRewardController() const { return _rewards; }
    Rewards rollStickersRewards(Text packId, int count = 1) const {
        return _rewards.rollStickersRewards(packId, count);
    }
    int stickersLeftFor(Text packName) const;  // how many more stickers the pack can certainly give
    bool checkStickerRewards(Text packName) const { return stickersLeftFor(packName) > 0; }
    static AbstractStoreObject getStickerPackPurchaseStoreData(const StickerPackStoreItemVO&);

    // ---- what the album pays; the functions that pay return what was really given ----
    Rewards getRewardsForPage(Text page);  // due and not paid yet; empty if there are none
    Rewards awardPageRewards(Text page);
    int milestoneProgress() const;  // placed stickers, without those that filled a claimed chest
    std::vector<Rewards> claimMilestoneChests();

    // ---- the album's tutorial ----
    bool stickerAlbumFTUEShow();  // true once the tutorial's first part is done
    bool stickerAlbumPart2FTUEShow() const;
    StickerAlbumFTUEChecker& localFTUEChecker() const;

private:
    void readConfiguration();
    void readProgress();
    void giveTutorialSticker();

    std::map<std::string, StickerDef, std::less<>> _stickers;
    Stickers _inOrder;
    std::map<std::string, int> _stickerPages;
    bool _allDownloaded = false, _tutorialStickerGiven = false;
    StickerRewardController _rewards{*this};
    rt::Ref<StickerAlbumFTUEChecker> _ftueChecker;
};

}  // namespace game
