#include "features/album/StickerManager.h"
#include "features/album/book/AlbumHelpPopups.h"
#include "features/album/packs/StickerPackClaimV2Popup.h"
#include "features/album/packs/StickerPackRewardsClaimPopup.h"
#include "features/diorama/AtHome.h"
#include "services/bus/NotificationType.h"
#include "services/player/User.h"
#include "support/Collections.h"
#include "support/Gallery.h"

namespace {

using namespace game;
using test::Exhibit;
using test::Player;

auto inTheAlbums(std::vector<const char*> buttons) {
    return [=](Player& game) {
        test::toTheAlbums(game, [] {
            test::stickIn({"sticker_nubbley", "sticker_bibbo", "sticker_rasko", "sticker_solomir",
                           "sticker_orlo", "sticker_odalind", "sticker_orlo-H", "sticker_odalind-H"});
            StickerManager& album = Singleton::stickerManager();
            album.getStickerDef("sticker_marrin")->awardSticker();
            album.getStickerDef("sticker_rasko")->awardSticker(2);
            album.getStickerDef("sticker_solomir")->awardSticker();
            album.getStickerDef("sticker_nubbley")->setFavourite(true);
            Singleton::user().addCurrency(48, "uranium", User::Source::Earned);
        });
        for (const char* button : buttons) game.press(button);
    };
}

const Exhibit LOCKED{"albums_locked", [](Player& game) {
                         game.toHub();
                         test::bus().send(NotificationType::CHANGE_CURRENT_SCREEN, "collections");
                     }};

const Exhibit TILES{"albums", inTheAlbums({})};
const Exhibit PAGE{"album_page", inTheAlbums({"stickersButton"})};
const Exhibit HOLO{"album_holo_side", inTheAlbums({"stickersButton", "holoButton"})};
const Exhibit NONE{"album_filtered", inTheAlbums({"stickersButton", "holoButton", "favoritesButton"})};
const Exhibit HELP{"album_help", inTheAlbums({"stickersButton", "helpButton"})};
const Exhibit HELP_2{"album_help_2", inTheAlbums({"stickersButton", "helpButton", "okButton"})};
const Exhibit TOO_FEW{"holo_too_few", inTheAlbums({"stickersButton", "sticker_solomir/stickerButton"})};
const Exhibit CONVERT{"holo_offer", inTheAlbums({"stickersButton", "sticker_rasko/stickerButton"})};
const Exhibit CONVERTED{"holo_converted",
                        inTheAlbums({"stickersButton", "sticker_rasko/stickerButton", "okButton"})};

auto amongTheSnapshots(int finished, std::vector<const char*> buttons) {
    return [=](Player& game) {
        game.toHub(30);
        test::diorama::progressTo(finished + 1, 4);
        inTheAlbums({"dioramasButton"})(game);
        game.wait(1);
        for (const char* button : buttons) game.press(button);
    };
}

const Exhibit SNAPSHOTS{"snapshots", amongTheSnapshots(1, {})};
const Exhibit ZOOMED{"snapshot_zoomed", amongTheSnapshots(1, {"snapshot_1/actionBtn"})};
const Exhibit UNFINISHED{"snapshot_unfinished", amongTheSnapshots(0, {"snapshot_1/actionBtn"})};
const Exhibit SNAPSHOTS_HELP{"snapshots_help", inTheAlbums({"dioramasButton", "helpButton"})};

const Exhibit CARDS{"packs_in_the_store", [](Player& game) {
                        game.toHub(30);
                        game.press("storeTab");
                        test::scrollTo(game, "stickerPackMystery_card/purchaseSingleButton");
                    }};

const Exhibit LAST_ONES{"last_packs_in_the_store", [](Player& game) {
                            game.toHub(30);
                            for (StickerDef* each : Singleton::stickerManager().getStickersDefs())
                                if (!each->id().starts_with("sticker_cake")) each->awardSticker(3);
                            game.press("storeTab");
                            test::scrollTo(game, "stickerPackMystery_card/purchaseSingleButton");
                        }};

const Exhibit CHANCES{"pack_chances", [](Player& game) {
                          game.toHub(30);
                          game.open<HighChancesHelpPopup>("stickerPackExtra");
                      }};

Rewards stickers(std::initializer_list<const char*> ids) {
    Rewards rewards;
    for (const char* id : ids)
        rewards.push_back(StickerManager::rewardOf(*Singleton::stickerManager().getStickerDef(id)));
    return rewards;
}

template <class Popup> auto opening(const char* button) {
    return [=](Player& game) {
        game.toHub(30);
        game.open<Popup>("stickerPackMystery",
                         stickers({"sticker_butterfly-H", "sticker_tug", "sticker_cake", "sticker_lemon"}));
        if (button) game.press(button);
    };
}

void tapThrough(Player& game) {
    for (int taps = 0; taps < 6 && (game.shows("claimButton") || game.shows("packButton")); ++taps) {
        game.tap(rt::Rect::of(game.stage().size()).center());
        game.wait(2);
    }
}

const Exhibit PACK{"pack_closed", opening<StickerPackRewardsClaimPopup>(nullptr), {.leave = tapThrough}};
const Exhibit OPENED{"pack_opening",
                     opening<StickerPackRewardsClaimPopup>("claimButton"),
                     {.settleSeconds = 2.3, .leave = tapThrough}};
const Exhibit PRIZE{"pack_as_a_prize",
                    opening<StickerPackClaimV2Popup>("packButton"),
                    {.settleSeconds = 2.5, .leave = tapThrough}};

}  // namespace
