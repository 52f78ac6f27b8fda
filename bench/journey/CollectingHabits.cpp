// The traveller buys a pack of stickers a day if there are coins to spare, puts every new sticker into the
// album, opens its chests, takes the free box, spends gems on more boxes, and builds toys from the parts.
#include "Traveller.h"
#include "features/album/StickerFilteringController.h"
#include "features/album/StickerManager.h"
#include "features/collections/CollectibleManager.h"
#include "features/collections/CollectionsConfigVO.h"
#include "features/collections/boxes/BoxOpening.h"
#include "features/collections/boxes/BoxShelves.h"
#include "features/tutorial/TutorialManager.h"
#include "services/player/User.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

namespace journey {
namespace {

using namespace game;

constexpr int PAGES = 6;

// Once the boxes have no new parts, gems buy shiny versions of stickers, the rarest first.
const StickerDef* stickerToShine(const Traveller& player) {
    if (player.today.pagesTurned == PAGES || !Singleton::collectibleManager().ownsAllComponents())
        return nullptr;
    const int gems = Singleton::user().getCurrencyBalance("uranium");
    const StickerDef* best = nullptr;
    int most = 0;
    for (const StickerDef* sticker : Singleton::stickerManager().getStickersPlaced()) {
        const auto price = StickersCollectionExtraConfigVO::conversionOf(sticker->stickerRarity());
        const StickerDef* holo =
            Singleton::stickerManager().getStickerDef(StickerDef::holoIdOf(sticker->id()));
        if (!price || !holo || holo->isOwned() || sticker->duplicatedAmount() < price->duplicatesNeeded ||
            gems < price->uraniumConversionCost || price->uraniumConversionCost <= most)
            continue;
        most = price->uraniumConversionCost;
        best = sticker;
    }
    return best;
}

bool turnToIt(Traveller& player, const StickerDef& sticker) {
    const bool isFound = player.visit(sticker.atlas() + "/stickerButton");
    player.today.pagesTurned = isFound ? PAGES : player.today.pagesTurned + 1;
    if (!isFound) player.swipe({320, 800}, {320, 400});
    player.wait(1);
    return true;
}

bool tendTheAlbum(Traveller& player) {
    if (Singleton::user().unlockedLevelId() < AlbumSettings::get().minLevel) return false;
    if (std::exchange(player.today.hasMadeOneShine, false)) {
        player.today.pagesTurned = 0;  // the album now shows the shiny side, and must be opened anew
        return player.visit("dioramaTab/button");
    }
    StickerManager& album = Singleton::stickerManager();
    const Stickers waiting = StickerFilteringController(album).getUnplacedStickers();
    const bool hasChest = album.milestoneProgress() >= AlbumSettings::get().milestoneRewardAmount;
    const StickerDef* dull = stickerToShine(player);
    const bool hasWork = hasChest || dull || !waiting.empty() || !album.stickerAlbumFTUEShow();
    if (!player.shows("CollectionsScreen")) return hasWork && player.visit("collectionsTab/button");
    if (!hasWork) return player.visit("dioramaTab/button");

    if (player.visit("stickersButton") || (hasChest && player.visit("chestButton"))) return true;
    for (const StickerDef* sticker : waiting) {
        const bool showsAsNew = player.shows("stickerContainer_" + sticker->atlas() + "/newContainer");
        if (showsAsNew && player.visit(sticker->atlas() + "/stickerButton")) return true;
    }
    if (waiting.empty() && dull) return turnToIt(player, *dull);
    if (player.visit("autoScrollIcon")) player.wait(2);
    return true;
}

// The traveller buys in the evening if there are coins to spare, or at once if it is their nature to spend.
std::string_view packToBuy(const Traveller& player) {
    constexpr int COINS_KEPT = 850, EXTRA_PRICE = 100;
    if (player.nature.spends) return player.coins() >= EXTRA_PRICE ? "stickerPackExtra" : "";
    const bool isTime = !player.nature.saves && !player.wantsToPlay() && !player.today.hasBoughtAPack;
    return isTime && player.coins() > COINS_KEPT ? "stickerPackMystery" : "";
}

bool buyAPack(Traveller& player) {
    const std::string_view pack = packToBuy(player);
    if (pack.empty() || Singleton::user().unlockedLevelId() < AlbumSettings::get().minLevel ||
        !Singleton::stickerManager().checkStickerRewards(pack))
        return false;
    if (!player.shows("StoreScreen")) return player.visit("storeTab");
    const bool isBought = player.visit(std::string(pack) + "_card/purchaseSingleButton");
    player.today.hasBoughtAPack |= isBought;
    if (!isBought) player.swipe({320, 800}, {320, 500}, 1);
    return true;
}

bool wantsABox() {
    const auto isWanted = [](const BoxStoreItemVO& box) {
        return box.box_id == "mbox_basic" && (box.isFreeNow() || BoxOpening::canAfford(box));
    };
    return !Singleton::collectibleManager().ownsAllComponents() &&
           std::ranges::any_of(BoxShelves::all(), isWanted);
}

std::string categoryWithSomethingToMake() {
    const CollectibleManager& collections = Singleton::collectibleManager();
    for (const auto& [id, components] : collections.compsByCollectibleKey())
        if (!collections.isMade(id) && collections.hasComponents(components))
            return collections.getCategoryNameByCollectionId(id);
    return {};
}

bool hasCollectingToDo() {
    return CollectionsConfigVO::areUnlocked() && (wantsABox() || !categoryWithSomethingToMake().empty());
}

bool collect(Traveller& player) {
    const BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
    if (!popup || popup->getPopupName() != "BottomHUDPopup" || Singleton::tutorialManager().active() ||
        !hasCollectingToDo())
        return false;
    player.wait(0.5);
    const auto press = [&](std::string_view button) { return player.pressIfReachable(button); };
    if (wantsABox())
        return press("purchase_button_free") || press("BoxStoreConfirmation/purchase_button") ||
               press("mbox_basic/button") || press("mysteryBoxBtn");
    if (!player.shows("CollectionsPickCategory")) return press("collectionsBtn");
    if (!press("craftBtn") && !press("collectionsBackButton") &&
        !press("collection_" + categoryWithSomethingToMake() + "/categoryButton")) {
        player.swipe({320, 900}, {320, 300}, 0.3);
        player.wait(2);
    }
    return true;
}

const Habit HABITS[] = {
    {Urge::Visit, tendTheAlbum},
    {Urge::Visit, buyAPack},
    {Urge::Visit, [](Traveller& player) { return hasCollectingToDo() && player.visit("QuestBadge"); }},
    {Urge::Now, collect},
    {"HoloConvertPopup",
     [](Traveller& player) {
         bool& isMade = player.today.hasMadeOneShine;
         isMade = !player.shows("imageButtonGray") && player.pressIfReachable("okButton");
         return isMade || player.dismiss();
     }},
    {"LastComponentPopup", [](Traveller& player) { return player.dismiss(); }},
};

}  // namespace
}  // namespace journey
