// Covers CampaignView.
#include "data/formats/Json.h"
#include "features/promotions/campaigns/CampaignActions.h"
#include "features/store/StoreManager.h"
#include "runtime/navigation/PopupLayer.h"
#include "services/bus/StoreNotifications.h"
#include "services/device/phone/Phone.h"
#include "services/player/User.h"
#include "support/Campaign.h"
#include "support/Player.h"
#include "support/Services.h"
#include "support/TestServer.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NetworkUnavailablePopup.h"

#include <gmock/gmock.h>

using namespace game;
using rt::parseJson, rt::Value;

namespace {

CRMManager& crm() {
    return Singleton::crmManager();
}

int coins() {
    return Singleton::user().getCurrencyBalance("coins");
}

int mallets() {
    return Singleton::user().getBooster("booster", "single_block_breaker");
}

constexpr const char* GIFT = R"({"type": "gift_items", "id": "coins", "subtype": "coins", "amount": 70})";

}  // namespace

TEST(CampaignData, are_refused_where_the_game_cannot_keep_the_promise) {
    test::Services game;
    Singleton::user().adjustBooster(User::PREGAME_BOOSTER, "butterfly", 20);  // as many as a player can have
    const std::tuple<const char*, const char*, bool> cases[] = {
        {"deep_link", GIFT, true},
        {"deep_link",
         R"({"type": "gift_multiple_items", "items": [{"id": "rainbow", "subtype": "pregame_booster", "powerup": "rainbow"}]})",
         true},
        {"deep_link",
         R"({"type": "gift_multiple_items", "items": [{"id": "butterfly", "subtype": "pregame_booster", "powerup": "butterfly"}]})",
         false},
        {"deep_link", R"({"type": "gift_items", "subtype": "coins", "amount": 0})", false},
        {"deep_link", R"({"type": "gift_items", "subtype": "gems", "amount": 1})", false},
        {"deep_link", R"({"type": "gift_items", "subtype": "booster", "powerup": "row_breaker"})", true},
        {"deep_link", R"({"type": "gift_items", "subtype": "booster", "powerup": "lawnmower"})", false},
        {"deep_link", R"({"type": "gift_multiple_items"})", false},
        {"deep_link",
         R"({"type": "gift_multiple_items", "items": [{"subtype": "life"}, {"subtype": "tea"}]})", false},
        {"map_badge", R"({"type": "store.powerup", "subtype": "booster", "powerup": "lawnmower"})", false},
        {"deep_link", R"({"type": "level", "level": 12})", true},
        {"deep_link", R"({"type": "level", "level": 4000})", false},
        {"sale", R"({"package": "COM.Vantor.hollowmere.coins_1"})", true},
        {"sale", R"({"package": "com.vantor.hollowmere.moon"})", false},
        {"sale", "{}", false},
        {"more_sales", "{}", true}};
    for (const auto& [type, data, valid] : cases)
        EXPECT_EQ(CampaignActions::isValid(type, {"a", false, parseJson(data)}), valid) << type << data;
}

TEST(CampaignData, sell_their_own_copy_of_what_the_catalogue_has) {
    test::Services game;
    const auto item = CampaignActions::itemOf(parseJson(R"({"package": "com.vantor.hollowmere.bundle_small",
        "coins": 500, "price": 4.5, "type": [{"id": "butterfly", "type": "pregame_booster", "amount": 9}],
        "items": [{"id": "single_block_breaker", "type": "booster", "amount": 5}]})"));
    EXPECT_EQ(item->cost(), 4.5);
    EXPECT_EQ(item->price_per_unit, 0.009);
    EXPECT_EQ(item->objects.size(), 1u);
    const int mallet = mallets();
    item->buy();
    EXPECT_EQ(coins(), 590);
    EXPECT_EQ(mallets(), mallet + 5);
    EXPECT_EQ(Singleton::storeManager().getStoreItem("bundle", "bundle_small")->amount, 400);
}

TEST(CampaignData, without_an_amount_give_one) {
    test::Services game;
    const auto given = CampaignActions::carryOut(
        {"a", false, parseJson(R"({"type": "gift_items", "id": "coins", "subtype": "coins"})")}, [](bool) {});
    ASSERT_EQ(given.size(), 1u);
    EXPECT_EQ(given[0].amount, 1);
    EXPECT_EQ(coins(), 91);
}

TEST(CampaignPopups, leave_the_screen_dark_for_the_prize_that_follows) {
    test::Player game;
    game.toHub(5);
    const auto gift = rt::make<test::Campaign>("deep_link", GIFT);
    ASSERT_TRUE(crm().checkNextEvent(gift));
    game.wait(1);
    gift->box->click("ok");
    ASSERT_TRUE(game.waitUntil([] { return FLPopUpManager::getCurrentPopUp(); }));
    const rt::DisplayObject* overlay =
        rt::PopupLayer::current().overlayOf(*FLPopUpManager::getCurrentPopUp());
    ASSERT_TRUE(overlay);
    EXPECT_GT(overlay->alpha(), 0.5f);
}

TEST(CampaignPopups, leave_a_badge_below_whatever_covers_home) {
    test::Player game;
    game.toHub(5);
    game.stage().add<rt::Container>().setName("clouds");  // the clouds of a map that closes
    const auto badge = test::showCampaign("map_badge", GIFT);
    game.wait(1);
    EXPECT_EQ(game.stage().children().back()->name(), "clouds");
    EXPECT_TRUE(game.reachablePointOf(*game.find("campaign")));
}

TEST(CampaignPopups, pay_once_however_often_a_gift_for_life_is_offered) {
    test::Player game;
    game.toHub(5);
    for (const int paid : {70, 70}) {
        const auto gift = rt::make<test::Campaign>("deep_link", GIFT);
        gift->onceOnly = true;
        EXPECT_EQ(crm().checkNextEvent(gift), coins() == 90);
        if (crm().hasPopup()) gift->box->click("ok");
        EXPECT_EQ(coins(), 90 + paid);
        EXPECT_FALSE(crm().hasPopup());
        game.wait(3);
        game.restart();
        game.toHub(5);
    }
}

TEST(CampaignPopups, sell_what_they_show_and_are_completed_by_that_payment_only) {
    test::Player game;
    game.toHub(5);
    const char* const sale = R"({"package": "com.vantor.hollowmere.coins_1", "coins": 300, "price": 0.5})";
    test::startASale(3600);
    ASSERT_TRUE(crm().isSaleBadgeAvailable());

    const auto offer = test::showCampaign("sale", sale);
    game.phone().willAnswer("payment", "cancel");
    offer->box->click("buy");
    game.wait(2);
    EXPECT_EQ(coins(), 90);
    CurrencyStoreObject{*Singleton::storeManager().getStoreObjectBySku("com.vantor.hollowmere.coins_1")}
        .buy();
    EXPECT_EQ(coins(), 190);
    EXPECT_EQ(offer->completed, 0);

    const auto again = rt::make<test::Campaign>("sale", sale);
    again->id = "another";
    ASSERT_TRUE(crm().checkNextEvent(again));
    game.phone().willAnswer("payment", "pay");
    again->box->click("buy");
    EXPECT_TRUE(game.waitUntil([&] { return again->completed == 1; }));
    EXPECT_EQ(coins(), 490);
    EXPECT_TRUE(crm().isSaleBadgeAvailable());
}

TEST(CampaignPopups, sell_the_pack_whose_button_was_pressed) {
    test::Player game;
    game.toHub(5);
    game.phone().willAnswer("payment", "pay");
    const auto offer =
        test::showCampaign("more_sales", R"({"buy_1": {"package": "com.vantor.hollowmere.coins_2"},
        "buy_2": {"package": "com.vantor.hollowmere.coins_1", "coins": 300, "price": 0.5}})");
    offer->box->click("buy_2");
    EXPECT_TRUE(game.waitUntil([&] { return offer->completed == 1; }));
    EXPECT_EQ(coins(), 390);
}

TEST(CampaignPopups, lead_where_they_promise) {
    test::Player game;
    game.toHub(5);
    const std::pair<const char*, const char*> cases[] = {
        {R"({"type": "settings"})", "MainMapSettingsRevampPopup"},
        {R"({"type": "level", "level": 4})", "PregameRevampPopup"},
        {R"({"type": "level", "level": 12})", ""},
        {R"({"type": "inbox"})", "MailSlideoutPopup"},
        {R"({"type": "quests"})", "BottomHUDPopup"},
        {R"({"type": "facebook_connect"})", "ConnectToFacebookPopup"},
        {R"({"type": "store.coins"})", "StoreScreen"}};
    for (const auto& [data, place] : cases) {
        const auto offer = test::showCampaign("deep_link", data);
        offer->box->click("ok");
        game.wait(2);
        const auto* popup = FLPopUpManager::getCurrentPopUp();
        if (std::string_view(place) == "StoreScreen")
            EXPECT_TRUE(game.shows(place)) << game.tree();
        else
            EXPECT_STREQ(popup ? popup->getPopupName().text() : "", place) << data;
        EXPECT_EQ(offer->completed, 1);
        if (popup) game.press(rt::Key::Back);
        game.wait(1);
    }
}

TEST(CampaignPopups, let_a_purchase_that_lacks_coins_wait_until_theirs_is_paid_for) {
    test::Player game;
    game.server().content("campaigns", R"({"triggers": {"out_of_currency": {"type": "seq", "events": ["a"]}},
        "campaigns": {"a": {"type": "sale", "popup": "p", "data": {"package": "com.vantor.hollowmere.coins_1"}}}})");
    game.server().content("popups", R"({"p": {"width": 90, "height": 90, "assets": [
        {"type": "btn", "id": "buy", "url": "https://hollowmere.example/files/banner.png"}]}})");
    game.toHub(5);
    game.wait(2);
    ASSERT_TRUE(Singleton::user().spendCurrency(80, "coins"));
    int coinsThen = 0;
    ASSERT_TRUE(crm().outOfCurrency([&] { coinsThen = coins(); }));
    game.press("campaign/buy");
    game.wait(2);
    EXPECT_EQ(coinsThen, 0);  // the player has not paid yet
    game.press("pay");
    game.wait(3);
    EXPECT_EQ(coinsThen, 110);
}

TEST(CampaignPopups, that_come_once_in_a_life_come_again_if_home_is_left_before_they_show) {
    struct LatePopup : test::PlainPopup {
        bool isLoaded() const override { return false; }
    };
    test::Player game;
    game.server().content("campaigns",
                          R"({"triggers": {"tutorial_completed": {"type": "seq", "events": ["a"]}},
        "campaigns": {"a": {"type": "deep_link", "popup": "p", "data": {"type": "refill_lives"}}}})");
    game.server().content("popups", R"({"p": {"width": 90, "height": 90, "assets": [
        {"type": "btn", "id": "ok", "url": "https://hollowmere.example/files/banner.png"}]}})");
    game.toHub(12);
    game.wait(2);
    const auto late = rt::make<test::Campaign>("deep_link", GIFT);
    late->box = rt::make<LatePopup>();
    ASSERT_TRUE(crm().checkNextEvent(late, "tutorial_completed"));
    crm().hideCRM();
    EXPECT_FALSE(crm().hasPopup());
    test::bus().send(NotificationType::CHECK_CRM_POPUPS);
    EXPECT_TRUE(game.waitUntil([] { return crm().hasPopup(); }, 3));
}

TEST(CampaignPopups, stay_while_the_network_is_away_and_close_on_other_buttons) {
    test::Player game;
    game.toHub(5);
    Singleton::setNetworkAvailable(false);
    game.wait(2);
    game.press(rt::Key::Back);  // closes home's own message about the network
    game.wait(2);
    const auto sale =
        test::showCampaign("more_sales", R"({"buy_2": {"package": "com.vantor.hollowmere.coins_1"}})");
    sale->box->click("buy_2");
    game.wait(1);
    EXPECT_TRUE(game.shows("NetworkUnavailablePopup"));
    EXPECT_FALSE(game.shows("campaignPopup"));
    game.press(rt::Key::Back);
    game.wait(1);
    EXPECT_TRUE(game.shows("campaignPopup"));
    EXPECT_EQ(sale->box->rearmed, 1);

    Singleton::setNetworkAvailable(true);
    sale->box->click("buy_0");
    EXPECT_FALSE(crm().hasPopup());
}

TEST(CampaignPopups, whose_pictures_fail_or_are_late_hold_nobody_up) {
    for (const char* picture : {"nowhere.png", "banner.png"}) {
        test::Player game;
        game.server().trouble("files/banner.png", test::Silent{}, 9);
        game.server().content("campaigns", R"({"triggers": {"promo_code": {"type": "seq", "events": ["a"]}},
            "campaigns": {"a": {"type": "deep_link", "popup": "p", "data": {"type": "refill_lives"}}}})");
        game.server().content("popups", R"({"p": {"width": 90, "height": 90, "assets": [
            {"type": "img", "url": "https://hollowmere.example/files/)" +
                                            std::string(picture) + R"("}]}})");
        game.toHub(5);
        game.wait(2);
        crm().promoCode();
        rt::make<NetworkUnavailablePopup>()->pushToQueue();
        game.wait(1);
        EXPECT_TRUE(game.shows("NetworkUnavailablePopup")) << picture;
        game.wait(40);
        EXPECT_FALSE(crm().hasPopup() || game.shows("campaign")) << picture;
    }
}
