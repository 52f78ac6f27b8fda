// Covers StorePanel, StoreBackgrounds, FreeBoxElement and UraniumOffers.
#include "features/store/PurchaseFlowManager.h"
#include "features/store/StoreManager.h"
#include "features/store/StoreScreenController.h"
#include "features/store/popups/RevampStorePopup.h"
#include "features/store/popups/StorePopUp.h"
#include "features/store/rows/CoinListRows.h"
#include "services/bus/StoreNotifications.h"
#include "services/player/User.h"
#include "support/Adverts.h"
#include "support/Gallery.h"
#include "support/Player.h"

#include <gmock/gmock.h>

using namespace game;
using testing::IsEmpty;

namespace {

int gems() {
    return Singleton::user().getCurrencyBalance("uranium");
}

void walkIn(test::Player& game, int level) {
    game.toHub(level);
    game.wait(4);
    game.press("storeTab");
    game.wait(1.5);
}

test::GameOptions withVariant(const char* variant) {
    test::GameOptions options;
    options.documents["FeaturesConfig"] = rt::Value::object({{"storeVariant", variant}});
    return options;
}

TEST(Store, a_booster_that_is_too_dear_is_bought_by_way_of_the_store_and_the_sheet) {
    test::Player game;
    game.toLevel(3);
    game.waitForTheBoard();
    const AbstractStoreObject booster =
        Singleton::storeManager().getStoreItem("booster", "row_breaker").value();
    const int before = Singleton::user().getBooster(User::BOOSTER, "row_breaker");
    Singleton::purchaseFlowManager().askAndBuy(booster);
    game.press("Buy_button");
    game.press("bundle_tiny/purchaseButton");
    game.press("pay");
    game.press("PurchaseCompletePopup/buybutton");
    game.wait(2);
    EXPECT_EQ(game.coins(), 90 + 150 - booster.price());
    EXPECT_EQ(Singleton::user().getBooster(User::BOOSTER, "row_breaker"), before + booster.amount + 1);
    EXPECT_FALSE(game.shows("RevampStorePopup"));
    game.swipeOnce();
    EXPECT_THAT(game.complaints(), IsEmpty());
}

TEST(Store, its_popup_lists_only_what_covers_the_shortfall_and_no_empty_section) {
    for (const char* variant : {"expanded", "control"}) {
        SCOPED_TRACE(variant);
        test::Player game;
        game.toHub(40);
        game.open<RevampStorePopup>(variant, 6500);
        ASSERT_TRUE(game.shows("coins_5") && game.shows("coins_6"));
        EXPECT_LT(game.find("coins_5")->globalBounds().y, game.find("coins_6")->globalBounds().y);
        for (const char* row : {"coins_4", "bundle_huge", "bundles_header", "free_box", "gems_1"})
            EXPECT_FALSE(game.shows(row)) << row;
    }
}

TEST(Store, its_popup_follows_a_window_that_narrows) {
    test::Player game({.ground = {.windowSize = {1600, 900}}});
    game.toHub();
    game.open<RevampStorePopup>("expanded");
    game.resize(640, 1136);
    game.wait(1);
    EXPECT_THAT(test::flawsOfWhatShows(game), IsEmpty());
}

TEST(Store, its_buttons_work_when_its_tab_was_tapped_in_the_first_moment_at_home) {
    test::Player game;
    game.toHub(22);
    game.tap("storeTab");
    game.wait(4);
    game.press("free_box/purchaseButton");
    EXPECT_TRUE(game.waitToSee("TapAnywhereRewardPopup", 2));
}

TEST(Store, without_a_network_opens_no_sheet) {
    test::Player game;
    walkIn(game, 10);
    Singleton::setNetworkAvailable(false);
    game.wait(1);
    if (game.shows("NetworkUnavailablePopup")) game.press(rt::Key::Back);
    game.press("bundle_tiny/purchaseButton");
    EXPECT_TRUE(game.waitToSee("NetworkUnavailablePopup", 2));
    EXPECT_EQ(game.phone().question(), nullptr);
}

TEST(Store, the_free_chest_opens_once_and_is_back_when_its_time_is_up) {
    test::Player game;
    walkIn(game, 21);
    EXPECT_FALSE(game.shows("free_box"));
    game.restart();
    walkIn(game, 22);
    game.press("free_box/purchaseButton");
    EXPECT_TRUE(game.waitToSee("TapAnywhereRewardPopup", 2));
    game.restart();
    walkIn(game, 22);
    EXPECT_FALSE(game.shows("free_box/purchaseButton"));
    EXPECT_NEAR(StoreScreenController::millisecondsUntilFreeBox(StoreManager::FREE_BOX_ID), 72'000'000,
                60'000);

    Singleton::user().setBoxTimer(StoreManager::FREE_BOX_ID, StoreManager::FREE_BOX_TIMER_ID,
                                  double(rt::now() + 3000));
    game.wait(2);
    EXPECT_FALSE(game.shows("free_box/purchaseButton"));
    game.wait(1.5);
    EXPECT_TRUE(game.shows("free_box/purchaseButton"));
}

TEST(Store, sells_gems_only_once_the_album_has_a_use_for_them) {
    test::Player game;
    for (const int level : {26, 27}) {
        walkIn(game, level);
        EXPECT_EQ(game.find("gems_1") != nullptr, level == 27);
        EXPECT_EQ(game.shows("uraniumHud/plusImage"), level == 27);
        game.restart();
    }
}

TEST(Store, the_gem_counter_leads_to_the_gems_where_coins_and_videos_buy_them) {
    for (const char* variant : {"expanded", "control"}) {
        SCOPED_TRACE(variant);
        test::Player game(withVariant(variant));
        walkIn(game, 40);
        test::videos(test::Videos::AreWatched);
        Singleton::user().addCurrency(200, "coins", User::Source::Earned);
        const int before = gems();
        const auto goTo = [&](std::string_view button) {  // the first tap may only open the tab with the gems
            for (int tap = 0; tap < 2 && !game.waitFor(button, 2); ++tap) game.press("uraniumHud");
            game.wait(2);
            game.press(button);
        };
        goTo("gems_1/uraniumButton");
        game.press("PurchaseCompletePopup/buybutton");
        EXPECT_EQ(gems(), before + 20);
        EXPECT_EQ(game.coins(), 90);

        game.press("dioramaTab");
        game.wait(2);
        game.press("storeTab");
        game.wait(2);
        goTo("uranium_ad/uraniumButton");
        game.wait(1);
        EXPECT_EQ(gems(), before + 25);
    }
}

TEST(Store, its_list_stays_where_it_is_when_something_was_bought_or_has_come) {
    test::Player game;
    walkIn(game, 40);
    Singleton::user().addCurrency(200, "coins", User::Source::Earned);
    game.press("uraniumHud");
    game.wait(2);
    const float before = game.find("gems_1")->globalBounds().y;
    game.press("gems_1/uraniumButton");
    game.press("PurchaseCompletePopup/buybutton");
    bus().send(NotificationType::REFRESH_CRM_SALE_BADGE);
    game.wait(2);
    EXPECT_EQ(game.find("gems_1")->globalBounds().y, before);
}

TEST(Store, the_older_list_closes_and_then_asks_for_the_money) {
    test::Player game;
    game.toHub();
    game.phone().willAnswer("payment", "pay");
    game.open<StorePopUp>();
    ASSERT_NE(StorePopUp::testBuyInstance(), nullptr);
    game.press("storerow_instance_1/containerButton");
    game.wait(3);
    EXPECT_FALSE(game.shows("StorePopUp"));
    EXPECT_GT(game.coins(), 90);
}

TEST(Store, a_bundle_is_hidden_from_whoever_bought_it_too_long_ago_and_the_tab_lists_only_the_chosen) {
    for (const char* variant : {"expanded", "control"}) {
        SCOPED_TRACE(variant);
        test::GameOptions options;
        options.documents["FeaturesConfig"] = rt::parseJson(R"({
            "bundleInStore": {"enabled": true, "bundleNames": ["bundle_tiny", "bundle_small", "bundle_large"]},
            "bundleFilter": {"enabled": true, "bundles": [
                {"name": "bundle_tiny", "history": true, "lastPurchaseLess": 1000},
                {"name": "bundle_small", "history": true, "lastPurchaseLess": 60000},
                {"name": "bundle_large", "history": true, "lastPurchaseLess": 1000}]}})");
        test::Player game(options);
        game.toHub();
        for (const char* name : {"bundle_tiny", "bundle_small"})
            CurrencyStoreObject{Singleton::storeManager().getStoreItem("bundle", name).value()}.buy();
        game.wait(2);
        game.open<RevampStorePopup>(variant);
        EXPECT_FALSE(game.shows("RevampStorePopup/bundle_tiny"));
        EXPECT_TRUE(game.shows("RevampStorePopup/bundle_small") &&
                    game.shows("RevampStorePopup/bundle_large"));
        EXPECT_EQ(game.shows("RevampStorePopup/bundle_huge"), variant == std::string_view("expanded"));
    }
}

TEST(Store, its_tour_ends_with_the_chest_opened_and_every_row_free) {
    rt::Value tours;  // only the store's tutorials, so that no others come first
    {
        test::Game game({.tutorials = true});
        game.toHub();
        for (const char* id : {"FTUE_EXPANDED_STORE", "FTUE_STORE"})
            tours.set({"tutorial", id}, BootstrapConfig::getConfig("TutorialConfig")["tutorial"][id]);
    }
    for (const std::string_view variant : {"expanded", "control"}) {
        SCOPED_TRACE(variant);
        test::GameOptions options = withVariant(variant.data());
        options.documents["TutorialConfig"] = tours;
        test::Player game(options);
        game.toHub(22);
        game.wait(4);
        game.press("storeTab");
        if (variant == "control") game.press("uraniumTabButton");
        game.press("free_box/purchaseButton");
        EXPECT_TRUE(game.waitToSee("TapAnywhereRewardPopup", 2));
        game.wait(3);
        game.tap(rt::Point{320, 900});
        EXPECT_TRUE(game.waitFor(variant == "control" ? "storeButton" : "bundle_tiny/purchaseButton", 10));
        EXPECT_TRUE(Singleton::user().storeFTUEShown());
        EXPECT_THAT(game.complaints(), IsEmpty());
    }
}

}  // namespace
