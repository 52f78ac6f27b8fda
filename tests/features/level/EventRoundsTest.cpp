// What the popups around a level do differently while a live event runs.
// Covers EventParts.
#include "Rounds.h"
#include "features/events/maps/EventMapPopup.h"
#include "features/level/keepplaying/legacy/LostList.h"
#include "features/level/keepplaying/legacy/PreFailSlider.h"
#include "features/level/popups/before/FTWBottomEventsElement.h"
#include "features/level/popups/classic/LevelCompletedBasePopup.h"
#include "features/level/popups/classic/LevelFailedBasePopup.h"
#include "features/level/popups/classic/MainMapEventPlayLevelPopup.h"
#include "features/level/popups/wheels/BonusMultSpinner.h"
#include "runtime/display/Image.h"
#include "services/SessionFlagsVO.h"
#include "services/player/RoundRecord.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

using namespace game;
using namespace test;

namespace {

using Names = std::vector<std::string>;

constexpr const char* TRAIL =
    R"("type": "LTM", "minimap": {"dispLayout": "trail_map_river", "goals": [{"id": "a"}, {"id": "b"}, {"id": "c"}]})";

struct EventRounds : testing::Test {
    Player game;
    EventManager& events = (game.toHub(12), Singleton::eventManager());

    // Makes this the only event, and plays on its map.
    void play(const std::string& members) {
        endEvents();
        activate(R"({"id": "e", )" + members + "}");
        Singleton::sessionFlags().minimapCurrentFlow = "e";
    }
    void endEvents() {
        events.deactivateEvents();

        Singleton::sessionFlags().minimapCurrentFlow.clear();
    }
    static void reachNode(int node) {
        UserEventProgressVO::edit("e", [node](auto& progress) { progress.currentProgress = node; });
    }
    // The messages that the popup sends when that button is pressed, and "map" if a map opens.
    Names outcomeOf(std::string_view button) {
        Recorder ear;
        for (const rt::Name name : {rt::Name("nextLevel"), rt::Name("backToMap"), rt::Name("exitGame"),
                                    rt::Name("replayGame"), rt::Name("requestStartGame")})
            ear.listenFor(name);
        game.press(button);
        Names outcome = ear.heard;

        if (EventMapPopup::isUp()) outcome.push_back("map");
        endEvents();
        game.wait(3);
        bus().send(NotificationType::FORCE_CLOSE_POPUPS);
        game.wait(3);
        return outcome;
    }
};

TEST_F(EventRounds, a_win_leads_on_as_the_map_wants_it) {
    const struct {
        const char* event;
        bool roundHasChanged;
        const char* button;
        Names outcome;
    } cases[] = {
        {TRAIL, false, "button_next", {"map"}},
        {TRAIL, false, "button_close", {"backToMap", "map"}},
        {R"("type": "TVT", "tvt": {})", true, "button_next", {"exitGame", "backToMap"}},
        {R"("type": "CPE")", false, "button_close", {}},
        {R"("type": "LTM", "expired": true)", false, "button_next", {"nextLevel"}},
    };
    for (const auto& [event, roundHasChanged, button, outcome] : cases) {
        play(event);
        UserEventProgressVO::edit("e", [later = roundHasChanged](auto& progress) {
            progress.currentRoundIndex = progress.previousRoundIndex + later;
        });
        game.open<LevelCompletedBasePopup>(LevelResult{levelNumber(12), 1000, 1});
        EXPECT_EQ(outcomeOf(button), outcome) << event;
    }
}

TEST_F(EventRounds, a_win_shows_how_far_along_the_map_it_was) {
    for (const auto& [node, picture] :
         {std::pair{4, "header_path"}, {5, "header_krzd"}, {8, "header_krzd"}, {9, "header_boss"}}) {
        play(
            R"("type": "LTM", "minimap": {"dispLayout": "trail_map_river", "goals": [{}, {}, {}, {}, {}, {}, {}, {}, {}, {}]}, "popups": {"complete":
            {"images": ["header_path", "header_krzd", "header_boss"], "texts": ["full", "full", "you_label"]}})");
        reachNode(node);
        game.open<LevelCompletedBasePopup>(LevelResult{levelNumber(12), 1000, 1});
        EXPECT_EQ(game.the<rt::Image>("image").texture().name().text(), std::string(picture)) << node;
        EXPECT_EQ(game.textOf("text_current_score"), node == 9 ? "You" : "Full");
        EXPECT_TRUE(game.shows("level_star_filled0") && !game.shows("level_star_filled1"));
        EXPECT_EQ(game.textOf("text_header"), "Level " + std::to_string(node + 1));
        outcomeOf("button_next");
    }
}

TEST_F(EventRounds, a_loss_is_replayed_or_left_as_the_map_wants_it) {
    constexpr const char *REPLAY = "containerButtonReplay", *EXIT = "button_close";
    const struct {
        const char *event, *button;
        Names outcome;
    } cases[] = {
        {R"("type": "EOC", "eoc": {})", REPLAY, {"requestStartGame"}},
        {R"("type": "ETT", "territory": {})", REPLAY, {"requestStartGame"}},
        {R"("type": "LTM", "minimap": {"saveProgress": false, "goals": [{"level": 12}]})",
         REPLAY,
         {"requestStartGame"}},
        {R"("type": "LTM", "minimap": {})", REPLAY, {"replayGame", "requestStartGame"}},
        {R"("type": "LTM", "minimap": {"currency": "key", "goals": [{}]})",
         REPLAY,
         {"backToMap", "nextLevel"}},
        {TRAIL, EXIT, {"map"}},
        {R"("type": "LTM", "minimap": {"dispLayout": "trail_map_river"}, "fakePvp": {"showPvpLevel": 0})",
         EXIT,
         {"map"}},
        {R"("type": "CPE", "minimap": {"dispLayout": "event_firefly_map_popup"})", EXIT, {"map"}},
        {R"("type": "TVT")", EXIT, {"backToMap", "exitGame"}},
    };
    for (const auto& [event, button, outcome] : cases) {
        play(event);
        game.open<GenericLevelFailedPopup>(levelNumber(12), "e");
        EXPECT_EQ(game.textOf("GenericLevelFailedPopup/title"), "Level 1");
        EXPECT_THAT(outcomeOf(button), testing::UnorderedElementsAreArray(outcome)) << event;
    }

    activate(R"({"id": "over", "expired": true})");
    LevelDef ofThatEvent = levelNumber(12);
    ofThatEvent.source = "over";
    game.open<LevelFailedBasePopup>(ofThatEvent, "over");
    EXPECT_EQ(outcomeOf(REPLAY), (Names{"exitGame", "backToMap"}));
}

TEST_F(EventRounds, a_loss_empties_the_jar_of_points) {
    play(R"("type": "CPE")");
    reachNode(3);
    game.open<LevelFailedBasePopup>(levelNumber(12), "e");
    EXPECT_EQ(UserEventProgressVO::of("e").currentProgress, 0);
}

TEST_F(EventRounds, giving_up_asks_again_where_something_is_at_stake) {
    static constexpr const char *FIRST_TRY = "firstTryText", *TERRITORY = "AreYouSurePopup/title",
                                *OWN = "RevampStorePopup", *NOBODY = "";
    const struct {
        const char* event;
        bool inItsFlow;
        int attempts;
        const char* asker;
    } cases[] = {
        {R"("type": "TVT")", true, 2, OWN},
        {R"("type": "TVT")", false, 2, NOBODY},
        {R"("eoc": {})", false, 3, OWN},
        {R"("type": "HRE", "pointCollector": {})", false, 3, OWN},
        {R"("territory": {})", true, 3, TERRITORY},
        {R"("winstreak": {})", false, 2, FIRST_TRY},
        {R"("expired": true)", false, 2, FIRST_TRY},
        {R"("expired": true)", false, 3, NOBODY},
    };
    pass("features", "firstTryWin");
    for (const auto& [event, inItsFlow, attempts, asker] : cases) {
        game.toLevel(12);
        game.waitForTheBoard();
        play(event + std::string(R"(, "popups": {"areyousure": {"class": "RevampStorePopup"}})"));
        if (!inItsFlow) Singleton::sessionFlags().minimapCurrentFlow.clear();
        Singleton::user().setLevelValue("statsAttempts", 12, attempts);
        game.open<PreFailSlider>(levelNumber(12));
        game.press("giveup_button");
        game.wait(0.5);
        for (const char* each : {OWN, TERRITORY, FIRST_TRY})
            EXPECT_EQ(game.shows(each), each == asker) << event;
        endEvents();
        bus().send(NotificationType::FORCE_CLOSE_POPUPS);
        game.wait(3);  // closing AreYouSurePopup gives the level up
        bus().send(NotificationType::FORCE_CLOSE_POPUPS);
        game.toHub(12);
    }
}

TEST_F(EventRounds, each_event_lists_what_it_would_lose) {
    const std::pair<const char*, std::vector<PreFailItem::Entry>> cases[] = {
        {R"("type": "TVT", "minimap": {"goals": [{}, {"rewards": [{"name": "coins", "amount": 9}]}]})",
         {{9, "b"}}},
        {R"("type": "CPE", "pointCollector": {"pointsMinCap": 6})", {{6, "b"}}},
        {R"("type": "LTM", "minimap": {"saveProgress": false})", {{1, "b"}}},
        {R"("type": "LTM", "minimap": {"currency": "key"})", {}},
        {R"("type": "WSE", "winstreak": {"goals": [{"amount": 2}]})", {}},
    };
    for (const auto& [event, lost] : cases) {
        play(event + std::string(R"(, "badgeImage": "b")"));
        reachNode(1);
        if (const auto& pot = events.flowEvent()->pointCollector) pot->pointsAccumulated = pot->pointsMinCap;
        EXPECT_EQ(listWhatIsLost(levelNumber(12), {}), lost) << event;
    }
}

TEST_F(EventRounds, the_leagues_tag_shows_the_step_of_whoever_is_registered) {
    activate(A_LEAGUE);
    for (const auto& [registered, step, tag] : {std::tuple{false, 0, ""}, {true, 0, "x1"}, {true, 7, "x2"}}) {
        UserEventProgressVO::edit("league", [=](auto& progress) {
            progress.registered = registered;
            progress.currentPointSystem = step;
        });
        game.open<RegularPlayLevelPopup>(levelNumber(12));
        EXPECT_EQ(game.shows("vessaPreGameIcon") ? game.textOf("weekendLeagueWinStreakText") : "", tag);
        game.press("button_close");
        game.wait(1);
    }
}

TEST_F(EventRounds, the_pot_says_what_the_next_win_is_worth) {
    for (const auto& [points, worth] : {std::pair{1, "2"}, {4, "12"}}) {
        play(R"("type": "HRE", "pointCollector": {"pointsMinCap": 2, "pointsMultiplier": 3})");
        events.flowEvent()->pointCollector->totalPoints = points;
        game.open<MainMapEventPlayLevelPopup>(levelNumber(12));
        EXPECT_EQ(game.textOf("coinAmount"), worth);
        outcomeOf("button_close");
    }
}

TEST_F(EventRounds, a_gauge_fills_no_further_than_its_last_goal) {
    play(R"("type": "COE", "fakePvp": {"scoreGoals": [{"amount": 10}, {"amount": 100}]})");
    for (const auto& [score, share] : {std::pair{25, 0.25}, {150, 1.0}}) {
        UserEventProgressVO::edit("e", [score](auto& progress) { progress.pvpScore = score; });
        EXPECT_EQ(FTWBottomEventElement::shareDone(*events.flowEvent()), share);
    }
}

TEST_F(EventRounds, what_the_score_wheel_adds_counts_against_the_rivals) {
    play(R"("type": "LTM", "fakePvp": {})");
    RoundRecord::begin(levelNumber(12));
    const double before = UserEventProgressVO::of("e").pvpScore;
    game.open<BonusMultSpinner>(LevelResult{levelNumber(12), 1001, 1});
    game.press("spinButton");
    EXPECT_EQ(UserEventProgressVO::of("e").pvpScore - before, Singleton::user().getLevelScore(12) - 1001);
    game.wait(1);
    EXPECT_EQ(game.server().requests("pvp.updateScore").size(), 1);
}

}  // namespace
