// Covers BasePlayLevelPopup, HighScoreList and HardLevelWheel.
#include "Rounds.h"
#include "features/level/boosters/ChosenBoosters.h"
#include "features/level/popups/classic/LevelCompletedBasicPopup.h"
#include "features/level/popups/classic/LevelFailedBasePopup.h"
#include "features/level/popups/classic/RegularPlayLevelPopup.h"
#include "features/level/popups/wheels/BonusMultSpinner.h"
#include "features/level/popups/wheels/HardLevelSpinner.h"
#include "services/ServicesManager.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "support/Adverts.h"
#include "support/SignIn.h"
#include "support/TestServer.h"
#include "ui/popups/FLPopUpManager.h"

using namespace game;
using namespace test;
using rt::parseJson;

namespace {

GameOptions with(const char* document, std::string_view members) {
    return {.documents = {{document, parseJson(members)}}};
}

TEST(OlderPopups, carry_a_level_from_a_loss_over_a_win_to_home) {
    Player game(with("FirstTryWinConfig", R"({"enabled": false})"));
    game.toHub(12);
    game.press("nextLevelButton");
    game.press("RegularPlayLevelPopup/button_next");
    runOutOfMoves(game);
    ASSERT_TRUE(game.waitToSee("OOMRevampPopup"));
    EXPECT_FALSE(game.showsText("three stars"));
    game.giveUp();
    ASSERT_TRUE(game.waitToSee("GenericLevelFailedPopup", 10));
    EXPECT_TRUE(game.shows("explosion") && game.shows("heart3") && !game.shows("heart4") &&
                !game.shows("heart_slot4"));
    game.wait(2);
    EXPECT_TRUE(game.shows("heart_slot4") && !game.shows("explosion"));

    game.press("containerButtonReplay");
    game.press("RegularPlayLevelPopup/button_next");
    game.waitForTheBoard();
    Player::board().matchManager().forceWin();
    ASSERT_TRUE(game.waitToSee("LevelCompletedBasicPopup", 120));
    game.press("LevelCompletedBasicPopup/button_next");
    ASSERT_TRUE(game.waitToSee("nextLevelButton", 30));
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 13);
}

TEST(OlderPopups, tell_of_the_win_that_leads_to_the_first_level_whose_tries_count) {
    Player game(with("FirstTryWinConfig", R"({"minLevel": 13})"));
    game.toHub(12);
    game.press("nextLevelButton");
    game.press("RegularPlayLevelPopup/button_next");
    game.waitForTheBoard();
    Player::board().matchManager().forceWin();
    EXPECT_TRUE(game.waitToSee("LevelCompletedBasicPopup", 120))
        << "the other tells of prizes that it did not pay";
    game.press("LevelCompletedBasicPopup/button_next");
    game.press("nextLevelButton");
    EXPECT_TRUE(game.waitToSee("PregameRevampPopup", 5));
}

TEST(OlderPopups, a_first_win_shows_its_three_stars_and_the_scores_of_its_own_level) {
    Player game(with("FirstTryWinConfig", R"({"enabled": false})"));
    game.toHub(12);
    test::signIn(game);
    FLPopUpManager::closeAllPopUps();
    game.wait(1);
    game.press("nextLevelButton");
    EXPECT_TRUE(game.waitToSee("FirstTryHeaderElement"));
    game.press("RegularPlayLevelPopup/button_next");
    game.swipeOnce();
    game.waitForTheBoard();
    Player::board().matchManager().forceStarWin(2);
    ASSERT_TRUE(game.waitToSee("LevelCompletedBasicPopup", 120));
    game.wait(5);
    EXPECT_EQ(Player::board().getStars(), 3);
    EXPECT_TRUE(game.shows("burstImage") && game.shows("starFirst2")) << game.tree();
    EXPECT_EQ(game.server().requests("GetFriendsLevelDataOp").back().body["p"]["level"].toInt(), 12);
}

TEST(OlderPopups, a_first_try_is_bought_once_and_by_no_other_purchase) {
    Player game;
    game.toHub(12);
    User& user = Singleton::user();
    user.setLevelScore(12, 9000);
    user.setLevelValue("statsFirstWinAttempt", 12, 2);
    pass("features", "firstTryWin", R"({"coinsRetry": "firstTryWinRetry"})");
    setCoins(30);
    Recorder ear(NotificationType::FIRST_TRY_WIN_RESET, NotificationType::CANCEL_PREGAME);
    game.open<RegularPlayLevelPopup>(levelNumber(12));
    game.press("firstTryResetButton");
    game.press("firstTryPurchaseButton");
    EXPECT_EQ(game.coins(), 0);
    EXPECT_EQ(user.getLevelScore(12), 0);
    EXPECT_TRUE(game.shows("firstTryTextContainer") && !game.shows("firstTryResetButton"));
    game.press("button_close");
    game.wait(1);
    EXPECT_EQ(ear.heard, (std::vector<std::string>{"firstTryWinReset", "cancelPreGame"}));

    user.setLevelValue("statsFirstWinAttempt", 12, 2);
    game.open<RegularPlayLevelPopup>(levelNumber(12));
    EXPECT_FALSE(game.shows("firstTryResetButton"));
}

TEST(OlderPopups, the_header_and_the_reset_go_by_the_tries) {
    Player game;
    game.toHub(12);
    pass("features", "firstTryWin");
    const struct {
        int attempts, firstWin;
        std::string shown;
    } cases[] = {{0, 0, "header first "}, {1, 0, "header second "}, {2, 0, ""},
                 {1, 1, "header "},       {2, 2, "header reset "},  {3, 3, "reset "}};
    for (const auto& [attempts, firstWin, expected] : cases) {
        Singleton::user().setLevelValue("statsAttempts", 12, attempts);
        Singleton::user().setLevelValue("statsFirstWinAttempt", 12, firstWin);
        game.open<RegularPlayLevelPopup>(levelNumber(12));
        std::string shown;
        for (const auto& [part, word] : {std::pair{"FirstTryHeaderElement", "header "},
                                         {"firstTryTextContainer", "first "},
                                         {"secondTryTextContainer", "second "},
                                         {"firstTryResetButton", "reset "}})
            if (game.shows(part)) shown += word;
        EXPECT_EQ(shown, expected) << attempts << " " << firstWin;
        game.press("button_close");
        game.wait(1);
    }
}

TEST(OlderPopups, a_video_buys_the_first_try_only_of_a_level_far_enough_behind) {
    Player game;
    game.toHub(12);
    pass("features", "firstTryWin", R"({"coinsRetry": "firstTryWinRetry", "adRange": 3})");
    test::offerVideos("ftwReset");
    setCoins(60);
    for (const auto& [level, coinsLeft] : {std::pair{9, 60}, {10, 30}}) {
        Singleton::user().setLevelValue("statsFirstWinAttempt", level, 3);
        game.open<RegularPlayLevelPopup>(levelNumber(level));
        game.press("firstTryResetButton");
        game.press("firstTryPurchaseButton");
        game.wait(0.1);
        EXPECT_EQ(Singleton::user().getLevelValue("statsFirstWinAttempt", level), 0);
        EXPECT_EQ(game.coins(), coinsLeft);
        game.press("button_close");
        game.wait(1);
    }
}

TEST(OlderPopups, a_videos_booster_is_offered_after_a_loss_and_goes_straight_into_the_level) {
    Player game;
    game.toHub(12);
    offerVideosForBoosters(1);
    game.open<RegularPlayLevelPopup>(levelNumber(12));
    EXPECT_FALSE(game.shows("ad_button"));
    game.press("button_close");
    game.wait(1);

    Singleton::user().incrementLevelFails(12);
    Recorder ear(NotificationType::START_GAME);
    game.open<RegularPlayLevelPopup>(levelNumber(12));
    game.press("ad_button");
    game.wait(0.5);
    EXPECT_EQ(Singleton::user().getBooster(User::PREGAME_BOOSTER, "rainbow"), 1);
    game.press("RewardPopup/playButton");
    game.waitForTheBoard();
    EXPECT_EQ(ear.heard.size(), 1u);
    EXPECT_EQ(Singleton::user().getBooster(User::PREGAME_BOOSTER, "rainbow"), 0);
}

TEST(OlderPopups, nobody_plays_without_a_heart_and_the_chosen_booster_is_put_back) {
    Player game;
    game.toHub(12);
    Singleton::user().adjustBooster(User::PREGAME_BOOSTER, "rainbow", 1);
    Recorder ear(NotificationType::START_GAME, NotificationType::CANCEL_PREGAME);
    game.open<RegularPlayLevelPopup>(levelNumber(12));
    Singleton::service<ChosenBoosters>().choose("rainbow");
    Singleton::lifeManager().setNumLife(0);
    game.press("button_next");
    EXPECT_TRUE(game.waitToSee("OutOfLivesPopUp", 2));
    game.wait(1);
    EXPECT_EQ(ear.heard, std::vector<std::string>{"cancelPreGame"});
    EXPECT_FALSE(Singleton::service<ChosenBoosters>().contains("rainbow"));
}

TEST(OlderPopups, a_video_brings_the_heart_back_if_it_pays_and_the_replay_button_in_any_case) {
    Player game(with("FeaturesConfig", R"({"lifeLost": {"enabled": true, "adButtonEnabled": true}})"));
    game.toHub(12);
    test::offerVideos("LifeLostAd", R"({"chance": {"1LivesLeft": 1}})");
    Singleton::lifeManager().setNumLife(1);
    for (const bool fails : {true, false}) {
        test::videos(fails ? test::Videos::AreClosedEarly : test::Videos::AreWatched);
        game.open<GenericLevelFailedPopup>(levelNumber(12));
        game.press("adContainerButton");
        game.wait(0.1);
        EXPECT_EQ(game.hearts(), fails ? 1 : 2);
        EXPECT_TRUE(game.shows("containerButtonReplay") && !game.shows("adContainerButton"));

        Recorder ear(NotificationType::EXIT_GAME);  // closing the popup by force also leaves the level
        bus().send(NotificationType::FORCE_CLOSE_POPUPS);
        game.wait(2);
        EXPECT_EQ(ear.heard.size(), 1u);
    }
}

TEST(OlderPopups, the_hearts_that_are_shown_for_coins_are_the_hearts_given) {
    Player game(with(
        "FeaturesConfig",
        R"({"lifeLost": {"enabled": true, "coinButtonEnabled": true, "hearthAmount": 2, "hearthCost": 25}})"));
    game.toHub(12);
    setCoins(25);
    Singleton::lifeManager().setNumLife(1);
    test::offerVideos("LifeLostAd", R"({"chance": {"1LivesLeft": 0}})");
    game.open<GenericLevelFailedPopup>(levelNumber(12));
    EXPECT_FALSE(game.shows("containerButtonReplay"));
    game.press("purchaseHearthContainerButton");
    EXPECT_EQ(game.hearts(), 3);
    EXPECT_EQ(game.coins(), 0);
    EXPECT_TRUE(game.shows("containerButtonReplay") && game.shows("heart2"));
}

TEST(OlderPopups, the_high_scores_stop_at_the_eleventh_and_skip_the_nameless) {
    Player game;
    game.toHub(12);
    rt::Value friends = rt::Value::array();
    for (int i = 1; i <= 11; ++i)  // number 11 is not a friend, so has no name
        friends.add(rt::Value::object({{"i", std::to_string(70'000 + i)}}).set({"s", "12"}, i * 100));
    game.server().lie("GetFriendsMapDataOp", [friends](rt::Value reply) {
        return reply.set({"r", "r", "f"}, friends);
    });
    test::signIn(game);
    game.press("FacebookLivesPopup/exitButton");  // this popup opens by itself after signing in
    game.wait(1);
    game.open<LevelCompletedBasicPopup>(LevelResult{levelNumber(12), 1150, 1});
    EXPECT_EQ(game.textOf("inviteItem_3/friend_name"), "Tockwin");
    EXPECT_TRUE(game.shows("inviteItem_1") && game.shows("inviteItem_11"));
    EXPECT_FALSE(game.shows("inviteItem_2") || game.shows("inviteItem_12"));
}

TEST(Wheels, a_hard_level_won_at_once_pays_as_its_wheel_starts_and_stops_on_that_prize) {
    Player game(with("LootConfig", R"({"definitions": {"goal_in_one_hard1": {"loot": {
        "loot_0": {"reward_type": "rainbow", "quantity": 1, "weight": 0}, "loot_1": {"reward_type": "rainbow", "quantity": 2, "weight": 0},
        "loot_2": {"reward_type": "coins", "quantity": 77, "weight": 1}}}}})"));
    game.toHub(20);
    game.toLevel(20);
    game.waitForTheBoard();
    Player::board().matchManager().forceWin();
    ASSERT_TRUE(game.waitToSee("HardLevelSpinner", 120));
    const int coins = game.coins();
    game.press("spinButton");
    EXPECT_EQ(game.coins(), coins + 77);
    game.wait(6);
    EXPECT_NEAR(game.find("wheel")->rotation(), -1.14, 1e-3);
    game.press("RewardPopup/playButton");
    EXPECT_TRUE(game.waitToSee("PostGameRevampPopup", 5));
    EXPECT_EQ(game.coins(), coins + 77);
}

TEST(Wheels, the_prize_outlives_a_game_that_is_closed_while_the_wheel_turns) {
    Player game(with("LootConfig", R"({"definitions": {"goal_in_one_hard1": {"loot": {
        "loot_0": {"reward_type": "coins", "quantity": 77, "weight": 1}}}}})"));
    game.toHub(20);
    const int coins = game.coins();
    game.open<HardLevelSpinner>("goal_in_one_hard1", LevelResult{levelNumber(20)});
    game.press("spinButton");
    game.wait(0.2);
    game.restart();
    game.pressPlay();
    EXPECT_EQ(game.coins(), coins + 77);
}

TEST(Wheels, a_hard_level_won_at_the_second_try_has_none) {
    Player game;
    game.toHub(20);
    Singleton::user().setLevelValue("statsAttempts", 20, 1);
    game.toLevel(20);
    game.waitForTheBoard();
    Player::board().matchManager().forceWin();
    EXPECT_TRUE(game.waitToSee("PostGameRevampPopup", 120));
}

TEST(Wheels, another_spin_costs_its_price_and_is_offered_again) {
    Player game(with("FeaturesConfig", R"({"hard_level_premium_spin_enabled": true})"));
    game.toHub(20);
    setCoins(39);
    Recorder ear(NotificationType::STORE_BUY);
    game.open<HardLevelSpinner>("no such table", LevelResult{levelNumber(20)}, HardLevelSpinner::Spin::Again);
    EXPECT_FALSE(game.shows("spinButton"));
    game.press("reSpinButton");
    game.wait(1);
    game.press(rt::Key::Back);  // closes the store
    game.wait(8);
    ASSERT_FALSE(game.shows("RewardPopup"));

    setCoins(40);
    game.press("reSpinButton");
    EXPECT_EQ(ear.heard.size(), 1u);
    game.press("RewardPopup/playButton");
    game.press("button_no");
    EXPECT_TRUE(game.waitToSee("PostGameRevampPopup", 2));
}

TEST(OlderPopups, a_bonus_video_that_fails_leaves_the_buttons_working_and_one_that_pays_leads_on) {
    Player game(with("FeaturesConfig", R"({"post_game_video_ad_reward": true})"));
    game.toHub(12);
    test::offerVideos("PostGameBonus");
    test::videos(test::Videos::Fail);
    rt::make<LevelCompletedBasicPopup>(LevelResult{levelNumber(12), 1000, 1})->displayPopUp();
    game.press("button_ads");
    game.wait(0.1);
    test::videos(test::Videos::AreWatched);
    game.press("button_ads");
    game.press("playButton");
    EXPECT_TRUE(game.waitUntil([&] { return !game.shows("LevelCompletedBasicPopup"); }, 3));
}

TEST(Wheels, the_score_is_multiplied_for_the_next_popup_only) {
    Player game(with("FirstTryWinConfig", R"({"enabled": false})"));
    game.toHub(12);
    RoundRecord::begin(levelNumber(12));
    game.open<BonusMultSpinner>(LevelResult{levelNumber(12), 1000, 1});
    game.press("spinButton");
    const int score = Singleton::user().getLevelScore(12);
    EXPECT_TRUE(score == 1500 || score == 2000 || score == 3000) << score;
    ASSERT_TRUE(game.waitToSee("LevelCompletedBasicPopup", 12));
    EXPECT_EQ(game.textOf("text_current_score"), "Score " + std::to_string(score));
    EXPECT_EQ(BonusMultSpinner::getResetMultiplier(), 1);
}

TEST(FirstTryIntroduction, comes_once_and_before_the_levels_own_popup) {
    Player game;
    game.toHub(5);
    User& user = Singleton::user();
    user.setFeatureData("FirstTryWin", "ftuePopupWatched", false);
    for (const auto& [level, knowsHome] : {std::pair{4, true}, {5, false}}) {
        user.setCurrentLevelId(level);
        user.setDioramaTutorialShown(knowsHome);
        bus().send(NotificationType::CHECK_FTUE_POPUP);
        ASSERT_FALSE(game.waitToSee("FTUERevampPopup", 1)) << level;
    }
    user.setDioramaTutorialShown(true);
    game.press("nextLevelButton");
    game.press("FTUERevampPopup/buttonNext");
    game.press("PregameRevampPopup/exitButton");
    game.wait(1);
    game.press("nextLevelButton");
    EXPECT_TRUE(game.waitToSee("PregameRevampPopup", 2));
}

}  // namespace
