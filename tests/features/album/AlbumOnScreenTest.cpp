#include "data/formats/Json.h"
#include "features/album/StickerManager.h"
#include "features/diorama/AtHome.h"
#include "features/diorama/DioramaTypes.h"
#include "features/rewards/Rewards.h"
#include "features/tutorial/TutorialManager.h"
#include "services/analytics/TrackingManager.h"
#include "services/assets/AssetManager.h"
#include "services/bus/NotificationType.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/Collections.h"
#include "support/Player.h"
#include "support/Race.h"
#include "support/SignIn.h"

#include <gmock/gmock.h>

using namespace game;

namespace {

StickerDef& sticker(const std::string& name) {
    return *Singleton::stickerManager().getStickerDef("sticker_" + name);
}

bool isLoaded(std::string_view texture) {
    return Singleton::assetManager().hasTexture(texture);
}

void turnThePage(test::Player& game) {
    game.swipe({320, 800}, {320, 400});
    game.wait(1);
}

TEST(AlbumOnScreen, opens_where_a_sticker_waits_and_pays_pages_and_chests) {
    test::Player game;
    test::toTheAlbums(game, [] {
        test::stickIn({"sticker_nubbley", "sticker_lollipop", "sticker_doughnut", "sticker_cupcake",
                       "sticker_jelly", "sticker_ice_cream", "sticker_macarons"});
        sticker("pancakes").awardSticker();
        sticker("cake").awardSticker();
    });
    game.press("stickersButton");
    game.press("playButton");
    EXPECT_EQ(game.coins(), 190);
    game.wait(1);
    EXPECT_EQ(game.textOf("pageNumber"), "5");
    EXPECT_TRUE(isLoaded("sticker_cake-S") && isLoaded("sticker_kite") && !isLoaded("sticker_tug"));

    game.press("chestButton");
    game.wait(0.5);
    EXPECT_EQ(game.textOf("firstCounter") + game.textOf("secondCounter"), "7/8");
    game.press("sticker_cake/stickerButton");
    EXPECT_TRUE(sticker("cake").isPlaced());
    game.press("chestButton");
    EXPECT_EQ(game.coins(), 200);
    game.wait(2);
    game.tap({320, 1000});
    game.wait(3);

    turnThePage(game);
    turnThePage(game);
    EXPECT_EQ(game.textOf("pageNumber"), "6");
    game.press("autoScrollIcon");
    game.wait(2);
    EXPECT_EQ(game.textOf("pageNumber"), "5");
    game.press(rt::Key::Back);
    game.waitFor("stickersButton");
    EXPECT_FALSE(isLoaded("sticker_cake"));
}

TEST(AlbumOnScreen, what_a_page_paid_is_told_at_home_if_the_game_was_closed_over_it) {
    test::Player game;
    test::toTheAlbums(game, [] {
        test::stickIn({"sticker_nubbley", "sticker_lollipop", "sticker_doughnut", "sticker_cupcake",
                       "sticker_jelly", "sticker_ice_cream", "sticker_macarons", "sticker_pancakes",
                       "sticker_cake"});
    });
    game.press("stickersButton");
    ASSERT_TRUE(game.waitFor("playButton"));
    game.wait(1);  // the game has saved by then
    game.kill();
    game.pressPlay();
    EXPECT_TRUE(game.waitToSee("FakeClaimPopup", 20));
    EXPECT_TRUE(game.showsText("Sticker Album"));
    EXPECT_EQ(game.coins(), 190);
}

TEST(AlbumOnScreen, three_copies_and_gems_make_one_holo) {
    test::Player game;
    test::toTheAlbums(game, [] { test::stickIn({"sticker_nubbley", "sticker_nubbley"}); });
    User& user = Singleton::user();
    user.addCurrency(9, "uranium", User::Source::Earned);
    game.press("stickersButton");
    game.press("sticker_nubbley/stickerButton");
    game.press("okButton");
    sticker("nubbley").awardSticker();
    game.press("okButton");
    EXPECT_FALSE(sticker("nubbley-H").isOwned());

    user.addCurrency(16, "uranium", User::Source::Earned);
    game.press("okButton");
    EXPECT_EQ(user.getCurrencyBalance("uranium"), 15);
    game.press("StickerRewardClaimPopup/stickerButton");
    game.press("sticker_nubbley/stickerButton");
    EXPECT_TRUE(sticker("nubbley-H").isPlaced()) << "the album has turned to its holo side";

    game.press("backButton");
    game.press("stickersButton");
    game.press("sticker_nubbley/stickerButton");
    game.wait(1);
    EXPECT_FALSE(game.shows("HoloConvertPopup") || game.shows("duplicatedAmount"));
}

TEST(AlbumOnScreen, a_holo_is_offered_with_its_picture_though_that_was_still_to_load) {
    test::Player game;
    test::toTheAlbums(game, [] { test::stickIn({"sticker_nubbley", "sticker_paper_boat"}); });
    game.press("stickersButton");
    game.wait(1);
    for (int page = 2; page <= 3; ++page) {
        game.swipe({320, 800}, {320, 400});
        game.wait(0.35);
    }
    ASSERT_FALSE(isLoaded("sticker_paper_boat"));
    game.tap("sticker_paper_boat/stickerButton");
    game.wait(1);
    EXPECT_EQ(game.the<rt::Image>("HoloConvertPopup/holoImage").texture().name(),
              rt::Name("sticker_paper_boat-H"));
}

TEST(AlbumOnScreen, a_filter_deals_its_stickers_onto_pages_of_eight) {
    test::Player game;
    test::toTheAlbums(game, [] {
        const Stickers all = Singleton::stickerManager().getStickersDefs();
        for (std::size_t i = 0; i < 9; ++i) test::stickIn({all[10 * i]->id()});
    });
    game.press("stickersButton");
    game.press("favoritesButton");  // opens the filter bar
    game.press("ownedButton");
    game.wait(1);
    EXPECT_TRUE(game.waitFor("sticker_balloons/stickerButton", 1));
    EXPECT_FALSE(game.shows("pageNumber") || game.waitFor("sticker_nubbley/stickerButton", 0.1));
    turnThePage(game);
    game.press("favoriteButton");
    EXPECT_TRUE(sticker("nubbley").isFavourite());
}

TEST(AlbumOnScreen, the_filter_for_new_ones_finds_those_of_the_holo_side_too) {
    test::Player game;
    test::toTheAlbums(game, [] {
        for (const char* waiting : {"cake", "kite", "lemon-H"}) sticker(waiting).awardSticker();
    });
    game.press("stickersButton");
    game.press("newButton");
    EXPECT_TRUE(game.waitFor("sticker_cake/stickerButton", 1));
    game.press("holoButton");
    game.wait(1);
    EXPECT_FALSE(game.shows("sticker_cake/stickerButton"));
    game.press("sticker_lemon/stickerButton");
    EXPECT_TRUE(sticker("lemon-H").isPlaced());
}

TEST(AlbumOnScreen, a_holo_can_be_bought_and_stuck_in_under_a_filter_with_gems_bought_on_the_way) {
    test::Player game;
    test::toTheAlbums(game, [] { test::stickIn({"sticker_nubbley", "sticker_nubbley", "sticker_nubbley"}); });
    Singleton::user().addCurrency(200, "coins", User::Source::Earned);
    game.press("stickersButton");
    game.press("favoritesButton");  // opens the filter bar
    game.press("ownedButton");
    game.press("sticker_nubbley/stickerButton");
    game.press("uraniumHud");
    game.wait(1);
    game.tap(rt::Point{477, 480});
    game.press("PurchaseCompletePopup/buybutton");
    game.wait(1);
    EXPECT_FALSE(game.shows("HoloConvertPopup/imageButtonGray"));
    game.press("HoloConvertPopup/okButton");
    game.press("StickerRewardClaimPopup/stickerButton");
    game.press("sticker_nubbley/stickerButton");
    EXPECT_TRUE(sticker("nubbley-H").isPlaced());
}

TEST(AlbumOnScreen, a_bought_pack_takes_a_tap_for_each_sticker_and_a_prize_shows_them_at_once) {
    test::Player game;
    game.toHub(30);
    Singleton::user().addCurrency(50, "coins", User::Source::Earned);
    game.press("storeTab");
    test::scrollTo(game, "stickerPackExtra_card/purchaseSingleButton");
    std::vector<std::string> reported;
    const test::Recorder ear;
    ear.probe->on(Singleton::trackingManager(), TrackingManager::RECORDED, [&](const rt::Value& event) {
        if (event["item_id"] == "stickerPackExtra") reported.push_back(event["event"].toString());
    });
    game.press("stickerPackExtra_card/purchaseSingleButton");
    EXPECT_EQ(game.coins(), 40);
    EXPECT_THAT(reported, testing::ElementsAre("GAME_ITEMBUY"));
    game.press("claimButton");
    game.tap("claimButton");  // ignored while the pack tears
    game.wait(2);
    for (const char* counter : {"1 / 4", "2 / 4", "3 / 4", "4 / 4"}) {
        EXPECT_EQ(game.textOf("counter"), counter);
        game.press("claimButton");
    }
    game.wait(1);
    EXPECT_FALSE(game.shows("claimButton"));

    DioramaRecord::setPendingRewards({rewardNamed("coins", 5)});
    RewardGeneralSystem& rewards = Singleton::rewardGeneralSystem();
    rewards.showPopup(
        rewards.claimRewards({rewardNamed("mystery_pack", 4), rewardNamed("uranium", 1)}, "test"));
    game.press("playButton");
    game.press("packButton");
    game.wait(2.5);
    EXPECT_EQ(game.the<rt::Container>("stickersLayoutGroup").numChildren(), 4);
    game.tap("packButton");
    game.wait(2);
    EXPECT_FALSE(game.shows("packButton"));
    EXPECT_EQ(DioramaRecord::pendingRewards().size(), 1u);
    EXPECT_FALSE(game.complainedOf("texture"));
}

TEST(AlbumOnScreen, of_the_last_stickers_nobody_is_sold_fewer_for_as_much) {
    test::Player game;
    game.toHub(30);
    StickerManager& album = Singleton::stickerManager();
    for (StickerDef* each : album.getStickersDefs())
        while (!each->capReached() && album.stickersLeftFor("stickerPackExtra") > 5) each->awardSticker();
    game.press("storeTab");
    test::scrollTo(game, "stickerPackExtra_card/purchaseSingleButton");
    EXPECT_EQ(game.textOf("stickerPackExtra_card/packSingleText"), "5 inside");
    EXPECT_EQ(game.textOf("stickerPackExtra_card/priceSingle"), "100");
    EXPECT_FALSE(game.shows("stickerPackExtra_card/purchaseMultipleButton"));
}

TEST(AlbumOnScreen, a_pack_keeps_its_pictures_while_home_loads_again_beneath_it) {
    test::Player game;
    game.toHub(30);
    test::signIn(game);
    if (game.waitToSee("FacebookLivesPopup", 10)) game.press("FacebookLivesPopup/exitButton");
    Singleton::user().addCurrency(50, "coins", User::Source::Earned);
    game.press("storeTab");
    test::scrollTo(game, "stickerPackExtra_card/purchaseSingleButton");
    game.press("stickerPackExtra_card/purchaseSingleButton");
    game.press("claimButton");
    game.wait(3);
    test::Recorder arrival(NotificationType::MAP_READY);
    Singleton::gs().send(GS::STATE_CHANGE);  // a change from the player's other phone
    EXPECT_TRUE(game.waitUntil([&] { return !arrival.heard.empty(); }));
    for (int sticker = 2; sticker <= 4; ++sticker) game.press("claimButton");
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

TEST(AlbumOnScreen, a_finished_diorama_zooms_and_the_album_reopens_whole) {
    test::Player game;
    game.toHub(30);
    test::diorama::progressTo(2, 3);
    test::toTheAlbums(game);
    game.press("dioramasButton");
    game.wait(1);
    EXPECT_TRUE(game.shows("newLabel") && game.shows("completedTime") && game.shows("di_pier_kite"));
    game.press("snapshot_1/actionBtn");
    game.wait(1.5);
    EXPECT_GE(game.find("snapshot_1/dioramaMask")->globalBounds().height, 1136);
    EXPECT_FALSE(game.shows("newLabel") || game.shows("backButton"));
    game.tap({320, 500});
    game.wait(1.5);
    EXPECT_LT(game.find("snapshot_1/dioramaMask")->globalBounds().height, 900);
    EXPECT_TRUE(game.shows("backButton"));
    game.press("snapshot_1/actionBtn");
    game.wait(1.5);

    game.press(rt::Key::Back);
    EXPECT_TRUE(game.waitFor("backButton")) << "one step back leads to the snapshots";
    game.press(rt::Key::Back);
    game.press("dioramasButton");
    EXPECT_TRUE(game.waitFor("backButton"));
    turnThePage(game);
    EXPECT_TRUE(isLoaded("DI_BG_2"));
    game.tap({320, 600});
    game.wait(0.5);
    EXPECT_TRUE(game.showsText("Finish this place"));
}

// For a player who has done all tutorials except those of the albums.
static void toTheFirstAlbum(test::Player& game) {
    game.toTitle();
    User& user = Singleton::user();
    user.setQuestFTUEShown(true);
    user.setStoreFTUEShown(true);
    user.setNarrativeFTUEShown(true);
    user.setOneTimeSeen("FTUE_COLLECTIONS");
    test::toTheAlbums(game);
}

TEST(AlbumOnScreen, its_tutorial_gives_a_sticker_has_it_placed_frees_the_hub_and_lets_a_full_page_wait) {
    test::Player game({.tutorials = true});
    toTheFirstAlbum(game);
    test::stickIn({"sticker_lollipop", "sticker_doughnut", "sticker_cupcake", "sticker_jelly",
                   "sticker_ice_cream", "sticker_macarons", "sticker_pancakes", "sticker_cake"});
    const auto goOnAfter = [&](const char* words) {
        ASSERT_TRUE(game.waitUntil([&] { return game.showsText(words); })) << words;
        game.press("containerButton");
    };
    game.press("stickersButton");
    goOnAfter("Gaps in your album");
    game.press("packButton");
    game.wait(2.5);
    game.tap("packButton");
    ASSERT_TRUE(game.waitUntil([&] { return game.showsText("Tap the outline"); }));
    game.press("sticker_nubbley/stickerButton");
    EXPECT_EQ(game.coins(), 90);
    goOnAfter("Sort your stickers");
    game.wait(1);
    EXPECT_FALSE(Singleton::tutorialManager().active());
    game.press("RewardPopup/playButton");
    EXPECT_EQ(game.coins(), 190);
    game.wait(1);

    game.press("helpButton");
    game.press("okButton");
    game.press("okButton");
    game.wait(2);
    EXPECT_FALSE(Singleton::tutorialManager().active());
    game.press(rt::Key::Back);
    EXPECT_TRUE(game.waitFor("stickersButton"));
}

TEST(AlbumOnScreen, no_race_comes_over_its_tutorial_which_stays_behind_when_a_level_begins) {
    test::Player game({.tutorials = true});
    toTheFirstAlbum(game);
    test::openTheRegatta();
    test::loadTheRegatta();
    game.press("dioramaTab");
    game.wait(0.8);
    game.press("collectionsTab");  // before home opens its popups
    game.press("stickersButton");
    ASSERT_TRUE(game.waitUntil([&] { return game.showsText("Gaps in your album"); }));
    EXPECT_FALSE(game.waitToSee("race_event_intro_popup", 5));
    game.press("containerButton");
    game.press("packButton");
    game.wait(2.5);
    game.tap("packButton");
    ASSERT_TRUE(game.waitUntil([&] { return game.showsText("Tap the outline"); }));

    RaceEventPersistence::getInstance().setIntroSeen(true);
    test::beginARound();
    game.runtime().enterBackground();
    game.runtime().enterForeground();
    test::Player::phone().openUrl("hollowmere://Hollowmere?action=openEvent&event=RE");
    game.press("race_event_main_popoup/playButton");
    game.press("PregameRevampPopup/button_next");
    game.press("_continue");  // closes the card about the level's boss
    game.waitForTheBoard();
    EXPECT_FALSE(Singleton::tutorialManager().started() || game.shows("tutorial_overlay"));
    game.swipeOnce();
}

}  // namespace
