// Trails, gates and the jar of points, without playing their levels.
#include "SampleMaps.h"
#include "features/events/maps/MinimapEventPopups.h"
#include "features/events/maps/PointsEventLevelFlowManager.h"
#include "features/events/maps/trail/MiniMapDisplayPopup.h"
#include "runtime/display/Image.h"
#include "services/SessionFlagsVO.h"
#include "services/player/LifeManager.h"
#include "support/Player.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

#include <gmock/gmock.h>

using namespace game;
using namespace test;
using namespace game::NotificationType;

namespace {

struct Trail : testing::Test {
    Player game;
    User& user = (game.toHub(30), Singleton::user());
    std::string& flow = Singleton::sessionFlags().minimapCurrentFlow;

    void open(const EventDef& event) {
        flowOf(event).showMapPopup();
        game.wait(3);
    }
    // Does what follows a won level: closes the open map, counts the win, and opens the map again.
    void win(const EventDef& event) {
        EventMapPopup::makeWayForALevel();
        FLPopUpManager::closeAllPopUps();
        game.wait(1);
        flowOf(event).progressFlow();
    }
};

TEST_F(Trail, blocks_of_goals_take_turns_from_one_event_to_the_next) {
    const std::pair<const char*, const char*> cases[] = {{R"("goalsAmount": [])", "abcde"},
                                                         {R"("goalsAmount": [2, 3])", "cde"},
                                                         {R"("goalsAmount": [2, 3], "baseTime": 900)", "cde"},
                                                         {R"("goalsAmount": [2, 3], "baseTime": 800)", "ab"},
                                                         {R"("goalsAmount": [4, 9], "baseTime": 2000)", "e"}};
    for (const auto& [rotation, expected] : cases) {
        const EventDef event =
            EventDef::from(rt::parseJson(std::string(R"({"startTime": 1000, "endTime": 1100, "minimap": {
                "goals": [{"id": "a"}, {"id": "b"}, {"id": "c"}, {"id": "d"}, {"id": "e"}], )") +
                                         rotation + "}}"));
        std::string ids;
        for (const EventGoalDef& goal : event.getGoals()) ids += goal.id;
        EXPECT_EQ(ids, expected) << rotation;
    }
}

TEST_F(Trail, no_prize_hangs_where_a_neighbours_pin_would_cover_it) {
    for (const char* theme : {"WetAndWild", "BnB"}) {
        open(runMap(theme, R"({"minLevel": 1})"));
        const auto stop = [this](std::size_t index) { return game.find("node" + std::to_string(index)); };
        const rt::Rect pin = game.find("node0/playerPin")->boundsIn(*stop(0));
        std::size_t prizes = 0;
        for (std::size_t i = 0; stop(i); ++i) {
            const auto prize = game.find("node" + std::to_string(i) + "/rewardContainerButton");
            for (const std::size_t neighbour : {i - 1, i + 1}) {
                if (!prize || !stop(neighbour)) continue;
                ++prizes;
                EXPECT_TRUE(pin.intersected(prize->boundsIn(*stop(neighbour))).empty())
                    << theme << ": the pin over " << neighbour << ", the prize of " << i;
            }
        }
        EXPECT_GE(prizes, 10u);
        FLPopUpManager::closeAllPopUps();
        game.wait(2);
    }
}

TEST_F(Trail, each_won_node_pays_once_and_the_last_ends_the_event) {
    const EventDef& river = runMap("WetAndWild", R"({"minimap": {"goals": [
        {"id": "a", "level": 90001, "rewards": [{"name": "coins", "amount": 7}]},
        {"id": "b", "level": 90002, "rewards": [{"name": "coins", "amount": 20}]}]}})");
    const int before = Player::coins();
    open(river);
    EXPECT_EQ(flow, "it");
    EXPECT_FALSE(game.reachablePointOf(*game.find("node1/containerButton")));

    win(river);
    EXPECT_EQ(Player::coins(), before + 7);
    river.checkForHardClose();  // must not count the same win again
    EXPECT_FALSE(saved().completed);
    game.wait(6);
    EXPECT_TRUE(game.reachablePointOf(*game.find("node1/containerButton"))) << "its prize has left";
    game.wait(2);
    EXPECT_TRUE(game.shows("node0/check"));
    EXPECT_EQ(saved().previousProgress, 1);
    game.press("node1/containerButton");
    EXPECT_EQ(user.currentLevelId(), 90002);

    win(river);
    game.wait(14);
    EXPECT_EQ(Player::coins(), before + 27);
    EXPECT_TRUE(saved().completed);
    EXPECT_FALSE(game.shows("MiniMapDisplayPopup"));
    EXPECT_EQ(flow, "");
    EXPECT_EQ(user.currentLevelId(), 30);
}

TEST_F(Trail, a_win_that_its_map_has_not_shown_counts_once_at_the_next_start) {
    const std::tuple<const char*, int, const char*, const char*> cases[] = {
        {"WetAndWild", 90001, "{}", "stop1"},
        {"firefly", 90021, R"({"count": 2, "currentProgress": 1})", "small"},
        {"carts", 90021, R"({"territoryNodes": [1, 0, 2], "currentProgress": 1})", "small"}};
    for (const auto& [theme, level, progress, goal] : cases) {
        SCOPED_TRACE(theme);
        const EventDef& event = runMap(theme, R"({"minLevel": 1})");
        changeProgress("it", progress);
        flowOf(event).startFlow();
        const int before = Player::coins();
        EXPECT_TRUE(event.onLevelWin(level, "it"));
        flow.clear();
        for (int starts = 0; starts < 2; ++starts) event.checkForHardClose();
        EXPECT_THAT(saved().claimedGoals, testing::ElementsAre(goal));
        EXPECT_EQ(Player::coins(), before + 10);
        const bool isDrawn = !event.minimap->levelBank.empty();
        EXPECT_EQ(std::ranges::count(saved().playedLevels, level), isDrawn) << "it is not drawn again soon";
        Singleton::eventManager().wipeAllEventProgress();
    }
}

TEST_F(Trail, a_loss_counts_only_in_its_flow_and_may_lead_back_to_the_start) {
    const EventDef& river = runMap(
        "WetAndWild", R"({"minLevel": 1, "minimap": {"saveProgress": false, "hardLevels": "node_keyhole"}})");
    changeProgress("it", R"({"currentProgress": 4, "previousProgress": 4, "eventModPosition": 4})");
    EXPECT_FALSE(river.onLevelFail(90005, ""));
    flow = "it";
    EXPECT_TRUE(river.onLevelFail(90005, "it"));
    EXPECT_EQ(saved().currentProgress, 0);
    EXPECT_EQ(saved().totalResets, 1);
    EXPECT_NE(saved().eventModPosition, 4);

    open(river);
    EXPECT_EQ(saved().previousProgress, 0);
    EXPECT_FALSE(game.reachablePointOf(*game.find("node1/containerButton")));
    EXPECT_TRUE(MiniMapDisplayPopup::testInstance.lock()->testOpenLevel());
    EXPECT_EQ(user.currentLevelId(), 90001);
}

TEST_F(Trail, another_try_where_a_loss_leads_back_to_the_start_is_one_at_the_first_stop) {
    const EventDef& river = runMap("WetAndWild", R"({"minLevel": 1, "minimap": {"saveProgress": false}})");
    changeProgress("it", R"({"currentProgress": 1, "previousProgress": 1})");
    BootstrapConfig::getLevelDictionary().find(90002)->setMoves(1);
    open(river);
    game.press("node1/containerButton");
    game.press("MiniMapEventPlayLevelPopup/button_next");
    game.swipeOnce();
    game.giveUp();
    game.press("RetryRevampPopup/replayButton");
    game.press("MiniMapEventPlayLevelPopup/button_next");
    game.waitForTheBoard();
    EXPECT_EQ(user.currentLevelId(), 90001);
}

TEST_F(Trail, the_hard_node_is_announced_once_even_if_the_trail_is_walked_anew) {
    const EventDef& river = runMap(
        "WetAndWild",
        R"({"minLevel": 1, "minimap": {"saveProgress": false, "hardLevels": "node_keyhole", "hardLevelsLevel": 1}})");
    open(river);
    win(river);
    EXPECT_TRUE(game.waitToSee("EventHardLevelsPopup", 10));
    flow = "it";
    river.onLevelFail(90002, "it");
    win(river);  // wins the first node again
    EXPECT_EQ(saved().completedGoals.size(), 1);
    EXPECT_FALSE(game.waitToSee("EventHardLevelsPopup", 10));
}

TEST_F(Trail, a_map_of_teams_starts_anew_at_each_visit_if_its_nodes_can_be_replayed) {
    for (const auto& [replayable, reached] : {std::pair("", 3), {"all", 0}}) {
        const EventDef& tug = runMap(
            "tug", std::string(R"({"minimap": {"replayableNodes": ")").append(replayable).append("\"}}"));
        changeProgress("it", R"({"currentProgress": 3, "previousProgress": 3, "teamPicked": true})");
        open(tug);
        EXPECT_EQ(saved().currentProgress, reached);
        EXPECT_EQ(saved().previousProgress, reached);
        FLPopUpManager::closeAllPopUps();
        game.wait(2);
    }
}

TEST_F(Trail, the_second_pass_is_announced_before_the_prize_and_stands_for_the_later_goals) {
    const EventDef& river =
        runMap("WetAndWild", R"({"minimap": {"rerunLevel": 5, "mapAssetRerun": "trail_map_hill"}})");
    changeProgress("it", R"({"currentProgress": 4, "previousProgress": 4})");
    flow = "it";
    win(river);
    game.wait(2);
    EXPECT_FALSE(saved().hasClaimed("stop5"));
    game.press("EventRerunPopup/okayBtn");
    game.wait(8);
    EXPECT_TRUE(saved().hasClaimed("stop5"));
    EXPECT_FALSE(game.shows("node5") || game.shows("check"));
    game.press("node0/containerButton");
    EXPECT_EQ(user.currentLevelId(), 90006);
}

TEST_F(Trail, a_link_counts_its_own_block_and_leads_to_a_part_of_the_map_within_the_flow) {
    Singleton::bootstrapConfig().storeLayout(
        "links", rt::parseJson(R"({"designWidth": 640, "frame": [0, 0, 640, 1136], "layout": {"children": [
        {"cls": "Scroller", "name": "_scrollContainer", "size": [640, 400], "children": [{"children": [{"name": "level", "at": [320, 200]}]}]},
        {"cls": "ContainerButton", "name": "link_1", "at": [320, 700], "children": [
            {"cls": "Quad", "size": [100, 100]}, {"style": "number", "name": "amount"}, {"texture": "check", "name": "check_icon"}]},
        {"style": "closeButton", "name": "_button_close", "at": [590, 900]}]}})"));
    const EventDef& river =
        runMap("WetAndWild", R"({"minimap": {"dispLayout": "links", "linkedMapLayout": "trail_map_river",
        "mapLinks": ["low", "high"], "mapLinkAmounts": [2, 10], "hardLevels": "node_keyhole"}})");
    changeProgress("it", R"({"completedGoals": ["stop1", "stop2", "stop3"], "eventModPosition": 2})");
    open(river);
    EXPECT_EQ(game.textOf("link_1/amount"), "1/8");
    EXPECT_TRUE(game.shows("link_1/hardMarker"));
    game.press("link_1");
    game.wait(1);
    EXPECT_FALSE(game.shows("link_1"));
    game.press(rt::Key::Back);
    game.wait(1);
    EXPECT_TRUE(game.shows("link_1"));
    EXPECT_EQ(flow, "it");
}

TEST_F(Trail, the_components_that_it_pays_show_beside_their_collectible) {
    Singleton::bootstrapConfig().storeLayout(
        "pieces", rt::parseJson(R"({"designWidth": 640, "frame": [0, 0, 640, 1136], "layout": {"children": [
        {"cls": "Scroller", "name": "_scrollContainer", "size": [640, 400], "children": [{"children": [{"name": "level", "at": [320, 200]}]}]},
        {"texture": "check", "name": "_component0", "at": [100, 700], "size": [90, 90]},
        {"texture": "check", "name": "_component1", "at": [200, 700], "size": [90, 90]},
        {"texture": "check", "name": "_collectibleImage", "at": [400, 700], "size": [90, 90]},
        {"style": "label", "name": "_titleTF", "at": [400, 800], "size": [300, 40]},
        {"style": "closeButton", "name": "_button_close", "at": [590, 900]}]}})"));
    const EventDef& river = runMap("WetAndWild", R"({"minimap": {"dispLayout": "pieces", "goals": [
        {"id": "a", "level": 90001, "rewards": [{"type": "component", "name": "C2-C-1001", "asset": "C2-C-1001", "amount": 1}]},
        {"id": "b", "level": 90002, "rewards": [{"type": "component", "name": "C3-C-1001", "asset": "C3-C-1001", "amount": 1}]}]}})");
    const auto introduction = rt::make<EventWetIntroPopup>(river);
    introduction->displayPopUp();
    game.wait(1);
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
    introduction->closePopUp();
    game.wait(1);
    open(river);
    const auto pictureAt = [this](const char* place) {
        return std::string(game.the<rt::Image>(place).texture().name().text());
    };
    EXPECT_EQ(pictureAt("component0"), "unearned_component");
    EXPECT_EQ(pictureAt("component1"), "unearned_component");
    EXPECT_EQ(pictureAt("collectibleImage"), "C-1001");
    EXPECT_EQ(game.textOf("titleTF"), "Pot Lid");
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

TEST_F(Trail, a_stop_s_prize_is_shown_also_where_the_event_names_no_popups) {
    open(runMap("WetAndWild", R"({"popups": {}})"));
    game.press("button_help");
    game.press("EventRewardInfoPopup/playBtn");
}

TEST_F(Trail, without_a_heart_a_node_starts_nothing) {
    open(runMap("WetAndWild"));
    while (Player::hearts() > 0) Singleton::lifeManager().spendALife();
    Recorder ear(REQUEST_START_GAME);
    game.press("node0/containerButton");
    EXPECT_TRUE(game.waitToSee("OutOfLivesPopUp", 2));
    EXPECT_THAT(ear.heard, testing::IsEmpty());
}

TEST_F(Trail, any_way_home_ends_the_flow) {
    const EventDef& river = runMap("WetAndWild");
    open(river);
    game.press(rt::Key::Back);
    game.wait(3);
    EXPECT_FALSE(game.shows("MiniMapDisplayPopup"));
    EXPECT_EQ(flow, "");

    flowOf(river).startFlow();
    bus().send(EXIT_GAME);
    EXPECT_EQ(flow, "");
}

TEST_F(Trail, a_gate_wants_its_keys_and_opens_once) {
    const EventDef& hill = runMap("BnB");
    changeProgress("it", R"({"currentProgress": 5, "previousProgress": 5, "keys": 2})");
    open(hill);
    Recorder ear(REQUEST_START_GAME);
    game.press("node5/containerButton");
    game.press("BuyKeysPopup/button_buy");
    game.wait(1);
    EXPECT_EQ(game.textOf("keysAmount"), "5");

    while (Player::hearts() > 0) Singleton::lifeManager().spendALife();  // this level costs keys, not a heart
    game.tap("node5/containerButton");
    game.wait(1);
    game.tap("node5/containerButton");
    game.tap("MiniMapDisplayPopup/button_close");
    EXPECT_EQ(game.textOf("keysAmount"), "2");
    EXPECT_TRUE(game.shows("flyingKey") && ear.heard.empty());
    bus().send(ACTIVATE);
    game.wait(5);
    EXPECT_EQ(ear.heard.size(), 1);
    EXPECT_FALSE(game.shows("flyingKey"));
    EXPECT_EQ(saved().keys, 5);  // keys are only spent at the first move
}

TEST_F(Trail, keys_are_offered_only_as_long_as_their_event_lasts) {
    for (const char* offer : {"BuyKeysPopup", "EnoughKeysPopup"}) {
        closeWhatComes(game);
        runMap("BnB");
        Singleton::eventManager().watch("it");  // as its badge does
        NamedPopups::queue(offer, {.eventId = "it"});
        ASSERT_TRUE(game.waitToSee(offer, 5));
        game.runtime().enterBackground();
        game.runtime().step(31 * 3600);
        game.runtime().enterForeground();
        game.wait(1);
        EXPECT_FALSE(game.shows(offer)) << offer;
    }
}

TEST_F(Trail, a_run_gets_harder_and_repeats_none_of_the_last_five_levels) {
    const EventDef& jar =
        runMap("firefly", R"({"minimap": {"levelBank": [90021, 90022, 90027, 90028, 90033, 90034]}})");
    auto& runs = Singleton::eventManager().pointsEventLevelFlowManager(jar);
    runs.startFlow();
    const auto difficulty = [this] {
        return BootstrapConfig::getLevelDictionary().find(user.currentLevelId())->difficulty;
    };
    runs.playLevel();
    EXPECT_EQ(difficulty(), 1);
    runs.doubleDown();
    EXPECT_EQ(difficulty(), 2);

    for (const int level : {90034, 90021, 90022, 90027, 90028, 90033}) runs.setLevelPLayed(level);
    runs.playLevel();
    EXPECT_EQ(user.currentLevelId(), 90034);

    const rt::Value weights = rt::parseJson(
        R"([{"percent": 30, "difficulty": 3}, {"percent": 9}, {"percent": 10, "difficulty": 4}])");
    for (const auto& [chance, expected] : {std::pair{29, 3}, {30, 4}, {39, 4}, {40, 0}})
        EXPECT_EQ(PointsEventLevelFlowManager::getDifficultyFromWeights(chance, weights), expected) << chance;
}

TEST_F(Trail, the_jar_comes_back_after_its_prizes_and_not_under_them) {
    const EventDef& jar = runMap("firefly");
    changeProgress("it", R"({"count": 4})");
    flowOf(jar).startFlow();
    flowOf(jar).progressFlow();
    game.wait(2);
    EXPECT_TRUE(saved().hasClaimed("small"));
    EXPECT_FALSE(game.shows("MinimapPointsPopup"));
    EXPECT_TRUE(game.waitToSee("MinimapPointsPopup", 10));
}

TEST_F(Trail, banked_points_pay_every_goal_that_they_reach) {
    const EventDef& jar = runMap("firefly");
    changeProgress("it", R"({"count": 20, "currentProgress": -1})");
    flowOf(jar).startFlow();
    flowOf(jar).progressFlow();
    EXPECT_EQ(saved().claimedGoals.size(), 3);
    EXPECT_EQ(saved().count, 15);
    game.wait(26);
    EXPECT_EQ(flow, "");
    EXPECT_FALSE(game.shows("MinimapPointsPopup"));
}

}  // namespace
