#include "features/events/race/popups/RacePopups.h"
#include "data/formats/Json.h"
#include "features/diorama/flow/DioramaAnimationOrder.h"
#include "features/events/race/RaceConfig.h"
#include "features/events/race/popups/RaceEventToolsPopup.h"
#include "runtime/controls/PickerList.h"
#include "runtime/controls/RangeControl.h"
#include "runtime/controls/TextInput.h"
#include "services/bus/DioramaNotifications.h"
#include "services/device/HostMachine.h"
#include "services/device/VantorMobileWrapper.h"
#include "services/gs/GS.h"
#include "support/Player.h"
#include "support/Race.h"
#include "ui/popups/FLPopUpManager.h"

#include <gmock/gmock.h>

using namespace game;

namespace {

// A first win pays 40 coins, and each further win in a row only 5.
constexpr const char* PRIZES = R"({"rewards": [
    {"minStreak": 0, "maxStreak": 0, "byPositions": {"1": [{"name": "coins", "amount": 40}]}},
    {"minStreak": 1, "maxStreak": -1, "byPositions": {"1": [{"name": "coins", "amount": 5}]}}]})";

// The player is at home, during a race of two levels.
struct Regatta : test::Player {
    explicit Regatta(bool startRaceImprovements = true)
        : Player({.documents = {{"RaceEventLiveConfig", rt::parseJson(R"({"instances": [
              {"id": 1, "startTime": 1, "endTime": 1800600000000, "minLevel": 1, "amountOfLevels": 2}]})")},
                                {"RaceEventRewardsConfig", rt::parseJson(PRIZES)},
                                {"FeaturesConfig", rt::parseJson(R"({"notification_revamp_enable": true})")},
                                {"RaceEventConfig",
                                 rt::Value::object({{"startRaceImprovements", startRaceImprovements}})}}}) {
        toHub(5);
    }
    static RaceEventPersistence& race() { return RaceEventPersistence::getInstance(); }
    static bool comes(rt::Name popup) { return FLPopUpManager::hasPopupInQueue(popup); }

    // Makes the race begin earlier, instead of changing the clock.
    static void letHoursPass(double hours) {
        const double start = race().getRaceRoundInfo().startTime - hours * 3'600'000;
        race().setRaceRoundInfo({true, start}, race().getRoundNumber());
    }

    bool isWarnedWhileAway(std::string_view title) {
        runtime().enterBackground();
        const std::vector<rt::Value> planned = Singleton::vantorMobile().scheduledLocalNotifications();
        runtime().enterForeground();
        return std::ranges::any_of(
            planned, [title](const rt::Value& n) { return rt::toJson(n).find(title) != std::string::npos; });
    }

    void listenToOrlo() {
        press("firstBadge_highlighted");
        EXPECT_TRUE(waitToSee("rewardsBubble_highlighted", 20));
        wait(2.5);
        tap(rt::Point{320, 200});
        waitUntil([] { return race().getTutorialSeen(); });
        wait(1);
    }
    void seeRewards() {
        ASSERT_TRUE(waitFor("RewardsPopup")) << tree();
        while (shows("RewardsPopup")) {
            tap(rt::Point{320, 500});
            wait(0.5);
        }
    }
};

}  // namespace

TEST(Regatta, is_joined_won_and_paid_once) {
    Regatta game;
    game.press("race_event_intro_popup/okButton");
    game.listenToOrlo();
    EXPECT_FALSE(game.race().isRoundActive());
    game.press("playButton");
    game.wait(4);
    EXPECT_TRUE(game.race().isRoundActive());
    EXPECT_EQ(game.race().getBots().size(), 4);
    game.press("playButton");
    game.wait(1);
    EXPECT_FALSE(game.shows(RaceEventMainPopup::NAME.text()));

    game.wait(4);
    game.enterFromTheHub();
    game.winAndGoHome();
    EXPECT_EQ(game.race().getUserLevelsBeaten(), 1);
    for (int level = 0; level < 2; ++level) RaceEventSetup().onLevelWin();
    EXPECT_EQ(game.race().getUserLevelsBeaten(), 2) << "no further than the finish";
    const int coins = game.coins();
    game.press("RaceEventBadge");
    ASSERT_TRUE(game.waitFor("tapAnywhereButton")) << game.tree();
    game.restart();  // while the podium is open: it opens again, and then pays
    game.pressPlay();
    EXPECT_EQ(game.coins(), coins);
    ASSERT_TRUE(game.waitFor("tapAnywhereButton", 60)) << game.tree();
    game.wait(1);
    game.tap("tapAnywhereButton");
    game.seeRewards();
    EXPECT_EQ(game.coins(), coins + 40);
    EXPECT_THAT(rt::toJson(Singleton::gs().state()["claims"]), testing::HasSubstr("\"race/"))
        << "support looks there";
    EXPECT_EQ(game.race().getUserWinStreak(), 1);
    EXPECT_TRUE(game.waitFor("goButton"));
    EXPECT_EQ(game.textOf("winStreakText"), "Races won in a row: 1");
}

TEST(Regatta, that_is_lost_leads_to_the_next_and_after_its_time_to_its_end) {
    Regatta game(false);
    game.race().setTutorialSeen(true);
    game.press("race_event_intro_popup/okButton");
    game.wait(4);
    EXPECT_TRUE(game.race().isRoundActive());
    EXPECT_TRUE(game.shows("race_event_main_popoup/clock"));
    game.press("exitButton");
    EXPECT_TRUE(game.isWarnedWhileAway("They are catching up!"));
    game.letHoursPass(59);
    game.press("RaceEventBadge");
    EXPECT_TRUE(game.shows("race_event_main_popoup/levels"));
    EXPECT_FALSE(game.shows("race_event_main_popoup/clock")) << "no time is left to win in";
    ASSERT_TRUE(game.waitFor("goButton")) << game.tree();
    EXPECT_FALSE(game.isWarnedWhileAway("They are catching up!"));
    EXPECT_EQ(game.textOf("winStreakText"), "Last race: 5th. New race, new luck!");
    EXPECT_FALSE(game.race().isRoundActive());

    game.press("goButton");  // starts a second race, which outlasts the event
    game.wait(4);
    EXPECT_TRUE(game.shows("race_event_main_popoup/clock"));
    game.press("exitButton");
    game.letHoursPass(59);
    test::openTheRegatta(-1000, -1, 2);
    game.press("RaceEventBadge");
    ASSERT_TRUE(game.waitFor("RaceEventFinishedPopup")) << game.tree();
    EXPECT_EQ(game.textOf("place"), "You came 5th");
    EXPECT_FALSE(game.race().isInProgress());
    game.press("okButton");
    game.wait(2);
    EXPECT_FALSE(game.shows("RaceEventBadge/fullBadge"));
}

TEST(Regatta, that_is_over_before_its_lesson_leads_on_all_the_same) {
    Regatta game(false);
    game.press("race_event_intro_popup/okButton");
    ASSERT_TRUE(game.waitToSee("firstBadge_highlighted", 20));
    game.restart(55 * 3600);
    game.pressPlay();  // the race opens by itself, as there is a result to show
    EXPECT_TRUE(game.waitFor("goButton", 20)) << game.tree();
    game.press("goButton");  // the next race shows the tutorial, which the player leaves in the middle
    ASSERT_TRUE(game.waitToSee("firstBadge_highlighted", 20));
    dynamic_cast<RaceEventMainPopup&>(*game.find(RaceEventMainPopup::NAME.text())).closePopUp();
    game.wait(3);
    EXPECT_FALSE(game.shows("TutorialStep")) << game.tree();
}

TEST(Regatta, that_is_won_without_a_network_opens_once_and_is_ended_with_one) {
    Regatta game(false);
    game.race().setTutorialSeen(true);
    game.press("race_event_intro_popup/okButton");
    game.wait(4);
    game.press("exitButton");
    game.race().setUserLevelsBeaten(1);
    game.wait(2);
    HostMachine::instance().setNetworkLink(false);
    game.press("NetworkUnavailablePopup/okButton");
    for (const bool isNews : {true, false}) {
        game.wait(2);
        game.enterFromTheHub();
        game.winAndSee();
        game.press("PostGameRevampPopup/buttonMap");
        EXPECT_EQ(game.waitToSee("race_event_main_popoup", 20), isNews);
        if (isNews) game.press("race_event_main_popoup/exitButton");
    }
    HostMachine::instance().setNetworkLink(true);
    game.wait(3);
    FLPopUpManager::closeAllPopUps();
    game.press("RaceEventBadge");
    EXPECT_TRUE(game.waitFor("tapAnywhereButton")) << game.tree();
}

TEST(Regatta, that_begins_while_the_player_is_at_home_is_introduced_when_its_pictures_are_there) {
    test::Player game;
    game.toHub(5);
    game.wait(3);
    test::openTheRegatta();
    test::bus().send(NotificationType::DIORAMA_SCREEN_FLOW_UPDATE, DioramaAnimationOrder::STICKER_PLACED);
    game.wait(0.2);
    EXPECT_FALSE(game.shows("race_event_intro_popup"));
    EXPECT_TRUE(game.waitFor("race_event_intro_popup/okButton"));
}

TEST(Regatta, pays_once_though_it_was_opened_twice_and_ends_between_two_races) {
    Regatta game(false);
    game.wait(3);
    FLPopUpManager::closeAllPopUps();
    game.race().setTutorialSeen(true);
    rt::make<RaceEventMainPopupHMDefault>();
    game.race().setUserLevelsBeaten(2);
    const int coins = game.coins();
    for (int i = 0; i < 2; ++i) rt::make<RaceEventMainPopupHMDefault>()->pushToQueue();
    int podiums = 0;
    for (int i = 0; i < 60 && !game.shows("goButton"); ++i, game.wait(0.5)) {
        podiums += game.shows("tapAnywhereButton");
        game.tap(rt::Point{320, 500});
    }
    EXPECT_GE(podiums, 2);
    EXPECT_EQ(game.coins(), coins + 40);

    EXPECT_TRUE(game.race().isInProgress());
    rt::make<RaceEventFinishedPopup>()->displayPopUp();
    EXPECT_FALSE(game.race().isInProgress()) << "the next event must not find it in its way";
}

TEST(Regatta, developers_can_move_everything_in_it) {
    Regatta game(false);
    game.wait(3);
    FLPopUpManager::closeAllPopUps();
    game.wait(1);
    rt::make<RaceEventMainPopupHMDefault>();
    rt::make<RaceEventToolsPopup>(game.race(), 2)->displayPopUp();
    game.wait(1);
    for (const auto& [button, levels] :
         {std::pair{"+1", 1}, {"Max", 2}, {"+1", 2}, {"-1", 1}, {"0", 0}, {"-1", 0}}) {
        game.tap(button);
        EXPECT_EQ(game.race().getUserLevelsBeaten(), levels) << button;
    }
    game.the<rt::NumericStepper>("winStreak").setValue(3);
    EXPECT_EQ(game.race().getUserWinStreak(), 3);
    game.the<rt::NumericStepper>("difficulty").setValue(-2);
    EXPECT_EQ(game.race().getUserDifficultyModifier(), -2);
    auto& duration = game.the<rt::TextInput>("duration1");
    duration.setText("7200000");
    duration.send(rt::FOCUS_OUT);
    EXPECT_EQ(game.race().getBots().front().duration, 7'200'000);
    const std::string strategy = raceStrategies()->strategies.back().name;
    game.the<rt::PickerList>("strategy1").setSelectedItem(strategy);
    EXPECT_EQ(game.race().getBots().front().strategy, strategy);

    EXPECT_GT(RaceEventSetup().getInstanceFinder().getActiveEventInstance()->endTime,
              double(DEVICE_TIME.getTime()));
    game.tap("Play Last Round");
    EXPECT_LE(RaceEventSetup().getInstanceFinder().getActiveEventInstance()->endTime,
              double(DEVICE_TIME.getTime()));
    game.tap("roundActive");
    EXPECT_FALSE(game.race().isRoundActive());
    duration.send(rt::FOCUS_OUT);
    EXPECT_EQ(duration.text(), "7200000") << "the rivals went with their round";
}
