// Live events as a player meets them, on the real screens.
#include "../features/events/SampleEvents.h"
#include "board/session/GameController.h"
#include "support/Player.h"

#include <gtest/gtest.h>

using namespace game;
using namespace test;

namespace {

const EventDef& streak() {
    const EventDef* event = Singleton::eventManager().getActiveEvent("WSE");
    if (!event) throw std::runtime_error("no streak runs");
    return *event;
}

TEST(EventRoad, without_a_server_a_win_brings_a_truck_to_the_next_level_and_quitting_in_it_loses_the_streak) {
    Player game({.documents = {{"EventsConfig", rt::Value::object()}}});
    game.server().down();
    game.toHub(26);
    closeWhatComes(game);
    game.enterFromTheHub();
    Player::board().matchManager().plusExtraMoves(100);
    game.command("autoplay");
    ASSERT_TRUE(game.waitToSee("PostGameRevampPopup", Player::A_LONG_LEVEL));
    game.press("PostGameRevampPopup/buttonMap");
    ASSERT_TRUE(game.waitToSee("EventWinStreakPopup", 30));
    EXPECT_THAT(closeWhatComes(game),
                testing::IsSupersetOf({"EventWinStreakPopup", "EventWinStreakUpgradePopup"}));
    EXPECT_EQ(streak().progress().currentProgress, 1);

    game.press("nextLevelButton");
    game.press("PregameRevampPopup/button_next");
    EXPECT_TRUE(game.waitToSee("streakTruck", 30));
    game.swipeOnce();
    game.wait(3);

    game.restart();
    game.toHub(27);
    EXPECT_EQ(streak().progress().currentProgress, 0);
    EXPECT_THAT(game.complaints(), testing::Not(testing::Contains(testing::HasSubstr("texture"))));
}

TEST(EventRoad, the_calendar_decides_on_which_days_the_streak_runs) {
    for (const auto& [day, runs] : {std::pair{1, true}, {4, false}, {14, true}}) {
        Player game({.ground = onDay(day)});
        game.toHub(80);
        game.restart();
        game.toHub(80);
        closeWhatComes(game);
        const EventDef* event = Singleton::eventManager().getActiveEvent("WSE");
        EXPECT_EQ(event != nullptr, runs) << day;
        EXPECT_TRUE(!event || event->endTime <= EventDef::now() + 3 * DAY) << day;
        EXPECT_THAT(game.complaints(), testing::IsEmpty()) << day;
    }
}

TEST(EventRoad, beyond_the_last_level_the_party_offers_old_ones_until_each_is_won) {
    Player game({.ground = onDay(4)});
    game.toHub(30);
    finishTheMap();
    const int lastLevel = Singleton::user().unlockedLevelId();
    game.restart();
    game.toHub(lastLevel);
    closeWhatComes(game);
    const EventDef* party = Singleton::eventManager().getActiveEvent("EOC");
    ASSERT_TRUE(party);

    game.press("nextLevelButton");
    game.press("EocIntroPopup/playBtn");
    ASSERT_TRUE(game.waitToSee("EocPlayLevelPopup", 5));
    const int offered = Singleton::user().currentLevelId();
    game.press("button_next");
    game.swipeOnce();
    game.waitForTheBoard();
    MatchManager& round = Player::board().matchManager();
    round.setMove(round.move() + round.moveLeft() - 1);
    game.swipeOnce();
    game.giveUp();
    ASSERT_TRUE(game.waitToSee("EocLevelFailedPopup", 30));
    EXPECT_EQ(Player::hearts(), 4);
    game.press("EocLevelFailedPopup/containerButtonReplay");
    game.press("EocPlayLevelPopup/button_next");
    game.waitForTheBoard();
    Player::board().matchManager().plusExtraMoves(100);
    EXPECT_EQ(Singleton::user().currentLevelId(), offered);

    const int coins = Player::coins();
    game.command("autoplay");
    ASSERT_TRUE(game.waitToSee("EocLevelCompletedPopup", Player::A_LONG_LEVEL));
    game.press("EocLevelCompletedPopup/button_next");
    game.press("PostGameRevampPopup/buttonMap");
    ASSERT_TRUE(game.waitToSee("EocIntroPopup", 30));
    EXPECT_GT(Player::coins(), coins);
    EXPECT_GT(party->progress().collectionScore, 0);
    EXPECT_NE(Singleton::user().currentLevelId(), offered);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), lastLevel);
}

}  // namespace
