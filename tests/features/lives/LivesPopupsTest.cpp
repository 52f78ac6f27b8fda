#include "features/lives/LivesPopups.h"

#include "data/formats/Json.h"
#include "features/events/EventManager.h"
#include "features/lives/OutOfLivesPopUp.h"
#include "features/promotions/CriteriaManager.h"
#include "services/ScreenID.h"
#include "services/ServicesManager.h"
#include "services/bus/SocialNotifications.h"
#include "services/bus/StartGameDef.h"
#include "services/bus/StoreNotifications.h"
#include "services/config/BootstrapConfig.h"
#include "services/gs/GS.h"
#include "services/player/HeartRebalanceConfigVO.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Adverts.h"
#include "support/Player.h"
#include "support/TestServer.h"
#include "ui/popups/FLPopUpManager.h"

#include <gmock/gmock.h>

using namespace game;
using namespace NotificationType;
using rt::parseJson;
using test::bus;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Hearts : testing::Test {
    explicit Hearts(test::GameOptions options = {}) : game(std::move(options)) {
        game.toHub(3);
        ear.record(REPLAY_GAME, EXIT_GAME);
    }

    void openWith(int hearts) {
        Singleton::lifeManager().setNumLife(hearts);
        openLivesPopup();
        game.wait(1);
    }
    void runOutInALevel() {
        game.toLevel(3);
        game.waitForTheBoard();
        Singleton::lifeManager().setNumLife(0);
        game.open<OutOfLivesPopUp>(OutOfLivesPopUp::EVENT);
    }
    void tapAndWait(std::string_view name, double seconds = 1) {
        game.tap(name);
        game.wait(seconds);
    }

    test::Player game;
    test::Recorder ear;
};

struct HeartBundles : Hearts {
    HeartBundles() : Hearts({.documents = {{"HeartRebalanceConfig", parseJson(R"({"enabled": true})")}}}) {}
    rt::Point bundle(int index) {
        return game.the<rt::Container>("buttonsList").childAt(index).globalBounds().center();
    }
};

}  // namespace

TEST_F(Hearts, a_player_without_any_buys_a_refill_sees_it_fly_and_plays) {
    Singleton::lifeManager().setNumLife(0);
    game.press("nextLevelButton");
    game.press("Buy_button");
    game.press(rt::Key::Back);
    game.wait(1);
    EXPECT_EQ(game.textOf("heart_number"), "5");
    EXPECT_EQ(game.textOf("lifeText"), "0");
    EXPECT_EQ(game.hearts(), 5);
    EXPECT_EQ(game.coins(), 40);
    game.wait(2.5);
    EXPECT_EQ(game.textOf("lifeText"), "5");
    game.press("button_next");
    game.waitForTheBoard();
    EXPECT_THAT(ear.heard, ElementsAre("replayGame"));
    EXPECT_THAT(game.complaints(), IsEmpty());
}

TEST_F(Hearts, a_refill_costs_what_it_said_when_the_server_changes_the_price_meanwhile) {
    openWith(0);
    const int before = game.coins();
    game.server().command(R"(config HeartRebalanceConfig {"livesRefillCost": 7})");
    game.wait(120);
    EXPECT_EQ(HeartRebalanceConfigVO::get()->livesRefillCost, 7);
    EXPECT_EQ(game.textOf("buyCostTF"), "50");
    game.press("Buy_button");
    EXPECT_EQ(before - game.coins(), 50);
}

TEST_F(Hearts, a_refill_may_cost_nothing) {
    Singleton::gs().setConfig(parseJson(R"({"HeartRebalanceConfig": {"livesRefillCost": 0}})"));
    openWith(0);
    game.press("Buy_button");
    EXPECT_EQ(game.hearts(), 5);
    EXPECT_EQ(game.coins(), 90);
}

TEST_F(Hearts, a_refill_on_arriving_home_opens_no_level) {
    Singleton::lifeManager().setNumLife(0);
    game.open<OutOfLivesPopUp>(OutOfLivesPopUp::MAP);
    game.press("Buy_button");
    game.wait(6);
    EXPECT_EQ(game.hearts(), 5);
    EXPECT_THAT(ear.heard, IsEmpty());
    EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());
}

TEST_F(Hearts, too_few_coins_over_a_level_buy_nothing_and_never_leave_a_dead_screen) {
    ASSERT_TRUE(Singleton::user().spendCurrency(41, "coins"));
    runOutInALevel();
    game.press("Buy_button");
    game.wait(1);
    EXPECT_FALSE(game.shows("Buy_button"));
    tapAndWait("RevampStorePopup/closeButton", 2);
    EXPECT_EQ(game.coins(), 49);
    EXPECT_EQ(game.hearts(), 0);
    game.press("OutOfLivesPopUp/button_close");
    EXPECT_TRUE(game.waitFor("nextLevelButton"));
}

TEST_F(Hearts, leaving_a_level_without_any_may_show_the_offer_of_one_back_first) {
    runOutInALevel();
    Singleton::criteriaManager().read({true, parseJson(R"({"offers": {"heartBack": {"active": true,
        "criteria": [{"id": "a", "defaultCriteria": true}], "extraData": {"a": {"storeObjectId": "heartBackLife"}}}}})")});
    const auto tomorrow = rt::now() + 86'400'000;
    for (int twice = 0; twice < 2; ++twice) {  // the second press does not refuse the offer unread
        game.press(rt::Key::Back);
        game.wait(0.4);
    }
    EXPECT_THAT(ear.heard, IsEmpty());
    EXPECT_NEAR(Singleton::user().getFeatureData("HeartReBalance", "requiredTimeLapse").toDouble(),
                double(tomorrow), 100);
    tapAndWait("HeartBackOfferPopup/closeButton");
    EXPECT_THAT(ear.heard, ElementsAre("exitGame"));
}

TEST_F(Hearts, one_that_is_bought_back_is_there_at_home) {
    runOutInALevel();
    Singleton::criteriaManager().read({true, parseJson(R"({"offers": {"heartBack": {"active": true,
        "criteria": [{"id": "a", "defaultCriteria": true}], "extraData": {"a": {"storeObjectId": "heartBackLife"}}}}})")});
    game.press(rt::Key::Back);
    game.wait(1);
    tapAndWait("HeartBackOfferPopup/buyButton", 3);
    EXPECT_EQ(game.coins(), 80);
    EXPECT_EQ(game.hearts(), 1);
    EXPECT_THAT(ear.heard, ElementsAre("exitGame"));
}

TEST_F(Hearts, a_refill_within_an_event_asks_for_that_events_level) {
    std::vector<std::string> asked;
    ear.probe->on(bus(), REQUEST_START_GAME, [&](const RequestStartGameDef& request) {
        if (request.replay) asked.push_back(request.eventId);
    });
    for (const EventDef& event : {EventDef{.id = "market", .territory = EventTerritoryDef()},
                                  EventDef{.id = "lantern", .eoc = EventEocDef()}}) {
        Singleton::eventManager().activate(event);
        BootstrapConfig::getLevelDictionary().find(3)->source = event.id;
        ASSERT_EQ(Singleton::user().currentLevelId(), 3);
        Singleton::user().addCurrency(50, "coins", User::Source::Earned);
        openWith(0);
        tapAndWait("Buy_button", 6);
        game.press(rt::Key::Back);
        game.wait(3);
    }
    EXPECT_THAT(asked, ElementsAre("market", "lantern"));
    EXPECT_EQ(ear.count("replayGame"), 0);
}

TEST_F(Hearts, a_video_pays_one_only_if_it_plays_to_its_end) {
    test::offerVideos("OOL");
    test::videos(test::Videos::Fail);
    openWith(0);
    tapAndWait("adsense_button");
    tapAndWait("GenericPopup/okButton");
    EXPECT_EQ(game.hearts(), 0);
    test::videos(test::Videos::AreWatched);
    tapAndWait("adsense_button");
    EXPECT_EQ(game.hearts(), 1);
    EXPECT_THAT(ear.heard, IsEmpty());
    tapAndWait("GenericPopup/okButton");
    EXPECT_THAT(ear.heard, ElementsAre("replayGame"));
}

TEST_F(Hearts, the_first_that_grows_back_closes_the_popup_and_opens_the_level) {
    Singleton::lifeManager().setReplenishTime(5);
    openWith(0);
    game.wait(6);
    EXPECT_FALSE(game.shows("OutOfLivesPopUp"));
    EXPECT_THAT(ear.heard, ElementsAre("replayGame"));
}

TEST_F(Hearts, that_grow_back_wait_until_the_coin_store_is_left) {
    runOutInALevel();
    Singleton::lifeManager().setReplenishTime(5);
    bus().send(STORE_POPUP_OPEN);  // the coins at the top of the screen send this when they are tapped
    ASSERT_TRUE(game.waitToSee("RevampStorePopup"));
    game.wait(6);
    EXPECT_GT(game.hearts(), 0);
    EXPECT_THAT(ear.heard, IsEmpty());
    tapAndWait("RevampStorePopup/closeButton", 2);
    EXPECT_THAT(ear.heard, ElementsAre("replayGame"));
}

TEST_F(Hearts, all_of_them_after_a_long_absence_close_the_popup_without_a_level) {
    openWith(0);
    bus().send(DEACTIVATE);
    game.runtime().time().advance(2000);
    bus().send(ACTIVATE);
    game.wait(1);
    EXPECT_FALSE(game.shows("OutOfLivesPopUp"));
    EXPECT_THAT(ear.heard, IsEmpty());
}

TEST_F(Hearts, all_of_them_after_a_long_absence_lead_on_from_a_level_that_is_over) {
    runOutInALevel();
    bus().send(DEACTIVATE);
    game.runtime().time().advance(2000);
    bus().send(ACTIVATE);
    game.wait(1);
    EXPECT_THAT(ear.heard, ElementsAre("replayGame"));
}

TEST_F(Hearts, a_top_up_sells_what_is_missing_at_the_tap) {
    openWith(2);
    EXPECT_EQ(game.textOf("buttonLivesText"), "3");
    Singleton::lifeManager().addALife();
    game.wait(1);
    EXPECT_EQ(game.textOf("buttonLivesText"), "2");
    tapAndWait("button_buy_heart");
    EXPECT_EQ(game.textOf("heart_number"), "2");
    EXPECT_EQ(game.textOf("lifeText") + game.textOf("timerText"), "3+2");
    EXPECT_EQ(game.hearts(), 5);
    EXPECT_EQ(game.coins(), 80);
    game.wait(5);
    EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());
    openWith(5);
    EXPECT_TRUE(game.shows("button_send_heart") && !game.shows("button_buy_heart"));
}

TEST_F(Hearts, one_that_grows_back_ends_the_offer_of_a_top_up) {
    Singleton::lifeManager().setReplenishTime(5);
    openWith(2);
    game.wait(6);
    EXPECT_FALSE(game.shows("MoreLivesPopup"));

    openWith(2);
    game.runtime().enterBackground();
    game.runtime().step(60);
    game.runtime().enterForeground();
    game.wait(1);
    EXPECT_FALSE(game.shows("MoreLivesPopup"));
}

TEST_F(Hearts, asking_friends_goes_on_after_a_login_and_not_after_one_that_was_given_up) {
    openWith(2);
    tapAndWait("button_ask_heart");
    game.press("PhoneSheet/cancel");
    game.press("GenericImagePopup/okButton");  // "Not signed in"
    game.wait(1);
    EXPECT_FALSE(FLPopUpManager::getCurrentPopUp());

    openWith(2);
    tapAndWait("button_ask_heart");
    game.press("PhoneSheet/loginAlone");
    game.press("GenericImagePopup/okButton");
    game.wait(1);
    EXPECT_TRUE(game.showsText("Uh-oh!"));
    tapAndWait("okButton");
    game.press("PhoneSheet/allow");
    runOutInALevel();
    game.tap("Ask_button");
    EXPECT_TRUE(game.waitToSee("FacebookLivesPopup", 20));
    EXPECT_EQ(game.screen(), ScreenID::MAIN_MAP_SCREEN);
}

TEST_F(HeartBundles, are_sold_to_whoever_has_the_coins) {
    openWith(2);
    game.tap(bundle(1));
    game.press("RevampStorePopup/closeButton");
    game.wait(1);
    EXPECT_EQ(game.coins(), 90);
    game.tap(bundle(0));
    game.wait(1);
    EXPECT_EQ(game.coins(), 30);
    openLivesPopup();
    game.wait(1);
    EXPECT_EQ(game.textOf("InfiniteLivesPopup/timer"), "29m ");
}

TEST(Modifiers, may_change_how_many_hearts_a_player_has) {
    test::Player game({.documents = {{"ModifierConfig", parseJson(R"({"enabled": true, "name": "generous",
        "configsChanges": {"GameConfig": {"maxLives": 8}}})")}}});
    game.toHub();
    EXPECT_EQ(game.hearts(), 8);
}

TEST(Modifiers, one_that_comes_late_changes_it_at_the_next_arrival) {
    test::Player game;
    game.toLevel(3);
    game.waitForTheBoard();
    Singleton::gs().setConfig(parseJson(R"({"ModifierConfig": {"enabled": true, "name": "generous",
        "configsChanges": {"GameConfig": {"maxLives": 8}}}})"));
    game.wait(1);
    EXPECT_EQ(Singleton::lifeManager().maxNumLife(), 5);
    bus().send(EXIT_GAME);
    ASSERT_TRUE(game.waitFor("nextLevelButton"));
    EXPECT_EQ(Singleton::lifeManager().maxNumLife(), 8);
}
