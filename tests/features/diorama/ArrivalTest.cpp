#include "AtHome.h"
#include "features/diorama/timed/DioramaManager.h"
#include "features/diorama/tutorial/DioramaTutorialStep.h"
#include "features/promotions/DeepLink.h"
#include "runtime/touch/Input.h"
#include "services/assets/AssetManager.h"
#include "services/bus/DioramaNotifications.h"
#include "services/bus/NotificationType.h"
#include "ui/popups/FLPopUpManager.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace NotificationType;
using namespace test::diorama;
using test::Player;

std::size_t stickersOwned() {
    return DioramaRecord::get("stickers").size();
}

void waitForOrlo(Player& game) {
    ASSERT_TRUE(game.waitUntil([] {
        const auto* step = dynamic_cast<DioramaTutorialStep*>(FLPopUpManager::getCurrentPopUp());
        return step && step->ready();
    })) << game.tree();
}

void listenToOrlo(Player& game, int pages) {
    for (int page = 0; page < pages; ++page) {
        waitForOrlo(game);
        game.tap(rt::Point{320, 320});
    }
}

// Closes whatever comes, until home has been left in peace for a while.
void settle(Player& game) {
    for (int turn = 0, quiet = 0; turn < 200 && quiet < 12; ++turn, game.wait(0.5)) {
        BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
        quiet = popup ? 0 : quiet + 1;
        if (popup) popup->onExit();
    }
    EXPECT_TRUE(game.waitFor("nextLevelButton", 0)) << game.tree();
    EXPECT_FALSE(game.runtime().input().locked());
}

TEST(Arrival, a_new_player_is_led_to_the_first_sticker_and_into_level_2) {
    Player game({.homeTutorial = true});
    game.pressPlay();
    game.waitForTheBoard();
    game.command("autoplay");
    ASSERT_TRUE(game.waitToSee("PostGameRevampPopup"));
    game.press("PostGameRevampPopup/buttonMap");

    listenToOrlo(game, 3);
    game.wait(2);
    waitForOrlo(game);
    game.tap(rt::Point{320, 320});
    game.press(rt::Key::Back);
    game.press("_claimButton_highlighted");
    game.press("DioramaStickerRewardPopup/claimButton");
    listenToOrlo(game, 3);
    EXPECT_EQ(stars(), 0);
    EXPECT_TRUE(game.shows("di_pier_parasol"));
    EXPECT_TRUE(game.shows("collectingButton"));
    EXPECT_FALSE(game.shows("claimButton"));

    game.press("okButton");
    waitForOrlo(game);
    game.press("nextLevelButton");
    game.press("PregameRevampPopup/button_next");
    game.waitForTheBoard();
    EXPECT_EQ(game.textOf("levelText"), "Level 2");
    EXPECT_EQ(DioramaRecord::get("currentTutorialStep").toString(), "tutorialNpP1S8");
}

TEST(Arrival, a_player_with_stickers_is_told_what_has_changed) {
    Player game({.homeTutorial = true});
    game.toTitle();
    progressTo(1, 2, 3);
    game.toHub(9);
    listenToOrlo(game, 7);
    game.press("okButton");
    waitForOrlo(game);
    game.press("_claimButton_highlighted");
    game.press("DioramaStickerRewardPopup/claimButton");
    settle(game);
    EXPECT_EQ(stickersOwned(), 3u);
    EXPECT_EQ(DioramaRecord::get("userType").toString(), "migrated");
}

TEST(Arrival, a_tutorial_that_is_closed_by_force_gives_the_button_back) {
    Player game({.homeTutorial = true});
    game.toTitle();
    setStars(3);
    game.toHub();
    listenToOrlo(game, 3);
    ASSERT_TRUE(game.waitFor("_claimButton_highlighted"));
    settle(game);
    game.press("claimButton");
    EXPECT_TRUE(game.waitToSee("DioramaStickerRewardPopup", 2));
}

TEST(Arrival, the_stars_of_a_win_are_counted_as_they_land) {
    Player game;
    arriveAt(game, 2, 0, 5);
    Singleton::user().showWinAnimation = true;
    Singleton::user().lastLevelEarnedStars = 3;
    test::Recorder ear(STAR_ANIMATION_COMPLETE, DIORAMA_SCREEN_FLOW_ENDED);
    comeHomeAgain(game);
    game.wait(3);
    EXPECT_EQ(game.textOf("amountText"), "2 / 6");
    EXPECT_FALSE(game.waitFor("nextLevelButton", 0));
    game.wait(1.3);
    EXPECT_EQ(game.textOf("amountText"), "5 / 6");
    settle(game);
    EXPECT_THAT(ear.heard, testing::ElementsAre("starAnimationComplete", "starAnimationComplete",
                                                "starAnimationComplete", "dioramaScreenFlowEnded"));
}

TEST(Arrival, the_tenth_sticker_completes_the_pier_and_the_orchard_opens) {
    Player game;
    arriveAt(game, 1, 9, 8);
    settle(game);
    game.press("claimButton");
    game.press("DioramaStickerRewardPopup/claimButton");
    ASSERT_TRUE(game.waitUntil([&game] { return game.showsText("Scene complete!"); }));
    EXPECT_EQ(Player::coins(), 90);
    settle(game);
    EXPECT_EQ(Player::coins(), 190);
    EXPECT_EQ(game.textOf("amountText"), "2 / 6");
    EXPECT_TRUE(game.shows("bibbo"));
    EXPECT_FALSE(Singleton::assetManager().hasTexture("DI_BG_1"));
    EXPECT_FALSE(Singleton::assetManager().hasTexture("di_pier_kite"));
}

TEST(Arrival, after_the_last_scene_stars_open_the_chest) {
    Player game;
    arriveAt(game, 6, 10, 47);
    settle(game);
    for (int chest = 0; chest < 2; ++chest) {
        game.press("ChestProgressionButton/claimButton");
        game.press("DioramaChestRewardPopup/claimButton");
        settle(game);
    }
    EXPECT_EQ(game.textOf("amountText"), "7 / 20");
}

// The last sticker is claimed in the second before the arrival begins, and something comes in between.
TEST(Arrival, no_interruption_takes_stars_without_a_sticker_or_pays_a_scene_twice) {
    const std::function<void(Player&)> interruptions[] = {[](Player& game) {
                                                              game.restart();
                                                              game.toHub(24);
                                                          },
                                                          [](Player& game) {
                                                              game.resize(1400, 800);
                                                              game.press(rt::Key::Back);
                                                          },
                                                          [](Player&) {
                                                              FLPopUpManager::clearQueue();
                                                              test::bus().send(FORCE_CLOSE_POPUPS);
                                                          }};
    for (std::size_t kind = 0; kind < std::size(interruptions); ++kind) {
        for (const double moment : {1.5, 2.6, 4.6, 7.0}) {
            SCOPED_TRACE(std::to_string(kind) + " at " + std::to_string(moment));
            Player game;
            game.toHub(5);
            progressTo(1, 9, 8);
            comeHomeAgain(game);
            game.press("claimButton");
            game.wait(std::min(moment, 2.0));
            if (moment > 2) game.tap("DioramaStickerRewardPopup/claimButton");
            game.wait(std::max(moment - 2, 0.0));
            interruptions[kind](game);
            settle(game);
            EXPECT_EQ(stickersOwned(), 10u);
            EXPECT_EQ(stars(), 2);
            EXPECT_EQ(Player::coins(), 190);
            EXPECT_EQ(DioramaRecord::get("currentDiorama").toInt(), 2);
        }
    }
}

TEST(Arrival, the_link_that_opened_the_game_is_used_up) {
    Player game;
    game.launchOptions().url = "hollowmere://Hollowmere?action=openEvent&event=TVT";
    game.restart();
    game.toHub(5);
    EXPECT_TRUE(DeepLinkCommand::getInstance().shouldProcess());
    settle(game);
    EXPECT_FALSE(DeepLinkCommand::getInstance().shouldProcess());
}

TEST(Arrival, a_scene_without_its_pictures_offers_the_chest_and_is_not_completed) {
    Player game(
        {.documents = {{"StickersConfig", rt::parseJson(R"({"stickers": {"di_pier_kite": "lost"}})")}}});
    arriveAt(game, 1, 10, 7);
    settle(game);
    EXPECT_EQ(game.textOf("amountText"), "7 / 20");
    EXPECT_FALSE(game.shows("di_pier_parasol"));
    EXPECT_EQ(Player::coins(), 90);
}

test::GameOptions timedForm(bool introduction = false) {
    return {.documents = {{"FeaturesConfig", rt::parseJson(TIMED_FORM)}}, .homeTutorial = introduction};
}

TEST(TimedArrival, stars_buy_a_pack_and_its_last_sticker_brings_the_next_scene) {
    Player game(timedForm());
    game.toTitle();
    DioramaManager& manager = Singleton::dioramaManager();
    std::vector<std::string> stickers = manager.currentDiorama()->stickers;
    stickers.pop_back();
    manager.unlockStickers(stickers);
    manager.setCurrentDioramaId(1);
    Singleton::user().addCurrency(5, "stars", User::Source::Earned);
    game.toHub(5);

    game.press("packButton");
    game.wait(2);
    EXPECT_EQ(stars(), 1);
    game.press("packButton");
    ASSERT_TRUE(game.waitUntil([&game] { return game.showsText("Scene complete!"); }));
    EXPECT_TRUE(game.shows("di_pier_balloon"));
    settle(game);
    EXPECT_EQ(manager.currentDioramaId(), 2);
    EXPECT_EQ(Player::coins(), 190);
    EXPECT_EQ(game.textOf("amountText"), "1/6");
}

TEST(TimedArrival, a_scene_whose_time_is_up_makes_way) {
    Player game(timedForm());
    game.toTitle();
    DioramaManager& manager = Singleton::dioramaManager();
    manager.setCurrentDioramaId(4);
    manager.currentDiorama()->startTimer();
    manager.currentDiorama()->changeActiveTime(15'000);
    game.toHub(5);
    settle(game);
    EXPECT_EQ(manager.currentDioramaId(), 4);
    game.wait(15);
    settle(game);
    EXPECT_EQ(manager.currentDioramaId(), 5);
    EXPECT_GT(manager.currentDiorama()->startTime, 0);
    EXPECT_EQ(Player::coins(), 90);
}

TEST(TimedArrival, the_tour_ends_at_the_level_s_button) {
    Player game(timedForm(true));
    game.toHub(5);
    for (int page = 0; page < 11; ++page) game.press("buttonNext");
    game.press("nextLevelButton");
    EXPECT_TRUE(game.waitFor("PregameRevampPopup/button_next"));
    EXPECT_TRUE(Singleton::user().dioramaTutorialShown());
    EXPECT_TRUE(game.shows("bottomHudAlbum"));
}

}  // namespace
