// The level screen, between a level's start and its result.
#include "board/session/GameController.h"
#include "data/formats/Json.h"
#include "features/level/screen/GameMainScreen.h"
#include "features/level/tuning/DTSClient.h"
#include "runtime/text/TextField.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/StoreNotifications.h"
#include "services/device/CrashUploader.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Campaign.h"
#include "support/Player.h"
#include "ui/cast/customers/CustomerView.h"

#include <gmock/gmock.h>

using namespace game;
using namespace NotificationType;
using rt::Value;

namespace {

using test::bus;

struct Player : test::Player {
    using test::Player::Player;

    static bool hasWon() { return board().matchManager().complete(); }
    std::string customerPlays() { return the<CustomerView>("customer_1").armature()->lastStateName().text(); }
};

// A path of six steps along the bottom row, with gems among the fruit.
LevelDef pathLevel() {
    enum { FRUIT, GEM, WALKER, END, TRACK };
    Value level =
        rt::parseJson(R"({"numericId": 3, "mode": "path", "width": 7, "height": 6, "scores": [1, 2, 3],
        "colors": {"red": 1, "green": 1, "blue": 1, "yellow": 1}, "limit": [{"type": "move", "value": 99}],
        "goals": [{"object_type": "path_end", "value": 1, "armature": "bibbo_path", "path_movement": "path_gems"}],
        "spawn_table": [{"type": "path_gems", "color": "red", "percent": 0.15}],
        "object_db": [{"type": "match_object", "color": "any"}, {"type": "path_gems", "color": "red"},
                      {"type": "path_character"}, {"type": "path_end"}, {"type": "path_chase", "data": "right"}]})");
    for (int x = 0; x < 7; ++x) {
        const std::string column = std::to_string(x).append("_");
        level.set({"layers", "2", column + "0"}, int(TRACK));
        for (int y = 0; y < 6; ++y)
            level.set({"objects", column + std::to_string(y)}, int((x + y) % 4 ? FRUIT : GEM));
    }
    return readLevel(level.set({"objects", "0_0"}, int(WALKER)).set({"objects", "6_0"}, int(END)));
}

TEST(LevelScreen, a_loss_shows_sad_customers_who_leave_in_plain_sight) {
    Player player;
    player.toHub(3);
    BootstrapConfig::getLevelDictionary().find(3)->setMoves(1);
    player.toLevel(3);
    player.command("autoplay");
    ASSERT_TRUE(player.waitUntil([&] { return player.showsText("Out of moves!"); }));
    EXPECT_EQ(player.the<rt::TextField>("movesLeft").format().color, 0xff0000u);

    player.giveUp();
    ASSERT_TRUE(player.waitToSee("LevelEndSlider"));
    player.wait(1);
    EXPECT_EQ(player.customerPlays(), "lose_exit");
    const rt::DisplayObject* overlay = player.find("overlay");
    EXPECT_TRUE(!overlay || overlay->alpha() == 0);
    EXPECT_TRUE(player.waitToSee("RetryRevampPopup", 3));
}

TEST(LevelScreen, the_dance_follows_soon_after_the_last_piece) {
    for (const std::uint64_t seed : {1, 2, 3}) {
        Player player({.ground = {.seed = seed}});
        player.toLevel(1);
        player.command("autoplay");
        ASSERT_TRUE(player.waitToSee("customer_1"));
        ASSERT_TRUE(player.waitUntil([&] { return player.the<CustomerView>("customer_1").isComplete(); },
                                     Player::A_LONG_LEVEL));
        EXPECT_TRUE(player.waitToSee("fanfare", 3.6)) << "seed " << seed;
    }
}

TEST(LevelScreen, the_customer_of_a_path_stays_until_its_end_however_many_gems_come) {
    Player player;
    player.toHub(3);
    bus().send(START_GAME, {pathLevel()});
    ASSERT_TRUE(player.waitToSee("customer_1"));
    const auto generatorPlays = [&](rt::Name state) {
        return player.waitUntil(
            [&] { return player.the<rt::Armature>("pathGenerator").lastStateName() == state; },
            Player::A_LONG_LEVEL);
    };
    player.command("autoplay");
    ASSERT_TRUE(generatorPlays("collect"));
    ASSERT_TRUE(generatorPlays("win"));
    EXPECT_TRUE(Player::hasWon());
    EXPECT_TRUE(player.waitToSee("PostGameRevampPopup"));
}

TEST(LevelScreen, without_the_first_try_win_the_score_fills_the_meter_and_gets_a_banner) {
    Player player({.documents = {{"FirstTryWinConfig", Value::object({{"enabled", false}})}}});
    player.toLevel(1);
    player.waitForTheBoard();
    EXPECT_TRUE(player.shows("progressContainer"));
    EXPECT_FALSE(player.shows("starFilled1"));

    player.command("autoplay");
    ASSERT_TRUE(player.waitToSee("LevelEndSlider"));
    EXPECT_FALSE(player.shows("skipButton"));
    EXPECT_TRUE(player.shows("starFilled1"));
    EXPECT_GT(player.find("fillBar")->width(), 50);
    EXPECT_NEAR(player.find("score_slideout_text")->globalBounds().center().x, 320, 4);
    player.wait(1);
    EXPECT_THAT(player.textOf("score_slideout_text"),
                testing::EndsWith(std::to_string(Player::board().score())));
}

TEST(LevelScreen, the_tuning_service_sets_the_moves_until_the_board_starts) {
    struct Case {
        int answer;
        bool late;
        const char* moves;
    };
    for (const auto& [answer, late, moves] :
         {Case{25, false, "25"}, {17, false, "17"}, {0, false, "20"}, {9, true, "20"}}) {
        Player player;
        player.toHub(1);
        BootstrapConfig::getLevelDictionary().find(1)->setMoves(20);
        player.toLevel(1);
        if (late) player.waitForTheBoard();
        bus().send(DTS_RESPONSE_RECEIVED, DTSValuesVO{.moveCountInt = answer});
        player.waitForTheBoard();
        EXPECT_EQ(player.textOf("movesLeft"), moves) << answer;
        EXPECT_EQ(BootstrapConfig::getLevelDictionary().find(1)->moves(), 20);
    }
}

TEST(LevelScreen, a_win_waits_while_the_board_is_paused) {
    Player player;
    player.toLevel(2);
    player.waitForTheBoard();
    Player::board().matchManager().forceWin();
    ASSERT_TRUE(player.waitToSee("LevelEndSlider"));
    Player::board().paused = true;
    EXPECT_FALSE(player.waitToSee("PostGameRevampPopup", 6));
    Player::board().paused = false;
    EXPECT_TRUE(player.waitToSee("PostGameRevampPopup", 1));
}

TEST(LevelScreen, a_result_that_the_rules_do_not_know_is_passed_over) {
    Player player;
    player.toLevel(2);
    player.waitForTheBoard();
    bus().send(COMPLETE_GAME, {.levelId = 2});
    EXPECT_TRUE(Player::board().interactable());
    EXPECT_FALSE(player.waitToSee("PostGameRevampPopup", 2));

    Player::board().matchManager().forceWin();
    bus().send(FAIL_GAME);
    EXPECT_TRUE(player.waitToSee("PostGameRevampPopup", 10));
}

TEST(LevelScreen, a_board_without_a_move_says_so_for_as_long_as_it_is_shaken) {
    Player player;
    player.toLevel(3);
    player.waitForTheBoard();
    Player::board().noMoves();
    player.wait(3);
    EXPECT_TRUE(player.shows("CalloutText"));
    player.waitForTheBoard();
    player.wait(1.2);
    EXPECT_FALSE(player.shows("CalloutText"));
}

TEST(LevelScreen, moves_that_are_given_back_show_and_the_number_comes_to_rest) {
    Player player;
    player.toLevel(3);
    player.waitForTheBoard();
    MatchManager& match = Player::board().matchManager();
    const int moves = match.moveLeft();
    const float scale = player.find("movesLeft")->scaleX();
    match.setMove(-2);
    player.wait(0.1);
    EXPECT_GT(player.find("movesLeft")->scaleX(), scale);
    player.wait(1);
    EXPECT_EQ(player.textOf("movesLeft"), std::to_string(moves + 2));
    EXPECT_FLOAT_EQ(player.find("movesLeft")->scaleX(), scale);
}

TEST(LevelScreen, a_broken_promise_in_play_is_reported_and_the_level_goes_on) {
    Player player;
    player.expectUncaughtErrors();
    player.toLevel(1);
    player.waitForTheBoard();
    const auto careless = rt::make<test::Probe>();
    careless->after(0, [] { rt::broken("No such piece", "melon"); });
    rt::onBrokenPromise(rt::BrokenPromisePolicy::Throw);
    player.wait(0.1);
    rt::onBrokenPromise(rt::BrokenPromisePolicy::Abort);
    EXPECT_THAT(Singleton::crashUploader().lastError(), testing::HasSubstr("No such piece: melon"));
    player.command("autoplay");
    EXPECT_TRUE(player.waitUntil(Player::hasWon, Player::A_LONG_LEVEL));
}

TEST(LevelStart, requests_wait_for_a_campaign_and_open_one_popup) {
    Player player;
    player.toHub(3);
    test::showCampaign();
    bus().send(REQUEST_START_GAME);
    bus().send(REQUEST_START_GAME);
    EXPECT_FALSE(player.waitToSee("PregameRevampPopup", 2));

    Singleton::crmManager().forceClose();
    ASSERT_TRUE(player.waitToSee("PregameRevampPopup", 2));
    player.wait(1);
    player.press(rt::Key::Back);
    player.wait(2);
    EXPECT_FALSE(player.shows("PregameRevampPopup"));
}

}  // namespace
