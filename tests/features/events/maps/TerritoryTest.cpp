// The market and the cart chase, without playing their levels.
#include "SampleMaps.h"
#include "features/events/EventClock.h"
#include "features/events/maps/territory/TerritoryEnemyManager.h"
#include "features/events/maps/territory/TerritoryEventLevelFlowManager.h"
#include "runtime/display/Image.h"
#include "services/bus/EventNotifications.h"
#include "support/Player.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

#include <gmock/gmock.h>

using namespace game;
using namespace test;
using namespace game::NotificationType;

namespace {

using Rules = EventTerritoryDef;

constexpr const char* QUICK =
    R"({"minLevel": 1, "territory": {"onlineCaptureTime": 10000, "offlineCaptureTime": 20000,
    "stunDuration": 15000, "difficultyCurve": [{"progress": 0, "difficulty": 1}, {"progress": "special", "difficulty": 3}]}})";

struct Territory : testing::Test {
    Player game;
    User& user = (game.toHub(30), Singleton::user());

    static int held(int owner) { return Rules::countOwnedBy(saved(), owner); }
    static std::size_t aStallOf(int owner) {
        const auto stalls = saved().territoryNodes;
        return std::size_t(std::ranges::find(stalls, owner, [](auto& it) { return it["owner"].toInt(); }) -
                           stalls.begin());
    }
    void stayAway(double seconds) {
        bus().send(DEACTIVATE);
        game.wait(seconds);
        bus().send(ACTIVATE);
    }
};

TEST_F(Territory, a_round_includes_its_last_moment_and_the_last_one_lasts) {
    const EventDef market = EventDef::from(
        rt::parseJson(R"({"startTime": 1000, "endTime": 1250, "territory": {"roundDuration": 100}})"));
    for (const auto& [time, round, end] :
         {std::tuple{900, 0, 1000}, {1000, 0, 1000}, {1100, 1, 1100}, {1101, 2, 1200}, {9000, 3, 1300}}) {
        EXPECT_EQ(market.territory->roundId(market, time), round) << time;
        EXPECT_EQ(market.territory->roundEndTime(market, time), end) << time;
    }
}

TEST_F(Territory, the_rival_takes_a_stall_each_cycle_up_to_its_cap_and_a_stun_holds_its_cycle) {
    const EventDef& market = runMarket(game, QUICK);
    game.wait(15.5);
    ASSERT_EQ(held(Rules::OWNER_RIVAL), 1);
    const std::size_t stall = aStallOf(Rules::OWNER_RIVAL);
    EXPECT_EQ(BootstrapConfig::getLevelDictionary()
                  .find(saved().territoryNodes[stall]["level"].toInt())
                  ->difficulty,
              3);

    winStall(market, stall);
    EXPECT_EQ(Rules::enemyManager(market)->timesStunned(), 1);
    game.wait(19);
    EXPECT_EQ(held(Rules::OWNER_RIVAL), 0);
    game.wait(1);
    EXPECT_EQ(held(Rules::OWNER_RIVAL), 1);
    game.wait(50);
    EXPECT_EQ(held(Rules::OWNER_RIVAL), 4);
    // The stall of the player's last win is safe from the rival until the map has shown that win.
    EXPECT_EQ(saved().territoryNodes[stall]["owner"], Rules::OWNER_YOU);
}

TEST_F(Territory, the_rival_shows_on_its_bar_whether_it_works_or_sits_stunned) {
    runMarket(game, QUICK);
    changeProgress("it", R"({"shownPopups": ["help"]})");
    NamedPopups::queue("TerritoryDisplayPopup", {.eventId = "it"});
    game.wait(3);
    const auto picture = [this] {
        return std::string(game.the<rt::Image>("finalBarIcon").texture().name().text());
    };
    EXPECT_EQ(picture(), "territory_rival_working");
    bus().send(STUN_ENEMY);
    game.wait(1.5);
    EXPECT_EQ(picture(), "nubbley_stun_asset");
    game.wait(15);
    EXPECT_EQ(picture(), "territory_rival_working");
}

TEST_F(Territory, the_prizes_of_a_round_show_when_it_ends) {
    runMarket(game, R"({"territory": {"roundDuration": 30000}})");
    NamedPopups::queue("EventTerritoryRewardInfoPopup", {.eventId = "it"});
    game.wait(10);
    EXPECT_EQ(game.textOf("timerText"), "0h 0m 19s");
}

TEST_F(Territory, time_away_brings_captures_but_not_while_it_is_stunned) {
    const EventDef& market = runMarket(game, QUICK);
    stayAway(8);
    EXPECT_NEAR(Rules::enemyManager(market)->currentTime(), 4000, 50);
    bus().send(STUN_ENEMY);
    stayAway(15 + 50);
    EXPECT_EQ(held(Rules::OWNER_RIVAL), 2);
    EXPECT_EQ(Rules::enemyManager(market)->stunTime(), 0);
}

TEST_F(Territory, a_stall_that_is_taken_from_the_player_no_longer_counts) {
    const EventDef& market =
        runMarket(game, R"({"minLevel": 1, "territory": {"levelByMap": 1, "maxControlPercentage": 100}})");
    winStall(market, 0);
    NamedPopups::queue("TerritoryDisplayPopup", {.eventId = "it"});
    game.wait(2);
    EXPECT_EQ(game.textOf("currentTruckAmount"), "1/1");
    user.setCurrentLevelId(saved().territoryNodes[0]["level"].toInt());
    Rules::enemyManager(market)->onlineCapture();
    EXPECT_EQ(saved().count, 1);  // the rival takes no stall whose level is being played
    user.setCurrentLevelId(30);
    Rules::enemyManager(market)->onlineCapture();
    EXPECT_EQ(saved().count, 0);
    EXPECT_EQ(game.textOf("currentTruckAmount"), "0/1");
    EXPECT_EQ(game.the<rt::Image>("stall0/image").texture().name().text(), std::string("market_stall_rival"));
}

TEST_F(Territory, a_round_s_end_pays_what_was_reached_and_frees_the_stalls) {
    const EventDef& market =
        runMarket(game, R"({"minLevel": 1, "territory": {"roundDuration": 20000, "levelByMap": 4}})");
    const int before = Player::coins();
    winStall(market, 0);
    winStall(market, 1);
    EXPECT_THAT(saved().completedGoals, testing::ElementsAre("small"));
    const int begunEarlier = saved().territoryNodes[2]["level"].toInt();
    BootstrapConfig::getLevelDictionary().find(begunEarlier)->source = "it";
    game.wait(22);
    EXPECT_EQ(Player::coins(), before + 10);
    EXPECT_EQ(held(Rules::OWNER_NOBODY), 4);
    EXPECT_TRUE(saved().completedGoals.empty() && saved().claimedGoals.empty());
    EXPECT_EQ(market.getGoals().back().rewards.front().amount, 40);
    EXPECT_FALSE(market.onLevelWin(begunEarlier, "it"));

    game.press("FakeClaimPopup/okButton");  // home shows the prize
    NamedPopups::queue("TerritoryDisplayPopup", {.eventId = "it"});
    game.press("startButton");
    EXPECT_FALSE(game.shows("levelEndContainer") || game.shows("stall4"));
    EXPECT_TRUE(game.shows("stall3"));
}

TEST_F(Territory, a_stall_that_is_played_past_the_round_s_end_is_won_for_that_round) {
    runMarket(game, R"({"minLevel": 1, "territory": {"roundDuration": 60000,
        "roundGoals": [[{"id": "small", "amount": 1, "rewards": [{"name": "coins", "amount": 7}]}]]}})");
    const int coins = Player::coins();
    NamedPopups::display("TerritoryDisplayPopup", {.eventId = "it"});
    game.press("stall0");
    game.press("TerritoryPlayLevelPopup/button_next");
    game.waitForTheBoard();
    game.wait(70);
    game.winWithTheFirstMove();
    ASSERT_TRUE(game.waitToSee("EventTerritoryCompletePopup", 90));
    game.press("EventTerritoryCompletePopup/button_next");
    game.wait(3);
    EXPECT_EQ(Player::coins(), coins + 7);
    EXPECT_EQ(game.textOf("currentTruckAmount"), "0/10") << "the next round";
}

TEST_F(Territory, a_win_takes_one_stall) {
    const EventDef& market = runMarket(game, QUICK);
    for (int wins = 1; wins <= 6; ++wins) {
        winStall(market, aStallOf(Rules::OWNER_NOBODY));
        EXPECT_EQ(held(Rules::OWNER_YOU), wins);
    }
}

TEST_F(Territory, a_won_stall_leads_back_to_the_market_unless_that_has_closed) {
    const EventDef& market = runMarket(game, QUICK);
    for (const bool isOver : {false, true}) {
        NamedPopups::queue("EventTerritoryCompletePopup", {.eventId = "it"});
        ASSERT_TRUE(game.waitFor("EventTerritoryCompletePopup/button_next"));
        Recorder ear(NEXT_LEVEL);
        if (isOver) Singleton::eventManager().endNow(market.id);
        game.press("EventTerritoryCompletePopup/button_next");
        EXPECT_EQ(game.waitToSee("TerritoryDisplayPopup", 3), !isOver);
        EXPECT_EQ(ear.heard.size(), isOver);
        FLPopUpManager::closeAllPopUps();
        game.wait(1);
    }
}

TEST_F(Territory, the_rival_rests_once_the_round_is_won_until_the_next_one_is_found_at_a_start) {
    const EventDef& market = runMarket(game, QUICK);
    winStall(market, 0);
    changeProgress(
        "it",
        R"({"completedGoals": ["small", "medium", "large"], "claimedGoals": ["small", "medium", "large"]})");
    NamedPopups::queue("TerritoryDisplayPopup", {.eventId = "it"});
    game.wait(25);
    EXPECT_EQ(held(Rules::OWNER_RIVAL), 0);
    market.territory->init(market);
    game.wait(25);
    EXPECT_EQ(held(Rules::OWNER_RIVAL), 0);

    UserEventProgressVO::edit("it", [](auto& progress) { progress.territoryTime = 1; });
    market.territory->init(market);
    EXPECT_EQ(held(Rules::OWNER_NOBODY), 10);
    game.wait(11);
    EXPECT_EQ(held(Rules::OWNER_RIVAL), 1);
}

TEST_F(Territory, the_rival_of_the_carts_leaves_the_player_a_share) {
    const EventDef& carts = runMap("carts", R"({"minimap": {"territoryTimes": [20000, 30000]}})");
    UserEventProgressVO::edit("it", [](auto& progress) { progress.territoryTime = 1; });
    flowOf(carts).showMapPopup();
    game.wait(3);
    EXPECT_EQ(std::ranges::count(saved().territoryNodes,
                                 rt::Value(int(TerritoryEventLevelFlowManager::AI_CLAIMED))),
              3);
    EXPECT_EQ(game.textOf("statusText"), "Tebbin guards the marked cart for") << "one of its own";
}

TEST_F(Territory, whoever_lost_carts_overnight_is_told_how_many) {
    const EventDef& carts = runMap("carts", R"({"minimap": {"territoryTimes": [20000, 30000]}})");
    changeProgress("it", R"({"shownPopups": ["help"]})");
    UserEventProgressVO::edit("it", [](auto& progress) {
        progress.territoryNodes.assign(6, int(TerritoryEventLevelFlowManager::USER_CLAIMED));
        progress.territoryTime = EventClock::now() - 30'000;
    });
    flowOf(carts).showMapPopup();
    game.wait(6);
    EXPECT_EQ(game.textOf("statusText"), "Tebbin got 2 of yours! The next in");
}

TEST_F(Territory, the_rival_of_the_carts_makes_up_for_lost_time_and_the_marked_cart_stuns_it) {
    using Flow = TerritoryEventLevelFlowManager;
    const EventDef& carts =
        runMap("carts", R"({"minimap": {"territoryTimes": [20000, 30000], "maxTerritoryPercentage": 0.8}})");
    changeProgress("it", R"({"shownPopups": ["help"]})");
    UserEventProgressVO::edit("it",
                              [](auto& progress) { progress.territoryTime = EventClock::now() - 50'000; });
    flowOf(carts).showMapPopup();
    game.wait(3);
    EXPECT_EQ(std::ranges::count(saved().territoryNodes, rt::Value(int(Flow::AI_CLAIMED))), 3);
    EXPECT_NEAR(saved().territoryTime - EventClock::now(), 7000, 100);

    const int marked = saved().eventModPosition;
    EXPECT_EQ(Flow::difficultyOf(carts, marked), 5);
    game.press("node_" + std::to_string(marked));
    game.press("MiniMapEventPlayLevelPopup/button_next");
    game.waitForTheBoard();
    flowOf(carts).progressFlow();
    game.wait(3);
    EXPECT_EQ(saved().territoryNodes[std::size_t(marked)], int(Flow::USER_CLAIMED));
    EXPECT_TRUE(game.shows("stunnedStars"));
    EXPECT_FALSE(game.waitFor("node_" + std::to_string(marked), 0.1)) << "nobody is after it now";
    game.wait(29);
    EXPECT_EQ(saved().territoryStatus, Flow::RIVAL_ACTIVE);
    EXPECT_EQ(Flow::getNodeCount(saved()), 1);

    Recorder ear(EXIT_GAME);
    game.press("MinimapTerritoryPopup/button_close");
    game.wait(1);
    EXPECT_EQ(ear.heard.size(), 1);
}

}  // namespace
