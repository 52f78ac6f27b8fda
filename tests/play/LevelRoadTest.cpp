// A level in the whole game: from the title or the hub, over the board, to the result and home again.
// Covers OwedBonus.
#include "board/session/GameController.h"
#include "features/events/EventManager.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "features/level/keepplaying/OOMRevampPopup.h"
#include "features/level/screen/GameMainScreen.h"
#include "features/quests/GenericQuestManager.h"
#include "features/rewards/RewardElement.h"
#include "features/store/PiggyBankManager.h"
#include "services/ScreenID.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/TutorialNotifications.h"
#include "services/device/phone/Phone.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "services/sound/Sounds.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Player.h"
#include "support/Race.h"
#include "support/Story.h"
#include "support/TestServer.h"
#include "ui/boardview/GameView.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"

#include <csignal>

using namespace game;
using testing::IsEmpty;

namespace {

using test::Player;
constexpr double A_LONG_LEVEL = Player::A_LONG_LEVEL;

TEST(LevelRoad, ten_levels_outlast_a_kill_in_the_middle_of_one) {
    const test::TempFolder storage;
    const auto playUntilKilled = [&] {
        Player player({.ground = {.storageFolder = storage.path()}});
        player.pressPlay();
        player.waitForTheBoard();
        player.winAndGoHome();
        player.winLevelsUpTo(5);
        player.enterFromTheHub();
        player.swipeOnce();
        std::fprintf(stderr, "%s with %d coins and %d stars",
                     testing::Test::HasFailure() ? "failed" : "playing", Player::coins(),
                     Singleton::user().totalStars());
        std::raise(SIGKILL);
    };
    std::string lastWords;
    EXPECT_EXIT(playUntilKilled(), testing::KilledBySignal(SIGKILL),
                testing::Truly([&](const std::string& said) { return !(lastWords = said).empty(); }));

    Player player(
        {.ground = {.storageFolder = storage.path(), .now = test::GroundOptions().now + 3'600'000}});
    player.pressPlay();
    player.press("GenericPopup/okButton");  // "You left in the middle of level 6."
    ASSERT_TRUE(player.waitFor("nextLevelButton"));
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 6);
    EXPECT_GT(Player::coins(), 90);
    EXPECT_THAT(lastWords,
                testing::EndsWith("playing with " + std::to_string(Player::coins()) + " coins and " +
                                  std::to_string(Singleton::user().totalStars()) + " stars"));
    player.winLevelsUpTo(10);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 11);
    EXPECT_EQ(Singleton::user().currentMapLevel(), 11) << "the map stays behind";
    EXPECT_THAT(player.complaints(), IsEmpty());
}

TEST(LevelRoad, the_second_half_of_the_world_is_played_to_its_end) {
    const rt::Value oneWorld = rt::Value::object({{"maxEmbeddedEpisode", 1}, {"maxOTAEpisodes", 1}});
    Player player({.documents = {{"GameConfig", oneWorld}}});
    player.toHub(11);
    player.winLevelsUpTo(20);
    EXPECT_TRUE(Singleton::user().isUserAtEOC());

    const int coins = Player::coins();
    player.enterFromTheHub();
    player.winAndGoHome();
    EXPECT_EQ(Player::coins(), coins) << "the last level pays again";
    EXPECT_THAT(player.complaints(), IsEmpty());
    EXPECT_THAT(Singleton::soundManager().soundsNotLoaded(), IsEmpty());
}

TEST(LevelRoad, a_win_is_kept_and_paid_once_wherever_the_celebration_is_cut_short) {
    for (const double secondsAfterTheWin : {0.1, 6.0, 40.0}) {
        Player player;
        player.pressPlay();
        player.skipHomeTutorial();
        player.command("autoplay");
        ASSERT_TRUE(player.waitUntil([] { return Player::board().matchManager().complete(); }, A_LONG_LEVEL));
        player.wait(secondsAfterTheWin);
        player.restart();
        player.pressPlay();
        ASSERT_TRUE(player.waitFor("nextLevelButton")) << secondsAfterTheWin;
        EXPECT_EQ(Singleton::user().unlockedLevelId(), 2) << secondsAfterTheWin;
        EXPECT_EQ(Singleton::user().totalStars(), 3) << secondsAfterTheWin;
        EXPECT_EQ(Player::coins(), 102) << secondsAfterTheWin;
        EXPECT_EQ(Player::hearts(), 5) << secondsAfterTheWin;
    }
}

// Everything that a win advances, except coins, stars and tokens.
std::string prizesOfAWin() {
    std::string all = "pearls " + std::to_string(Singleton::user().getCurrencyBalance("pearls")) + ", jar " +
                      std::to_string(Singleton::piggyBankManager().currentScore()) + ", boat " +
                      std::to_string(RaceEventPersistence::getInstance().getUserLevelsBeaten());
    for (const auto& quest : Singleton::questManager().getActiveQuests())
        all += ", " + quest->definition().id + " " + quest->simpleProgressText();
    for (const EventDef& event : Singleton::eventManager().getActiveEvents()) {
        const UserEventProgressVO made = event.progress();
        all += ", " + event.id + " " + std::to_string(made.currentProgress) + " " +
               std::to_string(int(made.collectionScore));
    }
    return all;
}

TEST(LevelRoad, a_kill_in_the_celebration_costs_none_of_the_wins_prizes_and_doubles_none) {
    for (const double daysAway : {0, 2}) {  // after two days, the day's quests and the special story are over
        SCOPED_TRACE(daysAway);
        Player player({.documents = {{"RaceEventLiveConfig", rt::parseJson(R"({"instances": [
            {"id": 1, "startTime": 1, "endTime": 1900000000000, "minLevel": 1, "amountOfLevels": 15}]})")}}});
        const auto beginWithTheSpecial = [&player](bool isOver = false) {
            player.toTitle();
            test::openSeasonalStory(isOver ? -1 : 1e6, -1e6);
        };
        beginWithTheSpecial();
        RaceEventPersistence::getInstance().setTutorialSeen(true);
        test::beginARound();
        player.toHub(26);
        const std::string before = prizesOfAWin();
        player.enterFromTheHub();
        player.win();
        player.wait(1);
        const int scoreAtTheWin = Singleton::user().getLevelScore(26);
        std::string seenThrough;
        int tokens = 0;
        player.kill([&] {
            player.waitToSee("PostGameRevampPopup", A_LONG_LEVEL);
            seenThrough = prizesOfAWin();
            tokens = Singleton::seasonalNarrativeManager().getSeasonalTokensAmount();
        });
        EXPECT_NE(seenThrough, before);
        EXPECT_THAT(seenThrough, testing::HasSubstr("boat 1"));
        player.runtime().time().advance(daysAway * 86'400);
        for (int start = 0; start < 3; ++start) {
            beginWithTheSpecial(start == 0 && daysAway > 0);
            player.pressPlay();
            ASSERT_TRUE(player.waitFor("nextLevelButton"));
            EXPECT_EQ(Singleton::user().unlockedLevelId(), 27);
            EXPECT_EQ(prizesOfAWin(), seenThrough) << start;
            EXPECT_GT(Singleton::user().getLevelScore(26),
                      scoreAtTheWin + 100 * EndGameBonusUtil::POINTS_PER_MOVE);
            if (start > 0) {
                const int found = Singleton::seasonalNarrativeManager().getSeasonalTokensAmount();
                EXPECT_TRUE(start == 1 ? found >= tokens : found == tokens) << found << " of " << tokens;
                tokens = found;
            }
            player.kill();
        }
    }
}

// The wins of levels 12 and 48 open the theatre and the savings jar, but bring no pearls or savings yet.
TEST(LevelRoad, the_result_lists_only_what_the_win_has_paid) {
    for (const auto& [level, currency] :
         {std::pair{12, "pearls"}, {13, "pearls"}, {48, "vessa_coins"}, {49, "vessa_coins"}}) {
        SCOPED_TRACE(level);
        Player player;
        player.toHub(level);
        player.enterFromTheHub();
        player.swipeOnce();
        player.waitForTheBoard();
        const int before = Singleton::user().getCurrencyBalance(currency);
        Player::board().matchManager().forceFanfare();
        ASSERT_TRUE(player.waitToSee("PostGameRevampPopup"));
        bool isListed = false;
        test::walk(*player.find("PostGameRevampPopup"), [&](rt::DisplayObject& part, int) {
            const auto* reward = dynamic_cast<RewardElement*>(&part);
            isListed |= reward && reward->reward().name == currency;
        });
        EXPECT_EQ(isListed, Singleton::user().getCurrencyBalance(currency) > before);
        EXPECT_EQ(isListed, level % 2 == 1);
    }
}

TEST(LevelRoad, a_board_that_no_shuffle_can_save_is_lost_and_may_be_tried_again) {
    Player player;
    player.toHub(3);
    player.enterFromTheHub();
    player.swipeOnce();
    player.waitForTheBoard();
    Player::board().bus().send(&BoardListener::onShuffleFail);
    player.press("replayButton");
    player.press("PregameRevampPopup/button_next");
    player.swipeOnce();
    EXPECT_EQ(Player::hearts(), 3);
    EXPECT_EQ(Singleton::user().getLevelFails(3), 1);
    EXPECT_THAT(player.complaints(), IsEmpty());
}

TEST(LevelRoad, a_replay_that_is_asked_for_passes_the_popup_and_starts_afresh) {
    Player player;
    player.toHub(3);
    player.enterFromTheHub();
    const int moves = Player::board().matchManager().moveLeft();
    player.swipeOnce();
    bus().send(NotificationType::REPLAY_GAME);
    player.press("PregameRevampPopup/button_next");
    player.wait(1);
    player.waitForTheBoard();
    EXPECT_EQ(Player::board().matchManager().moveLeft(), moves);
    EXPECT_THAT(player.complaints(), IsEmpty());
}

TEST(LevelRoad, a_win_on_an_events_map_is_noted_there_and_unlocks_nothing_at_home) {
    Player player;
    player.toHub(3);
    Singleton::eventManager().activate("picnic");
    Singleton::sessionFlags().minimapCurrentFlow = "picnic";
    player.press("nextLevelButton");
    player.press("MiniMapEventPlayLevelPopup/button_next");
    player.waitForTheBoard();
    player.command("autoplay");
    ASSERT_TRUE(player.waitUntil([&] { return player.shows("LevelCompletedBasePopup"); }, A_LONG_LEVEL));
    EXPECT_TRUE(UserEventProgressVO::of("picnic").lastLevelWon);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 3);
}

TEST(LevelRoad, a_tap_skips_the_celebration) {
    Player player;
    player.pressPlay();
    player.skipHomeTutorial();
    player.command("autoplay");
    ASSERT_TRUE(player.waitFor("skipButton", A_LONG_LEVEL));
    player.tap(rt::Point{20, 700});
    EXPECT_TRUE(player.waitUntil([&] { return player.shows("LevelEndSlider"); }, 0.5));
    player.press("PostGameRevampPopup/buttonMap");
    EXPECT_TRUE(player.waitFor("nextLevelButton"));
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 2);
}

TEST(LevelRoad, each_loss_costs_a_heart_and_the_last_leads_home) {
    Player player;
    player.enterWithOneMove(20);
    for (int left = 4; left >= 0; --left) {
        EXPECT_EQ(player.textOf("movesLeft"), "1");
        player.swipeOnce();
        ASSERT_TRUE(player.waitUntil([&] { return player.showsText("Out of moves!"); }));
        player.giveUp();
        player.press("replayButton");
        EXPECT_EQ(Player::hearts(), left);
        if (left > 0) player.press("PregameRevampPopup/button_next");
        if (left > 0) player.waitForTheBoard();
    }
    player.press("OutOfLivesPopUp/button_close");
    EXPECT_EQ(player.screen(), ScreenID::MAIN_MAP_SCREEN);
    player.wait(4);
    EXPECT_FALSE(player.shows("OutOfLivesPopUp")) << "once is enough";
    EXPECT_EQ(Singleton::user().getLevelValue("statsFails", 20), 5);
    EXPECT_THAT(player.complaints(), IsEmpty());
}

// Closes popups without opening what should follow, as a fault in their code would.
TEST(LevelRoad, a_popup_that_is_lost_over_a_board_without_moves_costs_nobody_his_way_on) {
    Player player;
    const auto lose = [&player](std::string_view popup) {
        ASSERT_TRUE(player.waitToSee(popup)) << player.tree();
        player.wait(1);
        FLPopUpManager::getCurrentPopUp()->closePopUp();
    };
    player.enterWithOneMove(20);
    Singleton::user().addCurrency(500, "coins", User::Source::Earned);
    player.swipeOnce();
    lose("OOMRevampPopup");
    player.press("OOMRevampPopup/playButton");  // the offer has appeared again
    player.wait(20);
    EXPECT_TRUE(Player::board().interactable() && !FLPopUpManager::getCurrentPopUp());

    Player::board().matchManager().forceLose();
    player.giveUp();
    lose("RetryRevampPopup");
    player.phone().ask({.kind = "advert", .choices = {"close"}}, [](const Answer&) {});
    player.wait(20);
    EXPECT_EQ(player.screen(), ScreenID::GAME_MAIN_SCREEN);  // during an advert, the game waits
    player.press("PhoneSheet/close");
    EXPECT_TRUE(player.waitFor("nextLevelButton")) << player.tree();
}

TEST(LevelRoad, the_offer_of_more_moves_counts_the_tiles_that_a_rival_takes_after_the_last_one) {
    Player player;
    player.toHub(30);
    LevelDef& level = *BootstrapConfig::getLevelDictionary().find(30);
    level.setMoves(4);
    level.movesToTrigger = 1;
    player.enterFromTheHub();
    player.wait(5);  // until "Ready?" and "Fight!" have been shown
    for (int move = 0; move < 4; ++move) {
        player.waitForTheBoard();
        player.swipeOnce();
    }
    const auto tilesLeft = [] {
        return Singleton::gameController().objectiveManager()->goalDetails()["tilesLeft"];
    };
    const int before = tilesLeft();
    player.open<OOMRevampPopup>(level);  // a slow rival strikes when the offer is already open
    player.wait(10);
    EXPECT_GT(tilesLeft(), before);
    for (const std::string& text : player.texts())
        if (text.find("Tiles still to win") != text.npos) {
            EXPECT_THAT(text, testing::EndsWith(": " + std::to_string(tilesLeft())));
        }
}

TEST(LevelRoad, the_heart_of_a_full_row_grows_back_only_after_its_level) {
    constexpr double LONGER_THAN_A_HEART_TAKES = 1900;
    Player player;
    player.toHub(20);
    player.enterFromTheHub();
    player.swipeOnce();
    player.waitForTheBoard();
    player.runtime().step(LONGER_THAN_A_HEART_TAKES);
    EXPECT_EQ(Player::hearts(), 4);
    player.press(rt::Key::Back);
    player.press("setting_home_button");
    player.press("Quit_button");
    player.press("RetryRevampPopup/exitButton");
    ASSERT_TRUE(player.waitFor("nextLevelButton"));
    player.enterFromTheHub();
    player.runtime().step(LONGER_THAN_A_HEART_TAKES);
    EXPECT_EQ(Player::hearts(), 5) << "a board that nobody has touched holds none";
    player.swipeOnce();
    EXPECT_EQ(Player::hearts(), 4);
}

TEST(LevelRoad, leaving_is_free_until_the_first_move_and_a_win_before_it_pays_no_heart) {
    Player player;
    player.toHub(20);
    for (const bool moved : {false, true}) {
        player.enterFromTheHub();
        if (moved) player.swipeOnce();
        player.waitForTheBoard();
        player.press(rt::Key::Back);
        player.press("setting_home_button");
        ASSERT_TRUE(player.waitFor("Quit_button"));
        EXPECT_EQ(player.shows("heartSprite"), moved);
        player.press("Quit_button");
        if (moved) player.press("RetryRevampPopup/exitButton");
        ASSERT_TRUE(player.waitFor("nextLevelButton"));
        EXPECT_EQ(Player::hearts(), moved ? 4 : 5);
    }
    player.enterFromTheHub();
    Player::board().matchManager().forceFanfare();
    EXPECT_TRUE(player.waitToSee("PostGameRevampPopup", A_LONG_LEVEL));
    EXPECT_EQ(Player::hearts(), 4);
}

TEST(LevelRoad, leaving_costs_no_heart_while_hearts_are_endless) {
    Player player;
    player.toHub(20);
    Singleton::lifeManager().addInfiniteTime(600'000);
    player.enterFromTheHub();
    player.swipeOnce();
    player.waitForTheBoard();
    player.press(rt::Key::Back);
    player.press("setting_home_button");
    ASSERT_TRUE(player.waitFor("Quit_button"));
    EXPECT_FALSE(player.showsText("Leaving costs a heart"));
    EXPECT_TRUE(player.showsText("Leaving counts as a try"));
}

TEST(LevelRoad, leaving_names_the_picked_boosters_unless_they_were_free) {
    Player player;
    player.toHub(24);
    Singleton::user().adjustBooster(User::PREGAME_BOOSTER, "plus_extra_moves", 1);
    const auto costOfLeaving = [&player] {
        player.press("PregameRevampPopup/button_next");
        player.waitForTheBoard();
        player.press(rt::Key::Back);
        player.press("setting_home_button");
        EXPECT_TRUE(player.waitFor("Quit_button"));
        const std::string cost = player.textOf("costText");
        player.press("Quit_button");
        return cost;
    };
    player.press("nextLevelButton");
    player.press("plus_extra_moves");
    EXPECT_EQ(costOfLeaving(), "Leaving counts as a try\nPicked boosters are lost");
    Singleton::unlimitedBoosterManager().grant("rainbow", 600'000);
    player.press("nextLevelButton");
    EXPECT_EQ(costOfLeaving(), "Leaving counts as a try");
}

TEST(LevelRoad, the_board_takes_no_touch_before_it_has_arrived_or_while_a_tutorial_says_so) {
    Player player;
    player.toLevel(3);
    ASSERT_TRUE(player.waitFor("LevelStartSlider"));
    EXPECT_TRUE(player.showsText("Serve 3 guests!"));
    player.wait(0.5);
    player.tap("LevelStartSlider");
    player.wait(1.5);
    EXPECT_FALSE(Player::board().interactable());
    player.wait(0.5);
    EXPECT_TRUE(Player::board().interactable());

    const int moves = Player::board().matchManager().moveLeft();
    bus().send(NotificationType::TUTORIAL_PREVENT_INPUT);
    player.swipeOnce();
    EXPECT_EQ(player.textOf("movesLeft"), std::to_string(moves));
    bus().send(NotificationType::TUTORIAL_ALLOW_INPUT);
    player.resize(1600, 900);
    player.swipeOnce();
    EXPECT_EQ(player.textOf("movesLeft"), std::to_string(moves - 1));
}

TEST(LevelRoad, a_level_that_cannot_be_played_says_so_and_leads_home) {
    void (*const spoilers[])(LevelDef&) = {[](LevelDef& level) { level.mode = "bingo"; },
                                           [](LevelDef& level) {
                                               rt::Value record = level.toJSONObject();
                                               rt::Value pieces = rt::Value::array();
                                               for (rt::Value piece : record["object_db"].elements())
                                                   pieces.add(piece.set("type", "anvil"));
                                               level = readLevel(record.set("object_db", pieces));
                                           }};
    for (const auto spoil : spoilers) {
        Player player;
        player.toHub(4);
        spoil(*BootstrapConfig::getLevelDictionary().find(4));
        player.press("nextLevelButton");
        player.press("PregameRevampPopup/button_next");
        EXPECT_TRUE(player.waitUntil([&] { return player.showsText("couldn't be opened"); }));
        EXPECT_TRUE(player.complainedOf("Level 4 cannot be played"));
        EXPECT_EQ(player.screen(), ScreenID::MAIN_MAP_SCREEN);
        EXPECT_EQ(Player::hearts(), 5);
        player.wait(5);
        EXPECT_THAT(player.server().command("analytics"), testing::Not(testing::HasSubstr("ROUND_END")));
    }
}

// Whatever the player taps, some button or the board becomes available again.
TEST(LevelRoad, random_taps_keys_and_resizes_never_leave_a_dead_screen) {
    Player player;
    player.pressPlay();
    rt::Random chance(5);
    const auto somewhere = [&] {
        return rt::Point{float(chance.uniform()) * player.stage().stageWidth(),
                         float(chance.uniform()) * player.stage().stageHeight()};
    };
    for (int step = 0; step < 4000 && !player.runtime().quitting(); ++step) {
        const int what = chance.below(100);
        const rt::Point at = somewhere();
        if (what < 45)
            player.tap(at);
        else if (what < 90)
            player.swipe(at, at + chance.pick(std::array<rt::Point, 2>{{{60, 0}, {0, 60}}}));
        else if (what < 92 && player.screen() == ScreenID::GAME_MAIN_SCREEN)
            player.press(rt::Key::Back);
        else if (what < 93)
            player.resize(400 + chance.below(600), 700 + chance.below(500));
        else if (what < 94)
            player.runtime().enterBackground();
        else if (what < 95)
            player.command("autoplay");
        else
            player.wait(2);
        player.runtime().enterForeground();
    }
    EXPECT_TRUE(player.waitUntil([&] {
        return Player::board().interactable() || player.waitFor("nextLevelButton", 0) ||
               player.waitFor("dioramaTab", 0) || FLPopUpManager::getCurrentPopUp();
    })) << player.tree();
    EXPECT_THAT(player.complaints(), IsEmpty());
}

}  // namespace
