// The events' own popups before and after a level.
// Covers EventPlayLevelPopups, EventFailedPopups, EventWonPopups and PotPopups.
#include "SampleEvents.h"
#include "features/events/EventClock.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "features/level/boosters/ChosenBoosters.h"
#include "features/level/keepplaying/legacy/AreYouSurePopup.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NextLevelDef.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/StoreNotifications.h"
#include "ui/popups/FLPopUpManager.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace game::NotificationType;
using namespace test;
using testing::ElementsAre, testing::IsEmpty;

class EventLevelPopups : public testing::Test {
protected:
    EventLevelPopups() {
        game.toHub(12);
        game.toLevel(4);
        game.waitForTheBoard();
    }
    void show(std::string_view popup) { showForLevel4(game, popup); }
    std::string pictureOf(std::string_view name) {
        return std::string(game.the<rt::Image>(name).texture().name());
    }

    static std::string flow() { return Singleton::sessionFlags().minimapCurrentFlow; }
    void closeAll() {
        game.wait(3);  // until the clouds are gone
        FLPopUpManager::closeAllPopUps();
        game.wait(7);
    }
    static UserEventProgressVO saved() { return UserEventProgressVO::of("e"); }

    Player game;
};

TEST_F(EventLevelPopups, a_node_is_named_by_its_place_and_played_without_ending_the_flow) {
    const EventDef& trail = run(TRAIL);
    progress([](auto& saved) { saved.currentProgress = 1; });
    Singleton::eventManager().mapFlowOf(trail).playLevel(-1, true);
    game.wait(1);
    EXPECT_EQ(game.textOf("text_header"), "Level 2");
    Recorder ear(CANCEL_PREGAME);
    game.press(rt::Key::Back);
    game.wait(1);
    EXPECT_EQ(flow(), "");
    EXPECT_EQ(ear.heard.size(), 1);

    std::string playedFor;
    ear.probe->on(bus(), START_GAME,
                  [&](const StartGameDef& start) { playedFor = start.levelDef->sourceType; });
    NamedPopups::display("MiniMapDisplayPopup", {.eventId = "e"});
    show("MiniMapEventPlayLevelPopup");
    game.press("button_next");
    game.wait(1);
    EXPECT_FALSE(game.shows("MiniMapDisplayPopup"));
    EXPECT_EQ(flow(), "e");
    EXPECT_EQ(playedFor, "LTM");
}

TEST_F(EventLevelPopups, a_team_s_node_cannot_be_begun_after_its_round) {
    run(TEAMS + R"(, "endTime": )" + std::to_string(std::int64_t(EventClock::now()) + 4000));
    progress([](auto& saved) { saved.currentProgress = 2; });
    Recorder ear(START_GAME, CANCEL_PREGAME);
    show("TeamVsTeamPlayLevelPopup");
    EXPECT_EQ(game.textOf("teamScore"), "30");
    EXPECT_EQ(pictureOf("teamImage"), "team_banner_red");
    bus().send(TVT_ROUND_END);
    game.wait(1);
    EXPECT_FALSE(game.shows("TeamVsTeamPlayLevelPopup"));

    show("TeamVsTeamPlayLevelPopup");
    game.wait(4);
    game.press("button_next");
    game.wait(1);
    EXPECT_THAT(ear.heard, IsEmpty());
}

TEST_F(EventLevelPopups, the_boosters_picked_in_one_that_is_closed_are_not_for_the_next_level) {
    Singleton::user().adjustBooster(User::PREGAME_BOOSTER, "plus_extra_moves", 1);
    for (const auto& [event, popup] :
         {std::pair(TRAIL, "MiniMapEventPlayLevelPopup"), std::pair(TEAMS, "TeamVsTeamPlayLevelPopup"),
          std::pair(MARKET, "TerritoryPlayLevelPopup")}) {
        run(event);
        show(popup);
        game.press("booster_instance_0");
        const std::vector<std::string>& chosen = Singleton::service<ChosenBoosters>().types();
        EXPECT_THAT(chosen, ElementsAre("plus_extra_moves"));
        game.press("button_close");
        game.wait(1);
        EXPECT_THAT(chosen, IsEmpty()) << popup;
        closeAll();
    }
}

TEST_F(EventLevelPopups, a_stall_is_tried_again_only_in_the_round_in_which_it_was_begun) {
    run(MARKET);
    rivalHoldsTheStall(true);
    show("TerritoryPlayLevelPopup");
    EXPECT_EQ(game.textOf("text_header"), "Level 2");
    EXPECT_TRUE(game.showsText("for 3 minutes"));
    game.press("button_next");
    EXPECT_EQ(saved().territoryRoundIndex, 1);
    game.wait(3);
    game.waitForTheBoard();

    Recorder ear(REQUEST_START_GAME, EXIT_GAME);
    progress([](auto& saved) { saved.territoryRoundIndex = 0; });
    show("TerritoryLevelFailedPopup");
    game.press("containerButtonReplay");
    game.wait(1);
    EXPECT_THAT(ear.heard, IsEmpty());

    progress([](auto& saved) { saved.territoryRoundIndex = 1; });
    show("TerritoryLevelFailedPopup");
    game.press("containerButtonReplay");
    EXPECT_THAT(ear.heard, ElementsAre("requestStartGame"));

    closeAll();
    ear.heard.clear();
    const_cast<EventDef&>(run(MARKET)).expired = true;
    show("TerritoryLevelFailedPopup");
    game.press("TerritoryLevelFailedPopup/button_close");
    EXPECT_THAT(ear.heard, ElementsAre("exitGame"));
}

TEST_F(EventLevelPopups, a_win_shows_the_keys_that_its_level_has_brought_whatever_its_stars) {
    run(GATES, Flow::MainMap);
    Singleton::user().setKeyLevelValue(Singleton::user().currentMapLevel(), 2, "e");
    show("CurrencyKeyEventCompletedPopup");
    EXPECT_TRUE(game.shows("key1"));
    EXPECT_FALSE(game.shows("key2"));
}

TEST_F(EventLevelPopups, a_loss_leads_back_to_the_map_or_out_of_an_event_that_is_over) {
    for (const bool over : {false, true}) {
        const_cast<EventDef&>(run(GATES)).expired = over;
        show("BnBLevelFailedPopup");
        EXPECT_EQ(game.textOf("bodyText") == "Time's up!", over);
        game.press("nextButton");
        game.wait(2);
        EXPECT_EQ(game.shows("MiniMapDisplayPopup"), !over);
        closeAll();
    }

    for (const bool over : {false, true}) {
        const_cast<EventDef&>(run(TEAMS)).expired = over;
        show("TvtLevelFailedPopup");
        EXPECT_EQ(pictureOf("TvtLevelFailedPopup/image"), "team_banner_blue");
        game.press(rt::Key::Back);
        game.wait(2);
        EXPECT_EQ(game.shows("MiniMapDisplayPopup"), !over);
        EXPECT_EQ(flow(), over ? "" : "e");
        closeAll();
    }
}

TEST_F(EventLevelPopups, a_won_node_shows_the_frame_of_its_stretch) {
    for (const int node : {0, 1, 2}) {
        run(TRAIL);
        progress([node](auto& saved) { saved.currentProgress = node; });
        show("MultiImageLevelCompletePopup");
        for (const int frame : {0, 1, 2})
            EXPECT_EQ(game.shows("image" + std::to_string(frame + 1)), frame == node);
        game.press("button_next");
        game.wait(1);
        EXPECT_EQ(saved().currentProgress, node + 1);
        closeAll();
    }
}

TEST_F(EventLevelPopups, the_score_counts_up_and_a_goal_that_it_has_passed_is_paid_once) {
    run(HARVEST, Flow::MainMap);
    progress([](auto& saved) {
        saved.previousPvpScore = 350;
        saved.pvpScore = 700;
        saved.complete("s");
    });
    const int coins = Player::coins();
    Recorder ear(NEXT_LEVEL);
    for (int time = 0; time < 2; ++time) {
        const auto popup = NamedPopups::display("CollectionEventCompletedPopup",
                                                {.eventId = "e", .levelId = 4, .subject = "ignoreExit"});
        EXPECT_EQ(game.textOf("collectibleScore"), "350");
        game.wait(2);
        EXPECT_EQ(game.textOf("collectibleScore"), "700");
        EXPECT_FLOAT_EQ(game.the<rt::DisplayObject>("collectedBar").scaleX(), 0.5f);
        EXPECT_FALSE(game.shows("keyBanner"));
        popup->closePopUp();
        game.wait(8);
        EXPECT_EQ(Player::coins(), coins + 10);
    }
    EXPECT_THAT(ear.heard, IsEmpty());
}

TEST_F(EventLevelPopups, the_showboat_s_pot_is_bet_or_banked_and_a_full_one_only_banked) {
    const EventDef& showboat = run(SHOWBOAT, Flow::MainMap);
    Recorder ear(NEXT_LEVEL), starts(REQUEST_START_GAME);
    showboat.pointCollector->totalPoints = 4;
    show("CollectorWinPopup");
    game.press("betButton");
    game.wait(1);
    EXPECT_EQ(showboat.pointCollector->temporaryPoints, 8);
    EXPECT_EQ(starts.heard.size(), 1);
    EXPECT_THAT(ear.heard, IsEmpty());

    showboat.pointCollector->totalPoints = 1000;
    show("CollectorWinPopup");
    EXPECT_FALSE(game.shows("betButton"));
    game.press("button_next");
    EXPECT_EQ(showboat.progress().count, 1000);
    EXPECT_EQ(showboat.pointCollector->totalPoints, 0);
    EXPECT_EQ(ear.heard.size(), 1);
}

TEST_F(EventLevelPopups, closing_the_showboat_s_popup_banks_the_pot) {
    const EventDef& showboat = run(SHOWBOAT, Flow::MainMap);
    const std::function<void()> ways[] = {[this] { game.press("button_close"); },
                                          [] { bus().send(FORCE_CLOSE_POPUPS); }};
    int banked = 0;
    for (const auto& close : ways) {
        showboat.pointCollector->totalPoints = 4;
        show("CollectorWinPopup");
        close();
        game.wait(1);
        EXPECT_EQ(showboat.progress().count, banked += 4);
        EXPECT_EQ(showboat.pointCollector->totalPoints, 0);
    }
}

TEST_F(EventLevelPopups, fireflies_are_banked_at_the_press_and_the_flow_moves_on_once) {
    const EventDef& jar = run(FIREFLIES);
    jar.pointCollector->totalPoints = 2;
    progress([](auto& saved) { saved.count = 2; });
    show("PointsEventWinPopup");
    EXPECT_EQ(game.textOf("doubleText"), "4");
    EXPECT_FALSE(game.shows("indicator1"));
    EXPECT_NEAR(game.the<rt::DisplayObject>("pointsBar").scaleX(), 0.2, 1e-3);
    game.press("button_next");
    EXPECT_EQ(saved().count, 4);
    game.wait(1.4);
    EXPECT_NEAR(game.the<rt::DisplayObject>("pointsBar").scaleX(), 0.37, 1e-3);
    bus().send(FORCE_CLOSE_POPUPS);
    game.wait(3);
    EXPECT_THAT(saved().playedLevels, ElementsAre(4));
    EXPECT_EQ(saved().currentProgress, 0);
    EXPECT_TRUE(saved().hasClaimed("a"));
    ASSERT_TRUE(game.waitToSee("MinimapPointsPopup", 10));
    game.wait(1);
    closeAll();
    EXPECT_EQ(jar.pointCollector->totalPoints, 0);
    progress([](auto& saved) { saved.lastLevelWon = true; });
    jar.checkForHardClose();
    EXPECT_EQ(saved().count, 4);

    jar.pointCollector->totalPoints = 2;
    show("PointsEventWinPopup");
    game.press("button_double");
    game.wait(1);
    EXPECT_EQ(saved().currentProgress, 1);
    EXPECT_EQ(Singleton::user().currentLevelId(), 6);
    EXPECT_EQ(saved().count, 4);
    EXPECT_EQ(jar.pointCollector->totalPoints, 2);
}

TEST_F(EventLevelPopups, a_pot_that_fills_the_jar_or_comes_after_the_end_cannot_be_doubled) {
    for (const bool over : {false, true}) {
        const EventDef& jar = run(FIREFLIES);
        const_cast<EventDef&>(jar).expired = over;
        jar.pointCollector->totalPoints = 2;
        progress([&](auto& saved) { saved.count = over ? 0 : jar.getGoals().back().amount - 2; });
        show("PointsEventWinPopup");
        EXPECT_TRUE(game.shows("collectBox"));
        EXPECT_FALSE(game.shows("button_double"));
        closeAll();
    }
}

TEST_F(EventLevelPopups, who_is_asked_again_is_told_the_try_and_may_still_give_up) {
    game.swipeOnce();
    Singleton::user().setLevelValue("statsAttempts", 4, 2);
    pass("offers", "zivuzodedu");
    Singleton::user().setFeatureData("SessionQuantitySale", "sales.zivuzodedu", 4);
    game.open<AreYouSurePopup>(4, "", "first_try_are_you_sure_popup");
    EXPECT_EQ(Singleton::user().getFeatureData("SessionQuantitySale", "sales.zivuzodedu"), 4);
    EXPECT_TRUE(game.showsText("second try"));
    EXPECT_FALSE(game.shows("firstTryContainer"));
    game.press("button_close");
    EXPECT_TRUE(game.waitToSee("LevelEndSlider", 2));
}

}  // namespace
