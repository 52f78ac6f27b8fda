#include "support/CascadeSale.h"
#include "data/formats/Json.h"
#include "features/album/StickerManager.h"
#include "features/events/cascade/CascadeSalesPersistence.h"
#include "features/events/cascade/CascadeSalesPurchaseController.h"
#include "features/events/cascade/CascadeSalesSetup.h"
#include "features/events/cascade/CascadeSalesToolsPopup.h"
#include "features/rewards/RewardsPopup.h"
#include "services/analytics/TrackingManager.h"
#include "services/device/HostMachine.h"
#include "services/device/phone/Phone.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/Services.h"
#include "support/TestServer.h"
#include "ui/popups/FLPopUpManager.h"

#include <gmock/gmock.h>

using namespace game;

namespace {

constexpr int AT_FIRST = 90;
constexpr double A_DAY = 86'400;

CascadeSalesPersistence& progress() {
    return CascadeSalesPersistence::getInstance();
}

// The player is at home, and the sale is on. Its offers: 10 coins; 10 coins and a booster; 100 coins for
// $0.99; 10 coins and a booster; a bundle for $1.99; 40 coins, 10 gems and a pack of stickers.
struct Falls : test::Player {
    explicit Falls(const char* offers = "{}")
        : Player({.documents = {{"CascadeSalesLiveConfig", rt::parseJson(LIVE)},
                                {"CascadeSalesStoreConfig", rt::parseJson(offers)}}}) {
        toHub(70);
        settle();
    }

    void settle() {
        for (int quiet = 0; quiet < 6; wait(0.5)) {
            BaseUIBuilderPopup* popup = FLPopUpManager::getCurrentPopUp();
            quiet = popup ? 0 : quiet + 1;
            if (popup) popup->onExit();
        }
    }

    void comeBack() {
        restart();
        pressPlay();
        wait(3);
    }

    // Claims the current gift, closes its popups, and waits until the column stops.
    void take() {
        press("openRow/saleButton");
        seeRewards();
    }
    void seeRewards() {
        ASSERT_TRUE(waitFor("RewardsPopup"));
        while (shows("RewardsPopup")) {
            tap(rt::Point{320, 500});
            wait(0.5);
        }
        wait(2);
    }
    static int boosters(std::string_view name) { return Singleton::user().getBooster(User::BOOSTER, name); }

    static constexpr const char* LIVE = R"({"instances": [{"id": 7, "startTime": 1, "endTime": 4102444800000,
        "sales": ["falls_1", "falls_2", "falls_3", "falls_4", "falls_5", "unknown", "falls_6"]}]})";
};

TEST(CascadeSale, runs_from_its_start_until_just_before_its_end_for_those_who_are_far_enough) {
    struct Clock : ITimeProvider {
        rt::Milliseconds now = 0;
        rt::Milliseconds getTime() const override { return now; }
    } clock;
    struct Player : IUserLevelProvider {
        int level = 0;
        int getUserCurrentLevel() const override { return level; }
        int getMaxLevelAvailable() const override { return 200; }
    } player;
    test::Player game({.documents = {{"CascadeSalesLiveConfig", rt::parseJson(R"({"instances": [
        {"id": 1, "endTime": 900, "sales": ["falls_1"]},
        {"id": 2, "startTime": 100, "endTime": 200, "minLevel": 60, "sales": ["falls_1"]},
        {"id": 3, "startTime": 100, "endTime": 300, "minLevel": 50, "sales": ["falls_1"]},
        {"id": 4, "startTime": 100, "endTime": 400, "sales": ["gone"]}]})")}}});
    game.toTitle();
    const std::tuple<int, int, int> cases[] = {{99, 70, 0},  {100, 70, 2}, {199, 60, 2}, {199, 59, 3},
                                               {200, 70, 3}, {299, 50, 3}, {299, 49, 0}, {300, 70, 0}};
    for (const auto& [now, level, running] : cases) {
        clock.now = now;
        player.level = level;
        const auto* found = CascadeSalesInstanceFinder(clock, player).getActiveEventInstance();
        EXPECT_EQ(found ? found->id : 0, running) << now << " " << level;
    }
}

TEST(CascadeSale, rolls_on_step_by_step_and_begins_again_after_the_last) {
    Falls game;
    game.phone().alwaysAnswer("payment", "pay");
    game.press("CascadeSalesBadge");
    game.wait(1);
    ASSERT_TRUE(game.shows("CascadeSalesMainPopupHM"));
    EXPECT_EQ(progress().getCurrentSale(), 0);

    game.take();
    EXPECT_EQ(game.coins(), AT_FIRST + 10);
    game.take();
    EXPECT_EQ(game.coins(), AT_FIRST + 20);
    EXPECT_EQ(game.textOf("openRow/textButtonLocked"), "$0.99");
    game.wait(2);
    const rt::Container& steps = *game.find("openRow")->parent();
    const int last = steps.numChildren() - 1;
    ASSERT_GE(last, 2);
    const auto stepTo = [&steps](int row) {
        return steps.childAt(row).bounds().y - steps.childAt(row - 1).bounds().y;
    };
    EXPECT_NEAR(stepTo(last), stepTo(last - 1), 1) << "the newest row stands apart";

    game.press("openRow/saleButton");
    game.press("PurchaseCompletePopup/buybutton");
    game.seeRewards();
    EXPECT_EQ(game.coins(), AT_FIRST + 120);
    EXPECT_EQ(progress().getCurrentSale(), 3);
    game.take();
    EXPECT_TRUE(game.shows("openRow/infoButton")) << "four kinds of goods are too many to show";
    game.press("openRow/saleButton");
    game.press("PurchaseCompletePopup/buybutton");
    game.seeRewards();
    EXPECT_EQ(game.coins(), AT_FIRST + 130 + 150);
    EXPECT_EQ(game.boosters("column_breaker"), 1);
    EXPECT_FALSE(game.shows("openRow/infoButton"));
    game.take();
    EXPECT_EQ(progress().getCurrentSale(), 0);
    EXPECT_EQ(progress().getCurrentCycle(), 1);
    EXPECT_TRUE(game.shows("CascadeSalesMainPopupHM"));
}

TEST(CascadeSale, stays_where_it_is_until_its_own_offer_is_paid) {
    Falls game;
    game.press("CascadeSalesBadge");
    game.wait(1);
    HostMachine::instance().setNetworkLink(false);
    game.tap("openRow/saleButton");
    EXPECT_EQ(progress().getCurrentSale(), 0) << "without a network there are no gifts";
    HostMachine::instance().setNetworkLink(true);
    game.settle();

    progress().setCurrentSale(2);
    game.press("CascadeSalesBadge");
    for (const char* answer : {"cancel", "decline"}) {
        game.phone().willAnswer("payment", answer);
        game.press("openRow/saleButton");
        game.press("PurchaseFailPopup/okButton");
        EXPECT_EQ(progress().getPendingPurchase(), "");
    }
    progress().setPendingPurchase("falls");
    for (const char* paid : {"", "coins", "falls", "falls"}) {
        Singleton::service<CascadeSalesPurchaseController>().processPendingPurchase(paid);
        EXPECT_EQ(progress().getCurrentSale(), paid == std::string("falls") ? 3 : 2) << paid;
    }
}

TEST(CascadeSale, sells_what_it_shows_while_a_change_waits_for_the_next_start_and_after_it) {
    constexpr const char* CHANGES[] = {
        R"({"pricePerUnit": 4.99, "objects": [{"amount": 550}]})",
        R"({"pricePerUnit": 4.99, "objects": [{"amount": 550}], "sku": "com.vantor.hollowmere.new"})",
        R"({"pricePerUnit": 4.99, "objects": [{"amount": 550}], "sku": "com.vantor.hollowmere.coins_2"})"};
    for (const std::string change : CHANGES) {
        SCOPED_TRACE(change);
        Falls game;
        game.server().command("config CascadeSalesStoreConfig {\"falls_3\": " + change + "}");
        Singleton::gs().update();
        game.wait(3);
        game.settle();
        for (const auto& [coins, price] : {std::pair{100, "$0.99"}, {550, "$4.99"}}) {
            const int before = game.coins();
            progress().setCurrentSale(2);
            game.press("CascadeSalesBadge");
            game.press("openRow/saleButton");
            ASSERT_TRUE(game.waitFor("pay"));
            EXPECT_TRUE(game.showsText("x" + std::to_string(coins)));
            EXPECT_EQ(game.textOf("openRow/textButtonLocked"), price);
            EXPECT_TRUE(game.showsText(std::to_string(coins) + " coins")) << "on the payment sheet";
            EXPECT_TRUE(game.showsText(price + std::string(" from the pretend card")));
            game.press("pay");
            game.press("PurchaseCompletePopup/buybutton");
            EXPECT_EQ(game.coins(), before + coins);
            EXPECT_EQ(progress().getCurrentSale(), 3);
            game.comeBack();
            game.settle();
        }
    }
}

// The server's changes: run 7 or another one, whose second offer is new.
std::string runWithANewOffer(std::string_view id) {
    return std::string("config CascadeSalesLiveConfig {\"instances\": [{\"id\": ")
        .append(id)
        .append(R"(, "startTime": 1, "endTime": 4102444800000, "sales": ["falls_1", "new", "__del"]}]})");
}
constexpr const char* NEW_OFFER = R"(config CascadeSalesStoreConfig {"new": {"type": "bundle",
    "sku": "com.vantor.hollowmere.new", "pricePerUnit": 4.99, "objects": [{"name": "coins", "amount": 550}]}})";

TEST(CascadeSale, waits_for_offers_that_the_store_sells_from_the_next_start_on) {
    for (const std::string run : {"7", "8"}) {
        SCOPED_TRACE(run);
        Falls game;
        for (const std::string& change : {runWithANewOffer(run), std::string(NEW_OFFER)}) {
            game.server().command(change);
            Singleton::gs().update();
            game.wait(3);
            game.settle();
            EXPECT_EQ(CascadeSalesSetup::isActive(), run == "7");
        }
        if (run == "7") {  // with its old offers
            game.press("CascadeSalesBadge");
            game.take();
            game.take();
            EXPECT_EQ(game.textOf("openRow/textButtonLocked"), "$0.99");
        }
        game.comeBack();
        game.settle();
        progress().setCurrentSale(1);
        game.press("CascadeSalesBadge");
        EXPECT_EQ(game.textOf("openRow/textButtonLocked"), "$4.99");
    }
}

TEST(CascadeSale, with_new_offers_waits_for_the_second_start_of_a_player_who_has_just_installed_the_game) {
    test::Player game;
    game.server().command(runWithANewOffer("8"));
    game.server().command(NEW_OFFER);
    game.toHub(70);
    EXPECT_FALSE(CascadeSalesSetup::isActive());
    game.restart();
    game.pressPlay();
    EXPECT_TRUE(CascadeSalesSetup::isActive());
}

TEST(CascadeSale, tells_analytics_where_the_player_was_and_is) {
    Falls game;
    test::Recorder ear;
    std::vector<std::string> heard;
    ear.probe->on(Singleton::trackingManager(), TrackingManager::RECORDED, [&heard](const rt::Value& event) {
        for (const char* key : {"current_repetition", "current_node", "sub_event_id", "last_claimed_node"})
            if (event.has(key)) heard.push_back(key + (" " + event[key].toString()));
        if (event["event"] == "TASK_START") heard.push_back(event["task_id"].toString());
    });
    progress().setCurrentSale(5);
    const auto last = CascadeSalesRowObjectFactory(*CascadeSalesInstances::find(7)).getElementAt(5);
    Singleton::service<CascadeSalesPurchaseController>().buyCascadeSalesObject(last, nullptr, nullptr);
    for (const int run : {7, 8, 8}) progress().recoverData({.id = run, .startTime = run});
    EXPECT_THAT(heard, testing::ElementsAre("current_repetition 1", "current_node 6", "sub_event_id 2",
                                            "last_claimed_node 1", "cascade_sale_8"));
}

TEST(CascadeSale, gives_a_paid_step_once_whenever_the_game_is_killed) {
    for (int frames = 0; frames < 60; frames += 5) {
        SCOPED_TRACE(frames);
        Falls game;
        progress().setCurrentSale(2);
        game.phone().willAnswer("payment", "pay");
        const auto offer = CascadeSalesRowObjectFactory(*CascadeSalesInstances::find(7)).getElementAt(2);
        Singleton::service<CascadeSalesPurchaseController>().buyCascadeSalesObject(offer, nullptr, nullptr);
        for (int frame = 0; frame < frames; ++frame) game.runtime().step();
        const bool isPaid = Phone::kept("billing")["orders"].size() > 0 || game.coins() > AT_FIRST;
        game.comeBack();
        game.settle();
        EXPECT_EQ(game.coins(), AT_FIRST + (isPaid ? 100 : 0));
        EXPECT_EQ(progress().getCurrentSale(), isPaid ? 3 : 2);
    }
}

TEST(CascadeSale, settles_a_late_payment_with_its_stickers_though_the_sale_is_over) {
    Falls game(R"({"falls_1": {"type": "bundle", "sku": "com.vantor.hollowmere.falls_pack", "pricePerUnit": 1,
        "objects": [{"type": "coins", "name": "coins", "amount": 5}, {"name": "extra_pack", "amount": 2}]}})");
    game.phone().willAnswer("payment", "later");
    bool failed = false;
    const auto offer = CascadeSalesRowObjectFactory(*CascadeSalesInstances::find(7)).getElementAt(0);
    Singleton::service<CascadeSalesPurchaseController>().buyCascadeSalesObject(offer, nullptr,
                                                                               [&failed] { failed = true; });
    game.wait(2);
    EXPECT_TRUE(failed) << "the row can be tried again";
    EXPECT_EQ(progress().getPendingPurchase(), offer.sku);
    CascadeSalesInstances::deactivate();
    game.wait(70);
    game.settle();
    game.comeBack();
    game.settle();
    EXPECT_EQ(game.coins(), AT_FIRST + 5);
    EXPECT_EQ(progress().getCurrentSale(), 1);
    EXPECT_EQ(progress().getPendingPurchase(), "");
    EXPECT_FALSE(Singleton::stickerManager().getStickersUnlocked().empty());
}

TEST(CascadeSale, keeps_its_place_while_the_run_lasts_and_begins_anew_with_the_next) {
    Falls game;
    progress().setCurrentSale(3);
    progress().setCurrentCycle(2);
    game.comeBack();
    EXPECT_TRUE(progress().getEventInited());
    EXPECT_EQ(progress().getCurrentSale(), 3);
    progress().recoverData({.id = 8});
    EXPECT_EQ(progress().getEventId(), 8);
    EXPECT_EQ(progress().getCurrentSale() + progress().getCurrentCycle(), 0);
    game.settle();
    game.press("CascadeSalesBadge");
    EXPECT_EQ(progress().getEventId(), 7)
        << "a gift of a run that is not the player's could be taken for ever";
}

TEST(CascadeSale, runs_on_the_calendars_eighth_and_ninth_day_and_is_a_new_one_each_time) {
    constexpr rt::Milliseconds MS = 1000, FIRST_MONDAY = 1'704'067'200'000;
    const std::tuple<int, bool, int> cases[] = {
        {7, false, 7}, {8, true, 7}, {9, true, 7}, {10, false, 21}, {22, true, 21}};
    for (const auto& [day, runs, id] : cases) {
        test::Services game(
            {.now = FIRST_MONDAY + (day - 1) * rt::Milliseconds(A_DAY) * MS + MS, .live = true});
        ASSERT_TRUE(game.waitUntil([id = id] { return CascadeSalesInstances::find(id) != nullptr; })) << day;
        Singleton::user().setUnlockedLevelId(69);
        EXPECT_EQ(CascadeSalesSetup::getActiveEventInstance() != nullptr, runs) << day;
    }
}

TEST(CascadeSale, closes_its_popup_when_the_time_is_up_and_keeps_what_was_taken) {
    Falls game;
    test::openTheFalls(-60, 30);
    game.press("CascadeSalesBadge");
    game.press("openRow/saleButton");
    game.wait(40);
    EXPECT_TRUE(game.shows("RewardsPopup"));
    game.settle();
    EXPECT_FALSE(game.shows("CascadeSalesMainPopupHM"));
    EXPECT_EQ(game.coins(), AT_FIRST + 10);
}

TEST(CascadeSaleTools, move_the_player_and_the_end) {
    Falls game;
    auto* falls = &CascadeSalesInstances::all().front();
    falls->cycles = 2;
    rt::make<CascadeSalesToolsPopup>(*falls)->displayPopUp();
    game.wait(1);
    game.tap("currentSale/increment");
    EXPECT_EQ(progress().getCurrentSale(), 1);
    game.tap("Go to last sale");
    EXPECT_EQ(progress().getCurrentSale(), 5);
    EXPECT_EQ(progress().getCurrentCycle(), 2);
    const rt::Milliseconds end = *falls->endTime;
    game.tap("-1d");
    EXPECT_EQ(end - *falls->endTime, rt::Milliseconds(A_DAY * 1000));
    game.tap("Close");
    game.wait(1);
    EXPECT_FALSE(game.shows("CascadeSalesToolsPopup"));
}

}  // namespace
