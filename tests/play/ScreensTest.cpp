#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "features/lives/OutOfLivesPopUp.h"
#include "features/loading/LoadingGameScreen.h"
#include "features/loading/LoadingOverlay.h"
#include "features/loading/LoadingTipsConfigVO.h"
#include "features/navigation/RootScreen.h"
#include "features/navigation/UIManager.h"
#include "runtime/controls/ScrollContainer.h"
#include "runtime/display/Quad.h"
#include "services/ServicesManager.h"
#include "services/SessionFlagsVO.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/bus/NextLevelDef.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/device/HostMachine.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "services/texts/TextManager.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Player.h"
#include "support/Story.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"

#include <gmock/gmock.h>

using namespace game;
using testing::ElementsAre;

namespace {

using test::bus;

const test::GameOptions DEVELOPER{.launch = {.language = "en-US", .developer = true}};

}  // namespace

TEST(Hub, shows_what_the_player_has_and_asks_for_the_next_level) {
    test::Game game;
    game.toHub(3);
    EXPECT_FALSE(game.shows("devTool"));
    EXPECT_EQ(game.textOf("nextLevelButton"), "Level 3");
    EXPECT_EQ(game.textOf("timerText"), "Full");

    Singleton::lifeManager().setNumLife(2);
    Singleton::lifeManager().startTimer();
    game.wait(61.5);
    EXPECT_EQ(game.textOf("lifeText"), "2");
    EXPECT_THAT(game.textOf("timerText"), testing::HasSubstr("3m"));

    game.tap("settingsButton");
    EXPECT_TRUE(game.waitFor("setting_music_on_button"));
    game.press(rt::Key::Back);
    ASSERT_TRUE(game.waitFor("nextLevelButton"));

    test::Recorder requests(rt::Message<>{"requestStartGame"});
    game.tap("nextLevelButton");
    EXPECT_EQ(requests.heard.size(), 1u);
}

TEST(Hub, finds_the_stars_of_the_very_first_win_counted) {
    test::Game game;
    game.pressPlay();
    game.command("autoplay");
    ASSERT_TRUE(game.waitUntil([] { return FLPopUpManager::hasPopupInQueue("PostGameRevampPopup"); }, 300));
    game.toHub();
    EXPECT_EQ(Singleton::user().totalStars(), 3);
}

TEST(Hub, shows_that_the_network_is_gone_for_as_long_as_it_is) {
    test::Game game;
    game.toHub();
    for (const bool online : {true, false, true}) {
        HostMachine::instance().setNetworkLink(online);
        game.wait(1);
        EXPECT_EQ(game.shows("connectionButton"), !online);
    }
}

TEST(Screens, a_finished_level_leads_home_and_a_test_run_back_to_the_tools) {
    test::Game game;
    game.toLevel(2);
    test::Recorder overhearing(rt::Message<>{"requestStartGame"}, rt::Message<>{"mapTrasitionComplete"});
    bus().send(NotificationType::NEXT_LEVEL);
    EXPECT_EQ(game.screen(), ScreenID::MAIN_MAP_SCREEN);
    bus().send(NotificationType::EXIT_GAME);
    EXPECT_THAT(overhearing.heard, ElementsAre("mapTrasitionComplete"));

    game.toLevel(2);
    Singleton::sessionFlags().levelFastTest = true;
    bus().send(NotificationType::EXIT_GAME);
    EXPECT_EQ(game.screen(), ScreenID::TAB_SCREEN);
    EXPECT_TRUE(game.waitFor("levelList"));
    EXPECT_FALSE(Singleton::sessionFlags().levelFastTest);
}

TEST(Screens, the_end_of_a_world_plays_its_story_once_before_going_home) {
    enum Also { Nothing, AllIsWon, AnEventIsOn, TheStoryIsToCome };
    const struct {
        int level;
        Also also;
        NextLevelDef finished;
        std::string story;
    } cases[] = {{21, Nothing, {}, "v_world1_res"},
                 {22, Nothing, {}, ""},
                 {21, AnEventIsOn, {}, ""},
                 {21, TheStoryIsToCome, {}, ""},
                 {40, AllIsWon, {""}, "v_world2_res"},
                 {40, AllIsWon, {"race"}, ""},
                 {40, AllIsWon, {}, ""}};
    for (const auto& [level, also, finished, story] : cases) {
        SCOPED_TRACE(testing::Message() << level << " " << also);
        test::Game game({.documents = {{"GameConfig", rt::Value::object({{"maxEmbeddedEpisode", 2},
                                                                         {"maxOTAEpisodes", 2}})},
                                       {"FeaturesConfig", rt::Value::object({{"vignettesEnabled", true}})}}});
        game.toHub(level);
        test::setStorySettings(also == TheStoryIsToCome ? R"({"enabled": true, "minLevel": 30})"
                                                        : R"({"enabled": false})");
        if (also == AllIsWon) Singleton::user().setLevelScore(level, 1000);
        Singleton::user().recordPopupShownTime("EndOfContent");
        if (also == AnEventIsOn) Singleton::eventManager().activate("race");

        Singleton::uiManager().clearActiveScreen();
        bus().send(NotificationType::NEXT_LEVEL, finished);
        if (!story.empty()) {
            game.wait(1);
            EXPECT_TRUE(game.showsText(Singleton::textManager().getText(story + "_1")));
            EXPECT_EQ(game.screen(), "");
            game.tap("skip_button");
            game.wait(1);
        }
        EXPECT_EQ(game.screen(), ScreenID::MAIN_MAP_SCREEN);
        bus().send(NotificationType::NEXT_LEVEL, finished);
        EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());
    }
}

TEST(Screens, a_player_without_hearts_is_told_with_the_place_where_it_happened) {
    test::Game game;
    game.toHub();
    game.wait(5);  // an arrival at home would open the same popup
    Singleton::lifeManager().setNumLife(0);
    for (const bool onEventMap : {false, true}) {
        bus().send(NotificationType::OUT_OF_LIFE, {.minimap = onEventMap});
        game.wait(1);
        const auto* popup = dynamic_cast<OutOfLivesPopUp*>(FLPopUpManager::getCurrentPopUp());
        ASSERT_TRUE(popup);
        EXPECT_EQ(popup->origin(), onEventMap ? "minimap_event" : "event");
        game.press(rt::Key::Back);
        game.wait(1);
    }
}

TEST(Screens, the_wait_for_a_heart_is_counted_down_and_ends_by_itself) {
    test::Game game;
    game.toHub();
    Singleton::lifeManager().setNumLife(0);
    game.tap("nextLevelButton");
    game.wait(10.5);
    EXPECT_TRUE(game.textOf("nextHeartTime").starts_with("4:")) << game.tree();
    game.wait(300);
    EXPECT_FALSE(game.shows("OutOfLivesPopUp"));
    EXPECT_TRUE(game.shows("PregameRevampPopup"));
}

TEST(Screens, a_player_who_has_won_every_level_is_told_once) {
    test::Game game;
    game.toHub(200);
    Singleton::user().setLevelScore(200, 1000);
    const auto isTold = [&game] {  // looks through all popups that open
        for (int i = 0; i < 9 && game.waitUntil([] { return FLPopUpManager::getCurrentPopUp(); }, 5); ++i) {
            if (game.shows("EndOfContentPopup")) return true;
            game.press(rt::Key::Back);
            game.wait(1);
        }
        return false;
    };
    for (const bool isNews : {true, false}) {
        Singleton::uiManager().resetMainScreen();
        ASSERT_EQ(isTold(), isNews);
        if (isNews) game.press("buybutton");
        game.wait(1);
    }
}

TEST(Screens, no_frame_is_blank_on_the_way_into_a_level) {
    test::Game game;
    game.toHub();
    Singleton::uiManager().rootScreen()->startGame(*BootstrapConfig::getLevelDictionary().find(2));
    for (int frame = 0; frame < 6; ++frame) {
        const std::vector<rt::Pixel> pixels = game.picture().pixels;
        EXPECT_LT(std::ranges::count(pixels, pixels.front()), std::ssize(pixels) / 2) << "frame " << frame;
        game.runtime().step();
    }
    game.wait(1);
    EXPECT_FALSE(game.shows("afterimage"));
}

TEST(Screens, f1_brings_the_console_and_takes_it_away) {
    test::Game game({.launch = {.language = "en-US", .developer = true}});
    game.toHub();
    for (const bool shows : {true, false}) {
        game.press(rt::Key::F1);
        EXPECT_EQ(game.shows("console"), shows);
    }
}

TEST(Screens, going_back_and_forth_leaves_no_objects_behind) {
    test::Game game;
    game.toHub();
    std::vector<long> counts;
    for (int round = 0; round < 4; ++round) {
        game.runtime().random() = rt::Random(1);  // so that the same customers and textures come each time
        game.toLevel(1);
        game.wait(1);
        bus().send(NotificationType::SHOW_OLD_MAP_SCREEN);
        game.wait(10);
        counts.push_back(rt::liveObjects());
    }
    EXPECT_THAT(counts, ElementsAre(testing::_, counts[1], counts[1], counts[1]));
}

TEST(Screens, shakes_add_up_stay_within_their_reach_and_end_where_they_began) {
    test::Game game;
    game.toHub();
    const rt::DisplayObject& screens = *Singleton::uiManager().rootScreen()->parent();
    const auto widestWithin = [&](double seconds) {
        float widest = 0;
        for (int frame = 0; frame < seconds * 60; ++frame) {
            game.runtime().step();
            widest = std::max({widest, std::abs(screens.x()), std::abs(screens.y())});
        }
        return widest;
    };
    Singleton::uiManager().shakeScreen(0.01, 1);
    EXPECT_NEAR(widestWithin(0.5), 4.9, 1.5);
    Singleton::uiManager().shakeScreen(0.01, 1);
    EXPECT_NEAR(widestWithin(1.2), 8, 1.6);
    EXPECT_GT(widestWithin(0.4), 0);
    EXPECT_EQ(widestWithin(1), 0);
}

TEST(Minimising, stands_everything_still_and_pauses_a_level) {
    test::Game game;
    game.toHub();
    test::Recorder overhearing(rt::Message<>{"appBackgroundStatus"}, rt::Message<>{"deactivate"},
                               rt::Message<>{"forcePauseGame"}, rt::Message<>{"activate"});
    game.runtime().enterBackground();
    const std::string before = game.tree();
    game.wait(5);
    EXPECT_EQ(game.tree(), before);
    game.runtime().enterForeground();
    game.wait(1);
    EXPECT_NE(game.tree(), before);
    EXPECT_THAT(overhearing.heard,
                ElementsAre("appBackgroundStatus", "deactivate", "appBackgroundStatus", "activate"));

    game.toLevel(2);
    game.runtime().enterBackground();
    EXPECT_EQ(overhearing.heard.back(), "forcePauseGame");
}

TEST(BackKey, goes_to_the_screen_unless_a_popup_takes_it) {
    test::Game game;
    game.toHub();
    test::Recorder overhearing(rt::Message<>{"androidBackPressed"});
    bus().send(NotificationType::SHOW_LOADING_POPUP);
    bus().send(NotificationType::SHOW_LOADING_POPUP);
    game.wait(1);
    game.press(rt::Key::Back);
    EXPECT_EQ(overhearing.heard.size(), 1u);
    EXPECT_EQ(FLPopUpManager::getAllPopUps().size(), 1u);

    bus().send(NotificationType::HIDE_LOADING_POPUP);
    game.wait(1);
    // The first press opens the question whether to quit, and the second closes it.
    for (int press = 0; press < 2; ++press) {
        game.press(rt::Key::Back);
        game.wait(1);
    }
    EXPECT_EQ(overhearing.heard.size(), 2u);
    EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());
}

TEST(LowStorage, is_mentioned_once) {
    test::Game game;
    game.toHub();
    Singleton::gs().send(GS::STORAGE_LOW);
    Singleton::gs().send(GS::STORAGE_LOW);
    EXPECT_TRUE(game.showsText("Storage is full"));
    EXPECT_EQ(FLPopUpManager::getAllPopUps().size(), 1u);
}

TEST(DeveloperTools, show_popups_that_were_queued_at_once_one_by_one) {
    test::Game game(DEVELOPER);
    game.toHub();
    game.wait(1);
    game.tap("devTool");
    const auto headers = {"First", "Second", "Third"};
    for (const char* header : headers) rt::make<GenericPopup>(header, "")->pushToQueue();
    for (const char* header : headers) {
        game.wait(1);
        EXPECT_EQ(FLPopUpManager::getAllPopUps().size(), 1u);
        EXPECT_EQ(game.textOf("header"), header);
        game.tap("okButton");
    }
    game.wait(1);
    const rt::Rect tabs = game.find("tabBar")->globalBounds();
    game.tap(rt::Point{tabs.right() - 50, tabs.center().y});
    EXPECT_EQ(game.screen(), ScreenID::MAIN_MAP_SCREEN);
}

TEST(DeveloperTools, list_the_levels_of_a_world_and_start_one_that_is_unlocked) {
    test::Player game(DEVELOPER);
    game.toHub(3);
    bus().send(NotificationType::SHOW_OLD_MAP_SCREEN);
    game.tap("Levels");
    game.wait(0.5);
    const auto& levels = game.the<rt::ScrollContainer>("levelButtons").content().children();
    ASSERT_EQ(levels.size(), 20u);
    EXPECT_EQ(levels[1]->name(), "2  (Four in a Row) OF");
    EXPECT_TRUE(levels[2].as<rt::Control>()->enabled());
    EXPECT_FALSE(levels[3].as<rt::Control>()->enabled());

    game.tap(levels[1]->name());
    game.press("PregameRevampPopup/button_next");
    ASSERT_TRUE(game.waitUntil([&] { return game.screen() == ScreenID::GAME_MAIN_SCREEN; }));
    EXPECT_EQ(Singleton::uiManager().rootScreen()->lastLevel().numericId, 2);
    game.winAndGoHome();
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 3) << "nobody has won that one";
}

TEST(LoadingScreen, shows_a_tip_over_a_bar_that_fills_by_itself_and_stops_short_of_the_end) {
    test::Game game;
    game.toHub(1);
    auto& loading = game.stage().add<LoadingGameScreen>();
    EXPECT_THAT(game.textOf("loadingTip"), testing::HasSubstr("Swap two fruits"));

    const auto isFilledAt = [&](float share) {
        const rt::Rect bar = game.find("loaderMeter")->globalBounds();
        const rt::Pixel pixel = game.picture().at(int(bar.x + bar.width * share), int(bar.center().y));
        return pixel.g > pixel.b;
    };
    game.wait(1);
    EXPECT_FALSE(isFilledAt(0.1f));
    loading.updateProgress(0.9);
    game.wait(1);
    loading.updateProgress(0.1);
    EXPECT_TRUE(isFilledAt(0.4f) && !isFilledAt(0.55f));
    game.wait(5);
    EXPECT_TRUE(isFilledAt(0.92f) && !isFilledAt(0.96f));

    loading.completeLoad();
    EXPECT_FALSE(game.shows("loaderMeter") || game.shows("loadingTip"));
}

TEST(LoadingScreen, chooses_among_the_tips_that_fit) {
    auto config = rt::readRecord<LoadingTipsConfigVO>(rt::parseJson(R"({"tips": [
        {"text": "a", "mode": "any"},
        {"text": "b", "mode": "any", "minLevel": 5, "forced": true},
        {"text": "c", "mode": "dig", "minLevel": 2},
        {"text": "d", "mode": "mainMapScreen", "dlcAssets": true},
        {"text": "e", "mode": "race"}]})"));
    const struct {
        TipOccasion occasion;
        std::vector<int> forcedSet;
        std::string possible;
    } cases[] = {
        {{.levelMode = "dig"}, {}, "a"},
        {{.unlockedLevel = 5, .levelMode = "dig"}, {}, "b"},
        {{.unlockedLevel = 6, .levelMode = "dig"}, {}, "abc"},
        {{.screenID = "mainMapScreen"}, {}, "a"},
        {{.screenID = "mainMapScreen", .hasDownloadedPictures = true}, {}, "ad"},
        {{.unlockedLevel = 5}, {2, 0}, "ac"},
        {{}, {7, -1}, ""},
        {{.mapEventId = "race"}, {0}, "e"},
        {{.mapEventId = "race_20270104"}, {0}, "e"},
        {{.mapEventId = "heist"}, {}, "a"},
    };
    rt::Random random;
    for (const auto& [occasion, forcedSet, possible] : cases) {
        config.forcedSet = forcedSet;
        std::set<char> seen;
        for (int draw = 0; draw < 50; ++draw)
            if (const LoadingTipDef* tip = config.choose(occasion, random)) seen.insert(tip->text.front());
        EXPECT_EQ(std::string(seen.begin(), seen.end()), possible);
    }
}

TEST(LoadingOverlay, keeps_fingers_off_its_panel_while_its_wheel_turns) {
    test::Game game;
    game.toHub();
    auto& panel = game.stage().add<rt::Container>();
    panel.add<rt::Quad>(640, 400).setName("panel");
    const auto overlay = rt::make<LoadingOverlay>();
    overlay->setLoadingWheel(1, panel);
    EXPECT_TRUE(game.waitFor("panel", 0));

    overlay->showLoadingWheel();
    EXPECT_FALSE(game.waitFor("panel", 0));
    game.wait(1.25);
    EXPECT_NEAR(overlay->childAt(1).rotation(), -rt::PI / 2, 0.11);

    overlay->hideLoadingWheel();
    EXPECT_TRUE(game.waitFor("panel", 0));
}

TEST(Scenes, a_levels_pictures_are_spared_by_every_sweep_but_that_of_home) {
    test::Game game;
    game.toLevel(2);
    Singleton::assetLoader().enqueueTemporaryScenes({});
    EXPECT_TRUE(Singleton::assetLoader().sceneExists("game"));
    game.toHub();
    EXPECT_FALSE(Singleton::assetLoader().sceneExists("game"));
}
