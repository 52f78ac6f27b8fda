// Live events as a player sees them, on the real screens.
#include "../features/events/SampleEvents.h"
#include "board/session/GameController.h"
#include "features/events/EventClock.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/rewards/FirstTryWinManager.h"
#include "features/rewards/RewardElement.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "support/Homecomings.h"
#include "support/Player.h"
#include "support/Quests.h"
#include "support/Race.h"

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
    openTheRegatta();
    loadTheRegatta();
    RaceEventPersistence& race = RaceEventPersistence::getInstance();
    race.setRaceEventId(1);
    race.setIntroSeen(true);
    beginARound();
    game.enterFromTheHub();
    game.winAndSee();
    game.press("PostGameRevampPopup/buttonMap");
    ASSERT_TRUE(game.waitToSee("EventWinStreakPopup", 30));
    EXPECT_EQ(game.textOf("playBtn"), "New truck!");
    EXPECT_THAT(closeWhatComes(game),
                testing::ElementsAre("EventWinStreakPopup", "EventWinStreakUpgradePopup"));
    EXPECT_EQ(streak().progress().currentProgress, 1);
    EXPECT_EQ(race.getUserLevelsBeaten(), 1);

    game.press("nextLevelButton");
    game.press("PregameRevampPopup/button_next");
    EXPECT_TRUE(game.waitToSee("streakTruck", 30));
    game.swipeOnce();
    game.wait(3);
    game.press("qz_settings");
    game.press("setting_home_button");
    ASSERT_TRUE(game.waitToSee("ConfirmQuitGamePopUp"));
    EXPECT_EQ(game.textOf("costText"), "Leaving costs a heart and a try\nYour streak ends");

    game.restart();
    game.toHub(27);
    EXPECT_EQ(streak().progress().currentProgress, 0);
    EXPECT_THAT(game.complaints(), testing::Not(testing::Contains(testing::HasSubstr("texture"))));
}

TEST(EventRoad, whoever_closes_the_game_before_the_offer_of_more_moves_loses_the_streak) {
    Player game({.documents = {{"EventsConfig", rt::Value::object()}}});
    game.server().down();
    game.toHub(26);
    closeWhatComes(game);
    game.enterFromTheHub();
    game.winAndSee();
    game.press("PostGameRevampPopup/buttonMap");
    ASSERT_TRUE(game.waitToSee("EventWinStreakPopup", 30));
    closeWhatComes(game);
    ASSERT_EQ(streak().progress().currentProgress, 1);

    game.enterFromTheHub();
    game.swipeOnce();
    game.waitForTheBoard();
    Player::board().matchManager().forceLose();
    ASSERT_TRUE(game.waitToSee("OOMRevampPopup"));
    game.restart();
    game.toHub(27);
    EXPECT_EQ(streak().progress().currentProgress, 0);
}

TEST(EventRoad, a_lost_streak_is_told_without_a_cheer) {
    Player game({.documents = {{"EventsConfig", rt::Value::object()}}});
    game.server().down();
    game.toHub(26);
    changeProgress(streak().id, R"({"currentProgress": 2, "previousProgress": 2})");
    closeWhatComes(game);
    game.enterFromTheHub();
    game.swipeOnce();
    game.waitForTheBoard();
    Player::board().matchManager().forceLose();
    game.giveUp();
    game.press("RetryRevampPopup/exitButton");
    ASSERT_TRUE(game.waitToSee("EventWinStreakPopup", 30));
    EXPECT_EQ(game.textOf("winAmount"), "0 wins in a row");
}

TEST(EventRoad, the_best_truck_brings_as_many_moves_as_the_booster_that_it_shows) {
    Player game({.documents = {{"EventsConfig", rt::Value::object()}}});
    game.server().down();
    game.toHub(26);
    changeProgress(streak().id, R"({"currentProgress": 5, "previousProgress": 5, "completedGoals": [{}]})");
    closeWhatComes(game);
    game.enterFromTheHub();
    game.wait(5);
    EXPECT_EQ(Player::board().matchManager().moveLeft(),
              Player::board().level().limit.front().value + MatchManager::EXTRA_MOVES);
}

TEST(EventRoad, the_calendar_decides_on_which_days_the_streak_runs) {
    for (const auto& [day, daysLeft] : {std::pair{1, 3}, {4, 0}, {14, 4}}) {
        Player game({.ground = onDay(day)});
        game.toHub(80);
        game.restart();
        game.toHub(80);
        closeWhatComes(game);
        const EventDef* event = Singleton::eventManager().getActiveEvent("WSE");
        EXPECT_EQ(event ? std::ceil((event->endTime - EventClock::now()) / DAY) : 0, daysLeft) << day;
        EXPECT_THAT(game.complaints(), testing::IsEmpty()) << day;
    }
}

TEST(EventRoad, a_window_left_open_overnight_shows_the_next_day_s_events) {
    for (const bool minimised : {false, true}) {
        Player game({.ground = onDay(3), .documents = WITHOUT_THE_RACE});
        game.toHub(60);
        closeWhatComes(game);
        EXPECT_FALSE(game.shows("ETTBadge"));
        if (minimised) game.runtime().enterBackground();
        game.runtime().step(24 * 3600);
        if (minimised) game.runtime().enterForeground();
        const auto showsIt = [&game] {
            FLPopUpManager::closeAllPopUps();
            return game.shows("ETTBadge");
        };
        EXPECT_TRUE(game.waitUntil(showsIt, 30)) << minimised;
    }
}

TEST(EventRoad, nothing_that_waited_behind_the_market_s_introduction_opens_after_its_end) {
    Player game({.ground = onDay(5), .documents = WITHOUT_THE_RACE});
    game.restart();  // now the game knows the calendar
    game.toHub(60);
    closeWhatComes(game);
    game.press("ETTBadge");
    ASSERT_TRUE(game.waitFor("EventTerritoryIntroPopup/playBtn"));
    game.runtime().enterBackground();
    game.runtime().step(24 * 3600);
    game.runtime().enterForeground();
    game.wait(1);
    EXPECT_THAT(closeWhatComes(game), testing::Each(testing::Not(testing::HasSubstr("Territory"))));
}

TEST(EventRoad, beyond_the_last_level_the_party_offers_old_ones_until_each_is_won) {
    Player game({.ground = onDay(4), .documents = WITHOUT_THE_RACE});
    game.toHub(30);
    finishTheMap();
    const int lastLevel = Singleton::user().unlockedLevelId();
    game.restart();
    game.toHub(lastLevel);
    closeWhatComes(game);
    const EventDef* party = Singleton::eventManager().getActiveEvent("EOC");
    const EventDef* basket =
        Singleton::eventManager().getActiveEvent("COE");  // the party's levels count for this event, too
    ASSERT_TRUE(party && basket);
    openTheRegatta();
    RaceEventPersistence& race = RaceEventPersistence::getInstance();
    race.setRaceEventId(1);
    beginARound();

    game.press("nextLevelButton");
    game.press("EocIntroPopup/playBtn");
    ASSERT_TRUE(game.waitToSee("EocPlayLevelPopup", 5));
    const int offered = Singleton::user().currentLevelId();
    game.press("button_next");
    game.waitForTheBoard();
    game.press("qz_settings");
    game.press("setting_home_button");
    EXPECT_TRUE(game.waitUntil([&] { return game.showsText("Leaving counts as a try"); }));
    game.press("Resume_button");
    game.wait(1);
    game.waitForTheBoard();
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
    EXPECT_EQ(Singleton::user().currentLevelId(), offered);

    const int coins = Player::coins();
    const int pearls = Singleton::user().getCurrencyBalance("pearls");
    game.winAndSee("EocLevelCompletedPopup");
    game.press("EocLevelCompletedPopup/button_next");
    ASSERT_TRUE(game.waitFor("PostGameRevampPopup/buttonMap"));
    EXPECT_EQ(race.getUserLevelsBeaten(), 1);
    game.wait(1);
    std::vector<double> listed;  // the amounts in the list of prizes; the first is the savings jar's share
    walk(game.the<rt::DisplayObject>("RewardsRevampElement"), [&](rt::DisplayObject& shown, int) {
        if (auto* prize = dynamic_cast<RewardElement*>(&shown))
            listed.push_back(std::stod(prize->amount().text()));
    });
    EXPECT_THAT(listed,
                testing::ElementsAre(testing::_, Player::coins() - coins,
                                     Singleton::user().getCurrencyBalance("pearls") - pearls,
                                     basket->progress().pvpScore - 1, party->progress().collectionScore));
    game.press("PostGameRevampPopup/buttonMap");
    ASSERT_TRUE(game.waitToSee("EventIntroPopup", 30));
    closeWhatComes(game);
    game.press("nextLevelButton");
    ASSERT_TRUE(game.waitToSee("EocIntroPopup", 30));
    EXPECT_GT(Player::coins(), coins);
    EXPECT_GT(party->progress().collectionScore, 0);
    EXPECT_NE(Singleton::user().currentLevelId(), offered);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), lastLevel);

    // Home opens only a few popups at each arrival. If the wheel is among them, the prizes come next time.
    game.runtime().enterBackground();
    game.runtime().step(4 * 24 * 3600);
    for (const bool isFull : {true, false}) {
        game.restart();
        game.toHub(lastLevel);
        if (isFull) makeTheWheelDue();
        EXPECT_EQ(std::ranges::count(closeWhatComes(game), "EventEndRewardsPopup"), isFull ? 0 : 2);
    }
}

TEST(EventRoad, who_plays_on_from_the_regatta_comes_by_the_party_once) {
    Player game({.ground = onDay(3)});
    game.restart();  // now the game knows the calendar
    game.toHub(60);
    finishTheMap();
    const int lastLevel = Singleton::user().unlockedLevelId();
    RaceEventPersistence::getInstance().setTutorialSeen(true);
    game.restart();
    game.toHub(lastLevel);
    game.press("race_event_intro_popup/okButton");
    ASSERT_TRUE(game.waitUntil([] { return RaceEventPersistence::getInstance().isRoundActive(); }));
    game.restart();
    game.toHub(lastLevel);
    closeWhatComes(game);  // the heist's introduction
    // The streak has reached all its goals, so the next win brings no popup about it.
    changeProgress(streak().id, R"({"currentProgress": 9, "previousProgress": 9})");

    game.press("nextLevelButton");
    game.press("EocIntroPopup/playBtn");
    game.press("EocPlayLevelPopup/button_next");
    game.winAndSee("EocLevelCompletedPopup");
    game.press("EocLevelCompletedPopup/button_next");
    game.press("PostGameRevampPopup/buttonMap");
    game.press("race_event_main_popoup/playButton");
    game.press("EocIntroPopup/button_close");
    game.wait(5);
    EXPECT_FALSE(FLPopUpManager::getCurrentPopUp()) << game.tree();
}

TEST(EventRoad, the_party_counts_the_stars_of_a_level_that_was_won_long_ago) {
    Player game({.ground = onDay(4), .documents = WITHOUT_THE_RACE});
    game.toHub(30);
    finishTheMap();
    User& user = Singleton::user();
    const int lastLevel = user.unlockedLevelId();
    for (int level = 1; level <= lastLevel; ++level) {
        user.setLevelScore(level, 1'000'000);
        user.setLevelValue("statsAttempts", level, 1);
        Singleton::firstTryWinManager().setFirstWinAttempt(level, 1);
    }
    game.restart();
    game.toHub(lastLevel);
    closeWhatComes(game);
    game.press("nextLevelButton");
    game.press("EocIntroPopup/playBtn");
    game.press("EocPlayLevelPopup/button_next");
    game.winWithTheFirstMove();
    ASSERT_TRUE(game.waitToSee("EocLevelCompletedPopup", 90));
    EXPECT_EQ(Singleton::eventManager().getActiveEvent("EOC")->progress().collectionScore, 3);
}

TEST(EventRoad, contests_count_the_levels_of_who_has_won_the_whole_map) {
    const struct {
        int day;
        const char *type, *subtype;
    } cases[] = {{11, "HRE", ""}, {12, "PVP", "WL"}, {4, "COE", ""}, {6, "PVP", ""}};
    for (const auto& [day, type, subtype] : cases) {
        SCOPED_TRACE(type);
        Player game({.ground = onDay(day), .documents = WITHOUT_THE_RACE});
        game.toHub(30);
        finishTheMap();
        const int lastLevel = Singleton::user().unlockedLevelId();
        const auto comeHome = [&](double secondsAway) {
            game.wait(3);
            game.restart(secondsAway);
            game.toHub(lastLevel);
            closeWhatComes(game);
        };
        comeHome(0);
        if (const EventDef* cup = Singleton::eventManager().getActiveEvent("DRO"))
            changeProgress(cup->id, R"({"shownPopups": ["FTUE"]})");
        comeHome(0);
        if (*subtype) {
            game.press("WLBadge");
            game.press("purchaseButton");
            game.press("registerButton");
            comeHome(24 * 3600);
        }
        const EventDef* contest = Singleton::eventManager().getActiveEvent(type, subtype);
        ASSERT_TRUE(contest);
        const double before = contest->progress().getScoreForEvent(type);

        game.press("nextLevelButton");
        game.press(day < 8 ? "EocIntroPopup/playBtn" : "EOCHudPopup/node");
        game.press(day < 8 ? "EocPlayLevelPopup/button_next" : "DizzyOffPlayLevelPopup/button_next");
        for (int swipe = 0; swipe < 5; ++swipe) game.swipeOnce();  // to collect a red fruit
        game.winAndSee("EocLevelCompletedPopup");
        game.press("EocLevelCompletedPopup/button_next");
        if (contest->pointCollector) {
            game.press("CollectorWinPopup/betButton");
            ASSERT_TRUE(game.waitToSee("EOCHudPopup", 40)) << game.tree();
            game.press("EOCHudPopup/node");
            game.press("DizzyOffPlayLevelPopup/button_next");
            game.winAndSee("EocLevelCompletedPopup");
            game.press("EocLevelCompletedPopup/button_next");
            game.press("CollectorWinPopup/button_next");
            EXPECT_EQ(contest->progress().count, 2);
        }
        EXPECT_GT(contest->progress().getScoreForEvent(type), before);
    }
}

TEST(EventRoad, a_streak_that_runs_out_in_its_popup_leaves_the_level_button_and_comes_again_as_new) {
    GroundOptions lastMinutes = onDay(3);
    lastMinutes.now += 12 * HOUR - 120'000;
    Player game({.ground = lastMinutes});
    const auto comeBack = [&game] {
        for (int starts = 0; starts < 2; ++starts) {  // the first start fetches the day's events
            game.restart();
            game.toHub(26);
            closeWhatComes(game);
        }
    };
    comeBack();
    const std::string first = streak().id;
    changeProgress(first, R"({"currentProgress": 4, "previousProgress": 4})");
    game.press("turboButton");
    ASSERT_TRUE(game.waitFor("EventWinStreakPopup/playBtn"));
    game.wait(120);
    EXPECT_FALSE(game.shows("EventWinStreakPopup") || game.shows("turboButton"));

    game.runtime().step(9.5 * 24 * 3600);
    comeBack();
    EXPECT_NE(streak().id, first);
    EXPECT_EQ(streak().progress().currentProgress, 0);
    EXPECT_TRUE(game.shows("turboButton"));
}

void loseInTheMarket(Player& game) {
    game.toHub(93);
    for (int visits = 0; visits < 2; ++visits) comeHome(game);
    walkToTheLevel(game, "ETTBadge");
    game.swipeOnce();
    game.waitForTheBoard();
    Player::board().matchManager().forceLose();
    game.giveUp();
    ASSERT_TRUE(game.waitFor("TerritoryLevelFailedPopup/button_close"));
}

TEST(EventRoad, a_new_try_that_is_prepared_as_the_market_ends_leads_home) {
    Player game({.ground = onDay(5), .documents = WITHOUT_THE_RACE});
    loseInTheMarket(game);
    game.press("TerritoryLevelFailedPopup/containerButtonReplay");
    ASSERT_TRUE(game.waitFor("TerritoryPlayLevelPopup/button_next"));
    game.runtime().step(12 * 3600);
    EXPECT_TRUE(game.waitToSee("MainMapHUD", 30));
    EXPECT_FALSE(game.shows("TerritoryDisplayPopup"));
}

TEST(EventRoad, a_lost_level_leads_home_from_the_moment_when_the_market_ends) {
    Player game({.ground = onDay(5), .documents = WITHOUT_THE_RACE});
    loseInTheMarket(game);
    const EventDef& market = *Singleton::eventManager().getActiveEvent("ETT");
    game.runtime().step((market.endTime - double(rt::now())) / 1000 - 1);
    game.wait(1.1);
    ASSERT_FALSE(market.expired);  // the event manager notices the end within a second
    game.tap("TerritoryLevelFailedPopup/button_close");
    game.wait(0.5);
    EXPECT_FALSE(game.shows("TerritoryDisplayPopup"));
    EXPECT_TRUE(game.waitToSee("MainMapHUD", 30));
}

TEST(EventRoad, a_trail_s_level_is_not_offered_once_the_server_has_switched_the_trail_off) {
    Player game({.ground = onDay(13), .documents = WITHOUT_THE_RACE});
    game.toHub(93);
    for (int visits = 0; visits < 2; ++visits) comeHome(game);
    game.press("WNWBadge");
    game.press("EventWetIntroPopup/playBtn");
    game.press("node0/containerButton");
    ASSERT_TRUE(game.waitFor("MiniMapEventPlayLevelPopup/button_next"));
    const std::string trail = Singleton::eventManager().getActiveEvent("LTM")->id;
    game.server().command("config EventsConfigLive {\"events\": {\"calendar\": {\"" + trail +
                          "\": {\"enabled\": false}}}}");
    Singleton::gs().update();
    game.wait(3);
    EXPECT_FALSE(game.shows("MiniMapEventPlayLevelPopup"));
    EXPECT_TRUE(game.waitFor("nextLevelButton"));
}

TEST(EventRoad, are_you_sure_names_no_chips_once_they_have_left_the_table) {
    Player game({.ground = onDay(11), .documents = WITHOUT_THE_RACE});
    game.toHub(93);
    for (int visits = 0; visits < 2; ++visits) comeHome(game);
    walkToTheLevel(game, "nextLevelButton");
    game.winWithTheFirstMove();
    game.press("CollectorWinPopup/betButton");
    game.wait(5);
    walkToTheLevel(game, "nextLevelButton");
    game.swipeOnce();
    game.waitForTheBoard();
    Player::board().matchManager().forceLose();
    game.press("OOMRevampPopup/giveUpButton");
    ASSERT_TRUE(game.waitFor("AreYouSureRevampPopup/giveUpButton"));
    for (const bool isOver : {false, true}) {
        if (isOver) game.runtime().step(3 * 24 * 3600);
        game.wait(2);
        EXPECT_EQ(game.showsText("Rasko keeps your chips"), !isOver);
        EXPECT_EQ(game.shows("reward_high_roller_event_collection_icon"), !isOver);
    }
}

// Plays the first move of a level of the Lantern Party, which lasts for another 30 hours.
const EventDef& beginAtTheParty(Player& game, rt::Milliseconds endlessHearts = 0) {
    game.toHub(30);
    finishTheMap();
    game.toHub(Singleton::user().unlockedLevelId());
    closeWhatComes(game);
    const EventDef& party = runEvent("party", R"({"defaultConfigId": "lantern"})");
    if (endlessHearts > 0) Singleton::lifeManager().addInfiniteTime(endlessHearts);
    Singleton::eventManager().loadEOCLevel(party, EventManager::Scenes::Load);
    Singleton::popupFlowManager().eventPlayPopup(party);
    game.press("EocIntroPopup/playBtn");
    game.press("EocPlayLevelPopup/button_next");
    game.swipeOnce();
    game.waitForTheBoard();
    return party;
}

TEST(EventRoad, a_level_that_outlasts_the_party_pays_its_coins_and_leads_home) {
    Player game;
    const EventDef& party = beginAtTheParty(game);
    const int lastLevel = Singleton::user().unlockedLevelId();
    game.runtime().step(31 * 3600);
    game.waitForTheBoard();
    ASSERT_TRUE(game.waitUntil([&] { return party.expired; }));

    const int coins = Player::coins();
    game.winAndSee();
    game.press("PostGameRevampPopup/buttonMap");
    ASSERT_TRUE(game.waitToSee("nextLevelButton", 30));
    EXPECT_GT(Player::coins(), coins);
    EXPECT_EQ(Singleton::user().currentLevelId(), lastLevel);
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

TEST(EventRoad, leaving_a_level_that_outlasts_the_party_costs_no_try) {
    Player game;
    beginAtTheParty(game, 48 * HOUR);
    game.waitForTheBoard();
    game.press("qz_settings");
    game.press("setting_home_button");
    ASSERT_TRUE(game.waitFor("ConfirmQuitGamePopUp/Resume_button"));
    for (const bool isOver : {false, true}) {  // the party ends while the question is open
        if (isOver) game.runtime().step(31 * 3600);
        game.wait(2);
        EXPECT_EQ(game.shows("trySprite"), !isOver);
        EXPECT_EQ(game.showsText("Leaving counts as a try"), !isOver);
    }
}

TEST(EventRoad, a_level_lost_at_the_party_is_not_offered_again_after_its_end) {
    Player game;
    beginAtTheParty(game);
    Player::board().matchManager().forceLose();
    game.giveUp();
    ASSERT_TRUE(game.waitToSee("EocLevelFailedPopup"));
    EXPECT_EQ(game.textOf("onwardText"), "Try again");
    game.runtime().step(31 * 3600);
    game.wait(1);
    EXPECT_EQ(game.textOf("onwardText"), "Continue");
    game.press("EocLevelFailedPopup/containerButtonReplay");
    EXPECT_TRUE(game.waitFor("nextLevelButton"));
    EXPECT_EQ(Singleton::user().currentLevelId(), Singleton::user().unlockedLevelId());
}

}  // namespace
