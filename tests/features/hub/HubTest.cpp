#include "app/developer/TabScreen.h"
#include "data/formats/Json.h"
#include "features/album/StickerManager.h"
#include "features/events/EventManager.h"
#include "features/hub/MainMapLevelButton.h"
#include "features/hub/MainMapScreen.h"
#include "features/loading/LoadOverlay.h"
#include "features/navigation/RootScreen.h"
#include "features/navigation/UIManager.h"
#include "features/pages/IMainMapScreen.h"
#include "features/pages/ToasterMessageElement.h"
#include "features/pages/bars/MainMapBottomElement.h"
#include "features/pages/bars/MainMapTopElement.h"
#include "features/rewards/FirstTryWinManager.h"
#include "services/ScreenID.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/AlbumNotifications.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/StoryNotifications.h"
#include "services/gs/GS.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "support/Game.h"
#include "support/Story.h"
#include "support/Tutorials.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/GenericPopup.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace NotificationType;
using test::bus;
using testing::ElementsAre, testing::IsEmpty;

test::GameOptions with(const char* document, const char* json) {
    return {.documents = {{document, rt::parseJson(json)}}};
}

// At home, once the arrival is over.
struct Home : test::Game {
    explicit Home(test::GameOptions options = {}, int level = 5) : Game(std::move(options)) {
        toHub(level);
        wait(6);
    }
    std::string_view page() {
        auto& hub =
            dynamic_cast<MainMapScreen&>(*Singleton::uiManager().rootScreen()->navigator().activeScreen());
        return hub.currentScreen()->getScreenId();
    }
    std::string_view raisedTab() {
        for (const char* id : {"collections", "narrative", "diorama", "social", "store"})
            if (auto* tab = the<MainMapBottomElement>("MainMapBottomElement").tabOf(id); tab && tab->y() < 0)
                return id;
        return "";
    }
    void turnTo(const std::string& id) {
        press(id + "Tab/button");
        wait(1);
    }
};

TEST(HubArrival, announces_itself_in_order_and_advances_a_player_whose_win_was_cut_short) {
    test::Game game;
    game.toHub(4);
    Singleton::user().setLevelScore(4, 1000);
    test::Recorder ear(LOADING_GAME_SCREEN_ADDED_TO_SCREEN, MAP_ACTIVATED, MAP_READY, NEW_SCREEN_READY,
                       START_SCROLLING_SCREEN);
    SessionFlagsVO& session = Singleton::sessionFlags();
    session.isNormalLevel = session.isEoCLevel = true;
    Singleton::uiManager().resetMainScreen();
    EXPECT_EQ(Singleton::user().unlockedLevelId(), 5);
    EXPECT_FALSE(session.isNormalLevel || session.isEoCLevel);
    game.wait(0.3);
    EXPECT_THAT(ear.heard,
                ElementsAre("loadingGameScreenAddedToScreen", "mapActivated", "mapReady", "newScreenReady"));
    EXPECT_THAT(game.complaints(), IsEmpty());
}

TEST(HubArrival, is_made_again_once_for_a_player_who_signs_in) {
    Home home;
    test::Recorder ear(MAP_READY, LOADING_GAME_SCREEN_ADDED_TO_SCREEN);
    Singleton::gs().send(GS::STATE_CHANGE);
    EXPECT_THAT(ear.heard, IsEmpty());

    Singleton::gs().setSocialId("fb7001");
    home.wait(4);
    EXPECT_THAT(ear.heard, ElementsAre("loadingGameScreenAddedToScreen", "mapReady"));
    EXPECT_TRUE(home.waitFor("nextLevelButton"));
}

TEST(HubPages, follow_a_swipe_and_come_to_rest_on_a_whole_page) {
    struct Swipe {
        float way;
        double seconds;
        const char* page;
    };
    Home home;
    for (const auto& [way, seconds, page] : {Swipe{-120, 2, "diorama"},
                                             {-120, 0.1, "social"},
                                             {-400, 3, "store"},
                                             {-400, 0.1, "store"},
                                             {200, 0.1, "social"}}) {
        home.swipe({320 - way / 2, 300}, {320 + way / 2, 300}, seconds);
        home.wait(way == -120 && seconds == 2 ? 6 : 0.6);
        EXPECT_EQ(home.page(), page) << way << " in " << seconds;
        EXPECT_EQ(home.raisedTab(), page);
    }
    EXPECT_EQ(home.find("SocialScreen")->localToGlobal().x, 0);
    EXPECT_FALSE(home.shows("StoreScreen"));
}

TEST(HubPages, turn_on_request_unless_shown_unknown_or_blocked) {
    Home home;
    test::Recorder ear(START_SCROLLING_SCREEN, NEW_SCREEN_READY, END_SCROLLING_SCREEN);
    for (const char* id : {"diorama", "cellar", ""}) bus().send(CHANGE_CURRENT_SCREEN, id);
    bus().send(SCREEN_BLOCK);
    bus().send(CHANGE_CURRENT_SCREEN, "store");
    home.swipe({500, 300}, {100, 300});
    bus().send(SCREEN_UNBLOCK);
    home.wait(1);
    EXPECT_THAT(ear.heard, IsEmpty());
    EXPECT_EQ(home.raisedTab(), "diorama");

    ear.record(SCREEN_BLOCK);  // the diorama page sends this, but only while it is open
    home.turnTo("store");
    home.wait(2);
    EXPECT_EQ(home.page(), "store");
    EXPECT_THAT(ear.heard, ElementsAre("startScrollingScreen", "startScrollingScreen", "newScreenReady",
                                       "endScrollingScreen"));
}

TEST(HubPages, frozen_in_the_middle_of_a_swipe_leave_neither_a_wrong_tab_nor_deaf_buttons) {
    Home home;
    home.swipe({500, 300}, {100, 300});
    bus().send(SCREEN_BLOCK);
    home.wait(1);
    bus().send(SCREEN_UNBLOCK);
    home.wait(1);
    EXPECT_EQ(home.raisedTab(), "social");
    home.turnTo("diorama");
    EXPECT_EQ(home.page(), "diorama");
}

TEST(HubPages, are_those_that_are_configured_and_exist) {
    Home home(with("MainMapConfig", R"({"screens": ["cellar", "store", "diorama", "store"]})"));
    EXPECT_EQ(home.page(), "diorama");
    EXPECT_FALSE(home.shows("socialTab"));
    EXPECT_LT(home.find("storeTab")->x(), home.find("dioramaTab")->x());
    home.turnTo("store");
    EXPECT_EQ(home.page(), "store");
}

TEST(HubPages, keep_their_place_in_a_window_of_another_shape) {
    Home home;
    home.turnTo("store");
    home.resize(1600, 900);
    home.wait(0.5);
    const rt::Size stage = home.stage().size();
    for (const char* name : {"StoreScreen", "MainMapTopElement", "MainMapBottomElement"})
        EXPECT_NEAR(home.find(name)->globalBounds().center().x, stage.width / 2, 1) << name;
    EXPECT_NEAR(home.find("MainMapBottomElement")->globalBounds().bottom(), stage.height, 1);
}

TEST(HubBackKey, leads_home_and_there_asks_before_leaving) {
    Home home;
    home.turnTo("collections");
    test::beginTutorial();
    home.press(rt::Key::Back);
    test::endTutorial();
    home.wait(1);
    EXPECT_EQ(home.page(), "collections");

    home.press(rt::Key::Back);
    home.wait(6);
    EXPECT_EQ(home.page(), "diorama");
    bus().send(SCREEN_BLOCK);
    home.press(rt::Key::Back);
    bus().send(SCREEN_UNBLOCK);
    EXPECT_FALSE(home.waitToSee("ExitGamePopup", 1));
    home.press(rt::Key::Back);
    EXPECT_TRUE(home.waitToSee("ExitGamePopup", 1));
}

TEST(HubTabs, are_inert_while_they_are_disabled) {
    Home home;
    bus().send(DISABLE_MAIN_MAP_BUTTONS);
    home.turnTo("store");
    EXPECT_EQ(home.page(), "diorama");
    bus().send(ENABLE_MAIN_MAP_BUTTONS);
    home.turnTo("store");
    EXPECT_EQ(home.page(), "store");
}

TEST(HubTabs, mark_the_album_for_as_long_as_a_sticker_is_unplaced) {
    const auto tug = []() -> StickerDef& {
        return *Singleton::stickerManager().getStickerDef("sticker_tug");
    };
    {
        Home whileLocked;
        tug().awardSticker();
        EXPECT_TRUE(whileLocked.shows("collectionsTab/lockImage"));
        EXPECT_FALSE(whileLocked.shows("collectionsTab/notificationContainer"));
    }
    Home home({}, 40);
    Singleton::user().setFeatureData("Stickers", "stickers", rt::parseJson(R"({"of last year": {}})"));
    tug().awardSticker();
    home.turnTo("collections");
    EXPECT_TRUE(home.shows("collectionsTab/notificationContainer"));
    home.toHub(40);
    EXPECT_TRUE(home.shows("collectionsTab/notificationContainer")) << "from the first look on";
    tug().place();
    EXPECT_FALSE(home.shows("collectionsTab/notificationContainer"));
}

TEST(TopBar, swaps_its_counters_only_when_the_new_ones_have_dropped_in) {
    Home home;
    const auto& bar = home.the<MainMapTopElement>("MainMapTopElement");
    const auto announce = [](const char* page) {
        bus().send(NEW_SCREEN_READY, rt::Value::object({{"screen", page}}));
    };
    announce("social");
    EXPECT_FALSE(home.shows("topHUDContainerOver"));

    announce("store");
    home.wait(0.2);
    EXPECT_TRUE(home.shows("topHUDContainerOver") && bar.pearlsHud().parent());
    home.wait(0.2);
    EXPECT_TRUE(bar.uraniumHud().parent() && !bar.pearlsHud().parent() && home.shows("topHUDContainer"));

    announce("lives");
    home.wait(0.4);
    EXPECT_FALSE(home.shows("settingsButton"));
    EXPECT_NEAR(bar.heartHud().globalBounds().x, 640 - bar.coinHud().globalBounds().right(), 1);
}

TEST(TopBar, shows_hearts_and_takes_a_tap_only_when_some_are_missing) {
    Home home;
    LifeManager& lives = Singleton::lifeManager();
    EXPECT_FALSE(home.waitFor("heartHud", 0) || home.shows("addLives"));
    lives.setNumLife(0);
    lives.startTimer();
    home.wait(1.5);
    EXPECT_EQ(home.textOf("lifeText"), "0");
    home.tap("heartHud");
    EXPECT_TRUE(home.waitToSee("OutOfLivesPopUp", 1));

    lives.addInfiniteTime(600'000);
    home.wait(1.5);
    const auto& hearts = home.the<MainMapTopElement>("MainMapHUD/MainMapTopElement").heartHud();
    EXPECT_TRUE(hearts.find("_infinity")->visible() && !hearts.lifeText().visible());
}

TEST(TopBar, earnings_fly_in_when_nothing_covers_the_counter_and_expenses_are_gone_at_once) {
    test::Game home;
    home.toHub(5);
    home.wait(0.4);
    EXPECT_EQ(home.textOf("coinsText"), "90") << "nothing was earned";
    home.wait(6);
    const auto popup = home.open<GenericPopup>("", "");
    Singleton::user().addCurrency(60, "coins", User::Source::Earned);
    home.wait(3);
    EXPECT_EQ(home.textOf("coinsText"), "90");
    popup->closePopUp();
    home.wait(3);
    EXPECT_EQ(home.textOf("coinsText"), "150");
    EXPECT_TRUE(Singleton::user().spendCurrency(100, "coins"));
    EXPECT_EQ(home.textOf("coinsText"), "50");
}

TEST(TopBar, keeps_the_size_of_a_counter_when_the_page_turns_while_earnings_fly_in) {
    Home home;
    const auto coins = [&] { return home.find("MainMapTopElement/coinHud")->globalBounds(); };
    const rt::Rect atHome = coins();
    Singleton::user().addCurrency(60, "coins", User::Source::Earned);
    home.turnTo("store");
    home.wait(3);
    EXPECT_EQ(home.textOf("coinsText"), "150");
    EXPECT_NEAR(coins().width, atHome.width, 1);
    EXPECT_NEAR(coins().x, atHome.x, 1);
}

TEST(TopBar, above_a_popup_shows_what_there_is_to_spend) {
    Home home;
    const auto popup = home.open<GenericPopup>("", "");
    Singleton::user().addCurrency(60, "coins", User::Source::Earned);
    auto& bar = popup->parent()->add<MainMapTopElement>(640.0f, MainMapTopElement::Animation::None);
    bar.setScreenVisual("lives");
    EXPECT_EQ(bar.coinHud().coinsText().text(), "150");
    Singleton::user().addCurrency(10, "coins", User::Source::Earned);
    EXPECT_EQ(bar.coinHud().coinsText().text(), "160");
}

TEST(TopBar, coins_lead_to_the_store_page_or_over_a_popup_to_the_store_popup) {
    Home home;
    Singleton::user().addCurrency(200'000, "coins", User::Source::Earned);
    home.wait(3);
    EXPECT_EQ(home.textOf("coinsText"), "99999");
    test::Recorder ear(STORE_SCREEN_TAB_CHANGE, STORE_POPUP_OPEN);
    home.tap("coinHud");
    for (int opened = 0; opened < 2; ++opened) bus().send(STORE_SCREEN_TAB_OPEN);
    home.wait(1);
    EXPECT_EQ(home.page(), "store");

    home.open<GenericPopup>("", "");
    home.find("coinHud")->send(rt::TRIGGERED);
    EXPECT_THAT(ear.heard, ElementsAre("storeScreenTabChange", "storeScreenTabChange", "storePopupOpen"));
}

TEST(TopBar, above_a_popup_of_hearts_still_leads_to_the_store_page) {
    Home home;
    for (const int hearts : {2, 0}) {
        Singleton::lifeManager().setNumLife(hearts);
        Singleton::lifeManager().startTimer();
        home.wait(1.5);
        home.press("heartHud");
        home.wait(1);
        home.tap("coinHud");
        home.wait(1);
        EXPECT_EQ(home.page(), "store") << hearts;
        EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());
        home.turnTo("social");
    }
}

TEST(TopBar, above_a_popup_that_sells_hearts_its_plus_points_at_the_refill) {
    Home home;
    for (const auto& [hearts, refill] : {std::pair{2, "button_buy_heart"}, {0, "Buy_button"}}) {
        Singleton::lifeManager().setNumLife(hearts);
        Singleton::lifeManager().startTimer();
        home.wait(1.5);
        home.press("heartHud");
        home.wait(1);
        EXPECT_TRUE(home.shows("addLives"));
        home.tap("heartHud");
        home.wait(0.1);
        EXPECT_GT(home.find(refill)->scale(), 1.05f) << hearts;
        home.wait(1);
        EXPECT_EQ(home.find(refill)->scale(), 1) << hearts;
        home.press(rt::Key::Back);
        home.wait(1);
    }
}

TEST(TopBar, shows_tokens_in_place_of_pearls_during_a_seasonal_story) {
    Home home;
    test::openSeasonalStory().claimTokens(40);
    bus().send(NARRATIVE_CHANGE_STATE, true);
    EXPECT_EQ(home.textOf("pearlsText"), "40");
    bus().send(CLOSE_NARRATIVE_TV_POPUP);
    EXPECT_EQ(home.textOf("pearlsText"), "0");
    EXPECT_FALSE(home.shows("tokenImage"));
}

std::string lookOfLevelButton(Home& home) {
    std::string look = home.textOf("buttonText");
    for (const char* part : {"levelContainer", "hardLevelContainer", "superHardLevelContainer",
                             "afterPartyLevelContainer", "ftwContainer", "stwContainer", "turboButton"})
        if (home.shows(part)) look += std::string(" ") + part;
    return look;
}

TEST(LevelButton, tells_difficulty_and_try_and_turns_from_the_won_level_to_the_next) {
    Home home(with("HardLevelConfig",
                   R"({"definitions": {"4": {"treatment": "Hard"}, "5": {"treatment": "Super Hard"}}})"));
    auto& button = home.the<MainMapLevelButton>("MainMapLevelButton");
    for (const auto& [attempts, mark] : {std::pair{2, ""}, {1, " stwContainer"}, {0, " ftwContainer"}}) {
        Singleton::user().setLevelValue("statsAttempts", 5, attempts);
        button.setButtonLayout();
        EXPECT_EQ(lookOfLevelButton(home), std::string("Level 5 superHardLevelContainer") + mark);
    }

    Singleton::user().setLevelValue("statsAttempts", 4, 2);
    Singleton::firstTryWinManager().setFirstWinAttempt(4, 2);
    button.animateButton(4);
    home.wait(0.2);
    EXPECT_EQ(lookOfLevelButton(home), "Level 4 hardLevelContainer stwContainer");
    home.wait(0.5);
    EXPECT_EQ(lookOfLevelButton(home), "Level 5 superHardLevelContainer ftwContainer");
    EXPECT_EQ(home.find("fullButton")->scale(), 1);
}

TEST(LevelButton, leads_to_the_party_only_after_the_last_level) {
    Home home;
    auto& button = home.the<MainMapLevelButton>("MainMapLevelButton");
    const auto look = [&] {
        button.setButtonLayout();
        return lookOfLevelButton(home);
    };
    Singleton::eventManager().activate(EventDef{.id = "fizz", .type = "DRO"});
    Singleton::eventManager().activate(EventDef{.id = "run", .type = "WSE"});
    EXPECT_EQ(look(), "Level 5 levelContainer ftwContainer turboButton");

    Singleton::user().unlockAllLevels();
    Singleton::user().setLevelScore(Singleton::user().maxLevel(), 1000);
    EXPECT_EQ(look(), "Fizz Cup afterPartyLevelContainer turboButton");
    Singleton::eventManager().activate(EventDef{.id = "lanterns", .type = "EOC"});
    EXPECT_EQ(look(), "Lantern Party afterPartyLevelContainer turboButton");
}

TEST(ToolsButton, is_for_developers_and_leads_to_pages_that_lead_to_each_other) {
    EXPECT_FALSE(Home().shows("devTool"));
    Home home({.launch = {.language = "en-US", .developer = true}});
    home.press("devTool");
    home.wait(1);
    dynamic_cast<TabScreen&>(*Singleton::uiManager().rootScreen()->navigator().activeScreen())
        .showPage(ScreenID::EXPLORE_MAIN_SCREEN);
    const auto choose = [&](std::string_view label) {
        home.wait(1);
        rt::Point place;
        test::walk(home.stage(), [&](rt::DisplayObject& part, int) {
            const auto* text = dynamic_cast<rt::TextField*>(&part);
            if (text && text->text() == label) place = part.globalBounds().center();
        });
        home.tap(place);
        home.wait(1);
    };
    choose("World 3");
    choose("World 1-2");
    EXPECT_TRUE(home.showsText("World 1-4") && !home.showsText("World 3"));
    choose("Back");
    EXPECT_TRUE(home.showsText("World 3"));
}

TEST(Toaster, floats_up_once_at_a_time_and_comes_back_after_it_was_hidden) {
    Home home;
    auto& toaster = home.stage().add<ToasterMessageElement>("full");
    const rt::DisplayObject& bubble = *toaster.find("_container");
    toaster.runFloatUpAnimation();
    home.wait(1.5);
    toaster.runFloatUpAnimation();
    EXPECT_TRUE(bubble.alpha() == 1 && bubble.y() < -100 && bubble.scale() == 1);
    bus().send(TOASTER_HIDE);
    EXPECT_EQ(toaster.alpha(), 0);
    home.wait(1.2);
    EXPECT_TRUE(!toaster.animating() && bubble.y() == 0 && bubble.scale() == 0);

    toaster.runAnimation();
    home.wait(1);
    EXPECT_TRUE(home.showsText("Full") && toaster.alpha() == 1 && bubble.alpha() == 1 && bubble.scale() == 1);
}

TEST(DriveToAWorld, ends_by_itself_and_names_the_world_unless_it_was_told_not_to) {
    Home home;
    LoadOverlay& overlay = LoadOverlay::instance();
    for (const bool named : {false, true}) {
        test::Recorder ear(MAP_LOADING, MAP_LOADED, LOAD_OVERLAY_COMPLETED);
        if (!named) overlay.displayMapName = false;
        overlay.loadInactive();
        overlay.loadActive(1);
        ASSERT_TRUE(home.waitUntil([&] { return !overlay.active(); }, 3.1));
        home.wait(3.2);
        EXPECT_EQ(home.showsText("The Juice Bar"), named);
        EXPECT_THAT(ear.heard, ElementsAre("mapLoading", "mapLoaded"));
        home.wait(0.2);
        EXPECT_EQ(ear.count("loadOverlayCompleted"), 1);
        EXPECT_FALSE(home.shows("MapNameElement") || home.shows("loadOverlayClouds"));
        EXPECT_TRUE(home.waitFor("nextLevelButton", 0));
    }
}

TEST(DriveToAWorld, keeps_the_name_back_while_a_popup_is_open) {
    Home home;
    const auto popup = home.open<GenericPopup>("", "");
    LoadOverlay::instance().loadActive(1);
    home.wait(8);
    EXPECT_FALSE(home.showsText("The Juice Bar"));
    popup->closePopUp();
    home.wait(2.5);
    EXPECT_TRUE(home.showsText("The Juice Bar"));
}

}  // namespace
