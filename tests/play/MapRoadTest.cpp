// The maps of the calendar's events, from their badges and through real levels.
#include "../features/events/maps/SampleMaps.h"
#include "board/session/GameController.h"
#include "features/events/maps/territory/TerritoryEnemyManager.h"
#include "features/events/maps/territory/TerritoryEventLevelFlowManager.h"
#include "services/SessionFlagsVO.h"
#include "services/player/LifeManager.h"
#include "services/player/RoundRecord.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Campaign.h"
#include "support/Player.h"
#include "ui/popups/BaseUIBuilderPopup.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

#include <gmock/gmock.h>

using namespace game;
using namespace test;

namespace {

struct OnDay {
    Player game;

    explicit OnDay(int day) : game({.ground = onDay(day), .documents = WITHOUT_THE_RACE}) {
        game.toHub(91);
        game.restart();
        game.toHub(91);
        settle();
    }
    ~OnDay() { EXPECT_THAT(game.complaints(), testing::IsEmpty()); }

    void settle() {
        for (int quiet = 0; quiet < 8; game.wait(0.5)) {
            quiet = FLPopUpManager::getCurrentPopUp() ? 0 : quiet + 1;
            FLPopUpManager::closeAllPopUps();
        }
    }
    void win(std::string_view popup) {
        game.winWithTheFirstMove();
        ASSERT_TRUE(game.waitToSee(popup, 90)) << game.tree();
    }
    void lose() {
        game.swipeOnce();
        game.waitForTheBoard();
        Player::board().matchManager().forceLose();
    }
    void beAwayFor(double hours) {
        game.runtime().enterBackground();
        game.runtime().step(hours * 3600);
        game.runtime().enterForeground();
        game.wait(2);
    }
    void beginTheFirstStopOfTheRiver() {
        game.press("WNWBadge");
        game.press("EventWetIntroPopup/playBtn");
        game.press("node0/containerButton");
        game.press("MiniMapEventPlayLevelPopup/button_next");
    }
    static UserEventProgressVO progressOf(std::string_view type) {
        return Singleton::eventManager().getActiveEvent(type)->progress();
    }
};

TEST(MapRoad, a_stop_of_the_river_is_won_and_the_next_is_given_up) {
    OnDay day(1);
    Player& game = day.game;
    const int before = Player::coins();
    day.beginTheFirstStopOfTheRiver();
    game.waitForTheBoard();
    EXPECT_FALSE(game.shows("levelScoreBackground0")) << "it pays no stars";
    day.win("LevelCompletedBasePopup");
    game.press("LevelCompletedBasePopup/button_next");
    game.wait(8);
    EXPECT_EQ(Player::coins(), before + 10);

    BootstrapConfig::getLevelDictionary().find(90002)->setMoves(1);
    game.press("node1/containerButton");
    game.press("MiniMapEventPlayLevelPopup/button_next");
    game.swipeOnce();
    for (const char* popup : {"OOMRevampPopup", "AreYouSureRevampPopup"}) {
        ASSERT_TRUE(game.waitFor(std::string(popup) + "/giveUpButton"));
        EXPECT_FALSE(game.showsText("stars"));
        game.press(std::string(popup) + "/giveUpButton");
    }
    ASSERT_TRUE(game.waitToSee("RetryRevampPopup"));
    EXPECT_FALSE(game.showsText("90002"));
    game.press("RetryRevampPopup/exitButton");
    game.press("MiniMapDisplayPopup/button_close");
    day.settle();
    EXPECT_TRUE(game.waitFor("nextLevelButton"));
    EXPECT_EQ(day.progressOf("LTM").currentProgress, 1);
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 91);
    EXPECT_EQ(Singleton::sessionFlags().minimapCurrentFlow, "");
}

TEST(MapRoad, hearts_that_are_bought_for_a_stop_lead_to_that_stop) {
    enum Way { TheTap, TryAgain, TheStore };
    for (const Way way : {TheTap, TryAgain, TheStore}) {
        SCOPED_TRACE(way);
        OnDay day(1);
        Player& game = day.game;
        Singleton::lifeManager().setNumLife(way == TryAgain);
        if (way == TheStore) {
            ASSERT_TRUE(Singleton::user().spendCurrency(Player::coins(), "coins"));
        }
        game.press("WNWBadge");
        game.press("EventWetIntroPopup/playBtn");
        if (way == TryAgain) BootstrapConfig::getLevelDictionary().find(90001)->setMoves(1);
        game.press("node0/containerButton");
        if (way == TryAgain) {
            game.press("MiniMapEventPlayLevelPopup/button_next");
            game.swipeOnce();
            game.giveUp();
            game.press("RetryRevampPopup/replayButton");
        }
        game.press("OutOfLivesPopUp/Buy_button");
        if (way == TheStore) {
            game.press("bundle_tiny/purchaseButton");
            game.press("PhoneSheet/pay");
            ASSERT_TRUE(game.waitToSee("PurchaseCompletePopup"));
            game.wait(10);  // the player reads the popup slowly
            EXPECT_FALSE(game.shows("MiniMapEventPlayLevelPopup") || game.shows("heart_claim_art"));
            game.press("PurchaseCompletePopup/buybutton");
        }
        BootstrapConfig::getLevelDictionary().find(90001)->setMoves(20);
        ASSERT_TRUE(game.waitFor("MiniMapEventPlayLevelPopup/button_next"));
        EXPECT_TRUE(game.showsText("Level 1"));
        game.press("MiniMapEventPlayLevelPopup/button_next");
        game.waitForTheBoard();
        EXPECT_EQ(Player::board().level().numericId, 90001);
        day.win("LevelCompletedBasePopup");
        game.press("LevelCompletedBasePopup/button_next");
        game.wait(5);
        EXPECT_EQ(day.progressOf("LTM").currentProgress, 1);
        EXPECT_EQ(Singleton::user().unlockedLevelId(), 91);
    }
}

TEST(MapRoad, a_stop_that_was_won_counts_though_the_game_is_killed_while_it_celebrates) {
    OnDay day(1);
    Player& game = day.game;
    const int before = Player::coins();
    day.beginTheFirstStopOfTheRiver();
    day.game.winWithTheFirstMove();
    for (int start = 0; start < 2; ++start) {
        game.kill();
        game.toHub(91);
        day.settle();
        EXPECT_EQ(day.progressOf("LTM").currentProgress, 1);
        EXPECT_EQ(Player::coins(), before + 10);
    }
}

TEST(MapRoad, a_stall_and_a_cart_that_were_won_count_after_such_a_kill_too) {
    const auto winBeforeAKill = [](int onDay, const std::vector<const char*>& buttons, const char* event) {
        OnDay day(onDay);
        for (const char* button : buttons) day.game.press(button);
        day.game.winWithTheFirstMove();
        day.game.kill();
        day.game.toHub(91);
        return day.progressOf(event).territoryNodes;
    };
    const auto stalls = winBeforeAKill(
        4,
        {"ETTBadge", "EventTerritoryIntroPopup/playBtn", "EventTerritoryHelpPopup/goButton",
         "EventTerritoryHelp02Popup/goButton", "stall3/nodeButton", "TerritoryPlayLevelPopup/button_next"},
        "ETT");
    EXPECT_EQ(stalls.at(3)["owner"], EventTerritoryDef::OWNER_YOU);
    const auto carts = winBeforeAKill(11,
                                      {"WNWBadge", "EventWetIntroPopup/playBtn", "EventHelpPopup/playBtn",
                                       "node_2", "MiniMapEventPlayLevelPopup/button_next"},
                                      "LTM");
    EXPECT_EQ(carts.at(2), TerritoryEventLevelFlowManager::PREV_UNCLAIMED);
}

TEST(MapRoad, a_pull_at_the_rope_counts_though_the_game_is_killed_before_its_popup) {
    OnDay day(6);
    Player& game = day.game;
    for (const char* button : {"TVTBadge", "EventIntroPopup/playBtn", "button_next", "team02_button",
                               "node0/containerButton", "TeamVsTeamPlayLevelPopup/button_next"})
        game.press(button);
    day.game.winWithTheFirstMove();
    ASSERT_TRUE(game.waitUntil([&day] { return day.progressOf("TVT").tvtScore > 0; }, 90));
    game.runtime().step();
    game.kill();
    game.toHub(91);
    EXPECT_EQ(day.progressOf("TVT").currentProgress, 1);
}

TEST(MapRoad, a_pull_that_was_begun_in_its_round_counts_for_it) {
    constexpr int LAST = 7;
    for (const auto& [date, online] : {std::pair(6, true), {6, false}, {LAST, true}, {LAST, false}}) {
        SCOPED_TRACE(date);
        SCOPED_TRACE(online);
        OnDay day(date);
        Player& game = day.game;
        for (const char* button : {"TVTBadge", "EventIntroPopup/playBtn", "button_next", "team02_button",
                                   "node0/containerButton", "TeamVsTeamPlayLevelPopup/button_next"})
            game.press(button);
        game.waitForTheBoard();
        if (!online) game.server().down();
        game.runtime().enterBackground();
        game.runtime().step(20 * 3600);
        game.runtime().enterForeground();
        game.press("_resumeButton");
        day.win("TvtLevelCompletedPopup");
        EXPECT_EQ(game.textOf("TvtLevelCompletedPopup/score"), "10");
        EXPECT_NE(game.textOf("TvtLevelCompletedPopup/timerText"), "");
        const int before = Player::coins();
        game.press("TvtLevelCompletedPopup/button_next");
        ASSERT_TRUE(game.waitToSee("MiniMapDisplayPopup", 20));
        if (!online) {
            game.server().up();
            for (int visit = 0; visit < 2; ++visit) {
                game.wait(5);
                game.restart();
                game.toHub(91);
            }
        }
        EXPECT_TRUE(game.waitUntil([before] { return Player::coins() > before; }, 30))
            << "a round pays only those who have scored";
        day.settle();
        EXPECT_TRUE(game.waitFor("nextLevelButton"));
    }
}

TEST(MapRoad, a_high_rollers_bet_is_won_though_the_game_is_killed_while_it_celebrates) {
    OnDay day(11);
    Player& game = day.game;
    game.enterFromTheHub();
    day.win("CollectorWinPopup");
    game.press("CollectorWinPopup/betButton");
    game.press("PregameRevampPopup/button_next");
    day.game.winWithTheFirstMove();
    int seenThrough = 0;
    game.kill([&] {
        game.waitToSee("CollectorWinPopup", 90);
        seenThrough = day.progressOf("HRE").pointsCollected;
    });
    game.toHub(92);
    EXPECT_GT(seenThrough, 3);
    EXPECT_EQ(day.progressOf("HRE").pointsCollected, seenThrough);
}

TEST(MapRoad, a_level_in_town_brings_keys_and_a_gate_takes_them_in_the_place_of_a_heart) {
    OnDay day(8);
    Player& game = day.game;
    game.enterFromTheHub();
    day.win("PostGameRevampPopup");
    EXPECT_EQ(day.progressOf("LTM").keys, 3);
    game.press("PostGameRevampPopup/buttonMap");
    ASSERT_TRUE(game.waitUntil(
        [&game] {
            if (!game.shows("EventWetIntroPopup")) FLPopUpManager::closeAllPopUps();
            return game.shows("EventWetIntroPopup");
        },
        60))
        << "the map was never introduced";
    game.press("EventWetIntroPopup/playBtn");
    game.press("node0/containerButton");
    BootstrapConfig::getLevelDictionary().find(90011)->setMoves(2);
    game.press("MiniMapEventPlayLevelPopup/button_next");
    game.swipeOnce();
    game.wait(3);
    game.press("qz_settings");
    game.press("setting_home_button");
    ASSERT_TRUE(game.waitToSee("ConfirmQuitGamePopUp"));
    EXPECT_EQ(game.textOf("costText"), "The gate locks again");
    game.press("ConfirmQuitGamePopUp/Resume_button");
    game.wait(1);
    game.waitForTheBoard();
    game.swipeOnce();
    game.press("OOMRevampPopup/giveUpButton");
    ASSERT_TRUE(game.waitToSee("AreYouSureRevampPopup"));
    EXPECT_EQ(game.textOf("heartText"), "The gate locks again");
    game.press("AreYouSureRevampPopup/giveUpButton");
    ASSERT_TRUE(game.waitToSee("BnBLevelFailedPopup"));
    EXPECT_EQ(game.textOf("bodyText"), "You have keys enough to open it again.");
    game.press("BnBLevelFailedPopup/nextButton");
    ASSERT_TRUE(game.waitFor("node0/containerButton"));
    EXPECT_EQ(game.textOf("keysAmount"), "2");
    EXPECT_EQ(Player::hearts(), 5);

    game.press("node0/containerButton");
    game.press("MiniMapEventPlayLevelPopup/button_next");
    day.lose();
    game.giveUp();
    ASSERT_TRUE(game.waitToSee("BnBLevelFailedPopup"));
    EXPECT_EQ(game.textOf("onwardText"), "To the map");
    day.beAwayFor(3 * 24);
    EXPECT_EQ(game.textOf("onwardText"), "Continue");
}

TEST(MapRoad, no_other_try_is_promised_once_the_event_or_its_round_is_over) {
    const struct {
        int day;
        std::vector<const char*> buttons;
        const char* popup;
    } losses[] = {
        {3,
         {"WNWBadge", "EventWetIntroPopup/playBtn", "node0/containerButton",
          "MiniMapEventPlayLevelPopup/button_next"},
         "RetryRevampPopup"},
        {4,
         {"ETTBadge", "EventTerritoryIntroPopup/playBtn", "EventTerritoryHelpPopup/goButton",
          "EventTerritoryHelp02Popup/goButton", "stall3/nodeButton", "TerritoryPlayLevelPopup/button_next"},
         "TerritoryLevelFailedPopup"},
        {6,
         {"TVTBadge", "EventIntroPopup/playBtn", "button_next", "team02_button", "node0/containerButton",
          "TeamVsTeamPlayLevelPopup/button_next"},
         "TvtLevelFailedPopup"}};
    for (const auto& [date, buttons, popup] : losses) {
        OnDay day(date);
        for (const char* button : buttons) day.game.press(button);
        day.lose();
        day.game.giveUp();
        ASSERT_TRUE(day.game.waitToSee(popup));
        EXPECT_EQ(day.game.textOf("onwardText"), "Try again");
        day.beAwayFor(13);
        EXPECT_EQ(day.game.textOf("onwardText"), "Continue");
    }
}

TEST(MapRoad, whoever_thinks_it_over_until_the_event_ends_learns_that_the_win_is_at_stake) {
    OnDay day(13);
    day.beginTheFirstStopOfTheRiver();
    day.lose();
    day.game.press("OOMRevampPopup/giveUpButton");
    ASSERT_TRUE(day.game.waitFor("AreYouSureRevampPopup/giveUpButton"));
    EXPECT_FALSE(day.game.showsText("this win is lost"));
    day.beAwayFor(5 * 24);
    EXPECT_TRUE(day.game.showsText("this win is lost"));
}

TEST(MapRoad, a_stall_is_won_lost_and_taken_back_and_kept_over_a_restart) {
    OnDay day(4);
    Player& game = day.game;
    game.press("ETTBadge");
    game.press("EventTerritoryIntroPopup/playBtn");
    game.press("EventTerritoryHelpPopup/goButton");
    game.press("EventTerritoryHelp02Popup/goButton");
    const auto winTheStall = [&] {
        game.press("stall3/nodeButton");
        game.press("TerritoryPlayLevelPopup/button_next");
        game.waitForTheBoard();
        game.press("qz_settings");
        game.press("setting_home_button");
        ASSERT_TRUE(game.waitToSee("ConfirmQuitGamePopUp"));
        EXPECT_EQ(game.textOf("costText"), "") << "tries do not count where no stars are paid";
        game.press("ConfirmQuitGamePopUp/Resume_button");
        day.win("EventTerritoryCompletePopup");
        EXPECT_THAT(game.textOf("timerText"), testing::HasSubstr("h"));
        game.press("EventTerritoryCompletePopup/button_next");
        game.wait(2);
    };
    winTheStall();
    game.press("TerritoryDisplayPopup/button_close");
    day.settle();
    const EventDef& market = *Singleton::eventManager().getActiveEvent("ETT");
    TerritoryEnemyManager& rival = *EventTerritoryDef::enemyManager(market);
    UserEventProgressVO::edit(market.id, [](auto& progress) {  // leaves the rival only stall 3 to take
        for (std::size_t i = 0; i < 10; ++i) progress.territoryNodes[i].set("recentlyClaimed", i != 3);
    });
    rival.onlineCapture();
    EXPECT_EQ(market.progress().territoryNodes[3]["owner"], EventTerritoryDef::OWNER_RIVAL);
    game.wait(3);  // until the arrival at home is over
    game.press("ETTBadge");
    winTheStall();
    EXPECT_EQ(rival.timesStunned(), 1);
    game.press("TerritoryDisplayPopup/button_close");
    day.settle();
    EXPECT_TRUE(game.waitFor("nextLevelButton"));
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 91);

    game.restart();
    game.toHub(91);
    EXPECT_EQ(day.progressOf("ETT").territoryNodes[3]["owner"], EventTerritoryDef::OWNER_YOU);
}

TEST(MapRoad, the_next_days_market_opens_though_an_older_game_owes_a_win_of_the_day_before) {
    OnDay day(4);
    Player& game = day.game;
    const rt::Value owed = rt::Value::object({{"level", 90}, {"time", rt::now()}});
    Singleton::user().setFeatureData("Misc", "owedWin", owed);
    game.restart(24 * 3600);
    game.pressPlay();
    day.settle();
    ASSERT_FALSE(RoundRecord::isWinOwed());
    game.press("ETTBadge");
    game.press("EventTerritoryIntroPopup/playBtn");
    game.press("EventTerritoryHelpPopup/goButton");
    game.press("EventTerritoryHelp02Popup/goButton");
    game.press("stall3/nodeButton");
    game.press("TerritoryPlayLevelPopup/button_next");
    day.win("EventTerritoryCompletePopup");
    game.press("EventTerritoryCompletePopup/button_next");
    game.wait(2);
    EXPECT_THAT(game.textOf("timerText"), testing::HasSubstr("11h 5"));
    EXPECT_EQ(game.textOf("currentTruckAmount"), "1/10");
    game.restart();
    game.toHub(91);
    EXPECT_EQ(day.progressOf("ETT").count, 1);
}

TEST(MapRoad, the_rival_works_while_the_game_is_closed_and_a_prize_outlasts_the_market) {
    OnDay day(4);
    day.game.launchOptions().url = "hollowmere://Hollowmere?action=openEvent&event=ETT";
    day.game.restart();
    day.game.pressPlay();
    EXPECT_TRUE(day.game.waitUntil([&day] {
        if (!day.game.shows("EventTerritoryIntroPopup")) FLPopUpManager::closeAllPopUps();
        return day.game.shows("EventTerritoryIntroPopup");
    }));
    day.game.launchOptions().url.clear();
    const std::string id = Singleton::eventManager().getActiveEvent("ETT")->id;
    const auto comeBackAfter = [&day](int hours) {
        day.game.runtime().enterBackground();
        day.game.runtime().step(hours * 3600);
        day.game.restart();
        day.game.toHub(91);
    };
    comeBackAfter(7);
    EXPECT_EQ(EventTerritoryDef::countOwnedBy(day.progressOf("ETT"), EventTerritoryDef::OWNER_RIVAL), 1);

    UserEventProgressVO::edit(id, [](auto& progress) { progress.complete("small"); });
    const int before = Player::coins();
    comeBackAfter(30);
    EXPECT_EQ(Player::coins(), before + 10);
}

TEST(MapRoad, a_trail_is_walked_through_its_gates_to_the_last_prize_over_a_restart) {
    OnDay day(8);
    Player& game = day.game;
    const auto trail = [] { return Singleton::eventManager().getActiveEvent("LTM"); };
    const std::string id = trail()->id;
    changeProgress(id, R"({"keys": 30})");
    const int before = Player::coins(), gems = Singleton::user().getCurrencyBalance("uranium");
    flowOf(*trail()).showMapPopup();
    for (int gate = 0; gate < 10; ++gate) {
        game.press("node" + std::to_string(gate) + "/containerButton");
        game.press("MiniMapEventPlayLevelPopup/button_next");
        day.win("LevelCompletedBasePopup");
        if (gate != 1) {
            game.press("LevelCompletedBasePopup/button_next");
            continue;
        }
        game.restart();
        game.toHub(91);
        day.settle();
        EXPECT_EQ(Player::coins(), before + 20);
        flowOf(*trail()).showMapPopup();
    }
    EXPECT_TRUE(game.waitToSee("StickerPackClaimV2Popup", 30));  // at home, after two chests
    day.settle();
    if (game.waitToSee("CascadeSalesMainPopupHM", 10)) day.settle();  // the sale opens after the prizes
    EXPECT_TRUE(game.waitFor("nextLevelButton"));
    EXPECT_EQ(Player::coins(), before + 9 * 10 + 40);
    EXPECT_EQ(Singleton::user().getCurrencyBalance("uranium"), gems + 10);
    EXPECT_TRUE(UserEventProgressVO::of(id).completed);
    EXPECT_FALSE(trail());  // nothing is left to win
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 91);
}

TEST(MapRoad, a_stop_that_was_begun_in_time_is_won_as_ever_or_lost_and_then_the_trail_is_over) {
    enum Case { TheFirst, TheLast, Lost };
    for (const Case stop : {TheFirst, TheLast, Lost}) {
        SCOPED_TRACE(stop);
        OnDay day(1);
        Player& game = day.game;
        const std::string trail = Singleton::eventManager().getActiveEvent("LTM")->id;
        if (stop == TheLast) {
            UserEventProgressVO::edit(trail, [](UserEventProgressVO& progress) {
                progress.currentProgress = progress.previousProgress = 9;
                for (int done = 1; done < 10; ++done) {
                    progress.complete("stop" + std::to_string(done));
                    progress.claimedGoals.push_back("stop" + std::to_string(done));
                }
            });
        }
        const int before = Player::coins();
        game.press("WNWBadge");
        game.press("EventWetIntroPopup/playBtn");
        game.press(stop == TheLast ? "node9/containerButton" : "node0/containerButton");
        game.press("MiniMapEventPlayLevelPopup/button_next");
        game.waitForTheBoard();
        Singleton::eventManager().endNow(trail);
        game.wait(2);
        if (stop == Lost) {
            day.lose();
            game.press("OOMRevampPopup/giveUpButton");
            ASSERT_TRUE(game.waitFor("AreYouSureRevampPopup/giveUpButton"));
            EXPECT_TRUE(game.showsText("this win is lost")) << "the stop cannot be tried again";
            game.press("AreYouSureRevampPopup/giveUpButton");
            ASSERT_TRUE(game.waitFor("RetryRevampPopup/replayButton"));
            EXPECT_EQ(game.textOf("RetryRevampPopup/levelText"), "Level 1");
            game.press("RetryRevampPopup/replayButton");
        } else {
            day.win("LevelCompletedBasePopup");
            game.wait(60);
            game.press("LevelCompletedBasePopup/button_next");
            EXPECT_TRUE(game.waitToSee("RewardScreenOverlay"));
            EXPECT_EQ(Player::coins(), before + (stop == TheLast ? 40 : 10));
            if (stop == TheFirst) {  // the trail is over, so the next stop opens no level
                game.press("node1/containerButton");
                game.press("MiniMapEventPlayLevelPopup/button_next");
            }
            game.wait(10);
            EXPECT_TRUE(stop == TheFirst || game.waitToSee("StickerPackClaimV2Popup"));
        }
        game.wait(3);
        EXPECT_FALSE(game.showsText("9000"));
        day.settle();
        EXPECT_TRUE(game.waitFor("nextLevelButton"));
        EXPECT_FALSE(Singleton::eventManager().isActive(trail));
        EXPECT_EQ(Singleton::user().unlockedLevelId(), 91);
        EXPECT_EQ(Singleton::user().currentLevelId(), 91);
    }
}

// Nothing is open behind the popup that offers another try. When it is closed, the map or home must open.
TEST(MapRoad, whoever_asks_for_another_try_and_thinks_better_of_it_is_led_on) {
    using Buttons = std::vector<const char*>;
    const Buttons stall{"ETTBadge",
                        "EventTerritoryIntroPopup/playBtn",
                        "EventTerritoryHelpPopup/goButton",
                        "EventTerritoryHelp02Popup/goButton",
                        "stall3/nodeButton",
                        "TerritoryPlayLevelPopup/button_next"},
        cart{"WNWBadge", "EventWetIntroPopup/playBtn", "EventHelpPopup/playBtn", "node_2",
             "MiniMapEventPlayLevelPopup/button_next"};
    struct Case {
        int day;
        const Buttons& toTheLevel;
        const char *again, *wayOut, *then;  // if `wayOut` is empty, the back key is pressed
        bool withTheLastHeart = false;
    };
    for (const Case& at : {Case{4, stall, "containerButtonReplay", "", "TerritoryDisplayPopup"},
                           Case{11, cart, "replayButton", "MiniMapEventPlayLevelPopup/button_close",
                                "nextLevelButton", true}}) {
        SCOPED_TRACE(at.then);
        OnDay day(at.day);
        Player& game = day.game;
        if (at.withTheLastHeart) Singleton::lifeManager().setNumLife(1);
        for (const char* button : at.toTheLevel) game.press(button);
        day.lose();
        game.giveUp();
        game.press(at.again);
        if (at.withTheLastHeart) game.press("OutOfLivesPopUp/Buy_button");
        ASSERT_TRUE(game.waitToSee(at.toTheLevel.back())) << game.tree();
        game.wait(1);
        *at.wayOut ? game.press(at.wayOut) : game.press(rt::Key::Back);
        EXPECT_TRUE(game.waitFor(at.then, 15)) << game.tree();
    }
}

TEST(MapRoad, a_stop_whose_trail_has_ended_is_not_played_for_nothing_and_leads_home) {
    for (const bool again : {false, true}) {
        SCOPED_TRACE(again);
        OnDay day(1);
        Player& game = day.game;
        for (const char* button : {"WNWBadge", "EventWetIntroPopup/playBtn", "node0/containerButton"})
            game.press(button);
        if (again) {
            game.press("MiniMapEventPlayLevelPopup/button_next");
            day.lose();
            game.giveUp();
            game.press("RetryRevampPopup/replayButton");
        }
        ASSERT_TRUE(game.waitFor("MiniMapEventPlayLevelPopup/button_next"));
        game.runtime().enterBackground();
        game.runtime().step(3 * 24 * 3600);
        game.runtime().enterForeground();
        game.press("MiniMapEventPlayLevelPopup/button_next");
        game.wait(3);
        day.settle();
        EXPECT_TRUE(game.waitFor("nextLevelButton", 15)) << game.tree();
        EXPECT_EQ(Singleton::user().currentLevelId(), 91);
    }
}

TEST(MapRoad, whoever_was_thrown_out_of_a_stop_without_a_heart_is_offered_homes_level_when_one_grows) {
    OnDay day(1);
    Player& game = day.game;
    Singleton::lifeManager().setNumLife(1);
    day.beginTheFirstStopOfTheRiver();
    game.swipeOnce();
    game.wait(2);
    game.kill();
    game.pressPlay();
    ASSERT_TRUE(game.waitFor("GenericPopup/okButton"));
    EXPECT_TRUE(game.showsText("in the middle of level 1"));
    game.press("GenericPopup/okButton");
    ASSERT_TRUE(game.waitToSee("OutOfLivesPopUp"));
    ASSERT_TRUE(game.waitToSee("PregameRevampPopup", 2000));
    EXPECT_EQ(game.textOf("PregameRevampPopup/levelText"), "Level 91");
}

TEST(MapRoad, an_old_level_counts_for_no_contest_and_the_next_new_one_does_again) {
    OnDay day(6);  // on this day, the Pie Contest counts stars
    Player& game = day.game;
    const auto stars = [&day] { return day.progressOf("PVP").collectionScore; };
    const auto win = [&](int level) {
        if (level == Singleton::user().unlockedLevelId()) {
            game.press("nextLevelButton");
        } else {
            showCampaign("deep_link", R"({"type": "level", "level": 5})")->box->click("ok");
        }
        game.press("PregameRevampPopup/button_next");
        day.win("PostGameRevampPopup");
        EXPECT_EQ(RoundRecord::current().level, level);
        game.press("PostGameRevampPopup/buttonMap");
        game.wait(5);  // until the contest's board has opened
        day.settle();
    };
    win(91);
    EXPECT_EQ(stars(), 3);
    win(5);
    EXPECT_EQ(stars(), 3);
    win(92);
    EXPECT_EQ(stars(), 6);
}

TEST(MapRoad, a_level_of_homes_map_that_is_offered_over_a_trail_is_no_stop) {
    OnDay day(1);
    Player& game = day.game;
    game.press("WNWBadge");
    game.press("EventWetIntroPopup/playBtn");
    ASSERT_TRUE(game.waitFor("node0/containerButton"));
    const auto campaign = showCampaign("deep_link", R"({"type": "level", "level": 5})");
    campaign->box->click("ok");
    game.press("PregameRevampPopup/button_next");
    day.win("PostGameRevampPopup");
    game.press("PostGameRevampPopup/buttonMap");
    day.settle();
    EXPECT_TRUE(game.waitFor("nextLevelButton"));
    EXPECT_EQ(day.progressOf("LTM").currentProgress, 0);
    EXPECT_GT(Singleton::user().getLevelScore(5), 0);
}

static void winForTheJar(OnDay& day) {
    day.game.press("MiniMapEventPlayLevelPopup/button_next");
    day.game.wait(3);
    day.win("PointsEventWinPopup");
}

TEST(MapRoad, fireflies_are_doubled_banked_and_lost) {
    OnDay day(6);
    Player& game = day.game;
    game.enterFromTheHub();
    day.lose();  // a level that is lost before the jar's event begins must not count for it
    game.giveUp();
    game.press("RetryRevampPopup/exitButton");
    game.wait(3);
    day.settle();
    const EventDef& jar = runEvent("jar", R"({"defaultConfigId": "firefly"})");
    BootstrapConfig::getLevelDictionary().loadLevelFilesToLevelDict(jar.levelFiles);
    NamedPopups::queue("MinimapPointsPopup", {.eventId = "jar"});
    game.press("buttonStart");
    for (const char* choice : {"PointsEventWinPopup/button_double", "PointsEventWinPopup/button_next"}) {
        winForTheJar(day);
        game.press(choice);
    }
    game.press("buttonStart");
    winForTheJar(day);
    game.press("PointsEventWinPopup/button_double");
    game.press("MiniMapEventPlayLevelPopup/button_next");
    game.swipeOnce();
    game.waitForTheBoard();
    Player::board().matchManager().forceLose();
    game.giveUp();
    ASSERT_TRUE(game.waitToSee("GenericLevelFailedPopup")) << game.tree();
    game.press("GenericLevelFailedPopup/button_close");
    game.press("MinimapPointsPopup/button_close");
    day.settle();
    EXPECT_TRUE(game.waitFor("nextLevelButton"));
    EXPECT_TRUE(jar.progress().hasClaimed("small"));
    EXPECT_EQ(jar.progress().count, 3);
}

TEST(MapRoad, a_doubled_jar_is_won_though_the_game_is_killed_while_it_celebrates) {
    OnDay day(13);
    Player& game = day.game;
    game.server().content("calendarSettings", R"({"allEvents": true})");
    const auto comeHome = [&] {
        game.toHub(91);
        day.settle();
    };
    for (int starts = 0; starts < 2; ++starts) {  // the first start fetches the day's events
        game.restart();
        comeHome();
    }
    const std::string jar = Singleton::eventManager().getActiveEvent("CPE")->id;
    NamedPopups::queue("MinimapPointsPopup", {.eventId = jar});
    game.press("buttonStart");
    winForTheJar(day);
    game.press("PointsEventWinPopup/button_double");
    game.press("MiniMapEventPlayLevelPopup/button_next");
    game.wait(3);
    day.game.winWithTheFirstMove();
    for (int starts = 0; starts < 2; ++starts) {
        game.kill();
        comeHome();
        EXPECT_EQ(day.progressOf("CPE").count, 1 + 2);
        EXPECT_TRUE(day.progressOf("CPE").hasClaimed("small"));
        EXPECT_EQ(Singleton::eventManager().getActiveEvent("CPE")->pointCollector->totalPoints, 0);
    }
}

TEST(MapRoad, a_cart_is_won_on_a_level_from_the_bank) {
    OnDay day(11);
    Player& game = day.game;
    game.press("WNWBadge");
    game.press("EventWetIntroPopup/playBtn");
    game.press("EventHelpPopup/playBtn");
    game.press("node_2");
    game.press("MiniMapEventPlayLevelPopup/button_next");
    day.win("LevelCompletedBasePopup");
    game.press("LevelCompletedBasePopup/button_next");
    game.wait(4);
    EXPECT_EQ(game.textOf("pointsText"), "1");
    EXPECT_EQ(day.progressOf("LTM").territoryNodes[2], 1);
}

TEST(MapRoad, a_full_jar_leads_home_once_its_prizes_are_shown) {
    OnDay day(13);
    Player& game = day.game;
    const EventDef& jar = runEvent("jar", R"({"defaultConfigId": "firefly"})");
    BootstrapConfig::getLevelDictionary().loadLevelFilesToLevelDict(jar.levelFiles);
    const int last = int(jar.getGoals().back().amount);
    UserEventProgressVO::edit(
        "jar", [last](auto& progress) { progress.count = progress.pointsCollected = last - 1; });
    NamedPopups::queue("MinimapPointsPopup", {.eventId = "jar"});
    game.press("buttonStart");
    winForTheJar(day);
    game.press("PointsEventWinPopup/button_next");
    EXPECT_TRUE(game.waitToSee("StickerPackClaimV2Popup", 60));  // at home
    EXPECT_FALSE(game.shows("MinimapPointsPopup"));
}

}  // namespace
