// Covers ConsumingStore and PurchaseTracking.
#include "features/store/Payments.h"
#include "data/formats/Json.h"
#include "features/store/PurchasePopupsFlow.h"
#include "features/store/StoreManager.h"
#include "features/store/SubscriptionManager.h"
#include "features/store/platform/FulfilledTransactions.h"
#include "features/store/platform/StoreWrapper.h"
#include "runtime/files/Folder.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/StoreNotifications.h"
#include "services/device/billing/StoreKit.h"
#include "services/device/phone/Phone.h"
#include "services/device/social/Facebook.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/TestServer.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

using namespace game;
using testing::ElementsAre;

namespace {

constexpr int AT_FIRST = 90, IN_THE_PACK = 550;

CurrencyStoreObject sold(std::string_view shortName) {
    return Singleton::storeManager()
        .getStoreObject(std::string("com.vantor.hollowmere.").append(shortName))
        .value();
}

struct Buyer : test::Player {
    explicit Buyer(std::string platform = "android") : Player({.launch = {.platform = std::move(platform)}}) {
        toHub();
        wait(1);
    }

    void order(std::string choice, const CurrencyStoreObject& item = sold("coins_2")) {
        phone().willAnswer("payment", std::move(choice));
        item.requestPayment([this](PaymentOutcome outcome) { outcomes.push_back(outcome); });
    }

    void comeBack() {
        restart();
        pressPlay();
        wait(5);
    }

    void changeTheStore(const std::string& change) {
        server().command("config StoreConfig " + change);
        Singleton::gs().update();
        wait(3);
    }

    static bool thePhoneHoldsAnOrder() {
        const rt::Value orders = Phone::kept("billing")["orders"];
        return std::ranges::any_of(orders.members(), [](const auto& order) {
            const auto& [sku, record] = order;
            return record.isObject();
        });
    }

    std::vector<PaymentOutcome> outcomes;
};

TEST(Paying, brings_the_goods_once_on_every_phone_also_if_it_says_everything_twice) {
    for (const char* platform : {"android", "ios", "amazon"}) {
        SCOPED_TRACE(platform);
        Buyer game(platform);
        game.phone().tellTwice();
        for (int packs = 1; packs <= 2; ++packs) {
            game.order("pay");
            game.press("PurchaseCompletePopup/buybutton");
            game.wait(2);
            EXPECT_EQ(game.coins(), AT_FIRST + packs * IN_THE_PACK);
            EXPECT_FALSE(game.shows("PurchaseCompletePopup") || game.shows("PurchaseFailPopup"));
        }
        EXPECT_THAT(game.outcomes, ElementsAre(PaymentOutcome::Paid, PaymentOutcome::Paid));
        EXPECT_FALSE(game.thePhoneHoldsAnOrder());
        EXPECT_TRUE(Singleton::user().isPayer());
    }
}

TEST(Paying, is_reported_once_as_revenue_on_every_phone) {
    for (const char* platform : {"android", "ios", "amazon"}) {
        SCOPED_TRACE(platform);
        Buyer game(platform);
        game.order("pay");
        game.wait(3);
        game.comeBack();
        Singleton::trackingManager().flush();
        game.wait(2);
        const std::string heard = game.server().command("analytics");
        const std::string sale = R"("app_store_id":"com.vantor.hollowmere.coins_2","quantity":"1")";
        const std::size_t first = heard.find(sale);
        EXPECT_NE(first, heard.npos);
        EXPECT_EQ(first, heard.rfind(sale));
        EXPECT_THAT(game.complaints(), testing::IsEmpty());
    }
}

TEST(Paying, that_is_cancelled_or_declined_gives_nothing_and_can_be_tried_again) {
    Buyer game;
    for (const char* choice : {"cancel", "decline"}) {
        game.order(choice);
        game.wait(2);
        if (game.shows("PurchaseFailPopup")) game.press("PurchaseFailPopup/okButton");
        game.wait(1);
        EXPECT_EQ(game.coins(), AT_FIRST);
    }
    EXPECT_THAT(game.outcomes,
                testing::AllOf(testing::SizeIs(2), testing::Each(testing::Ne(PaymentOutcome::Paid))));
    game.order("pay");
    game.wait(2);
    EXPECT_EQ(game.coins(), AT_FIRST + IN_THE_PACK);
}

TEST(Paying, survives_a_kill_in_any_frame_with_the_goods_given_once) {
    for (int frames = 0; frames < 60; ++frames) {
        SCOPED_TRACE(frames);
        Buyer game;
        game.order("pay");
        ASSERT_TRUE(game.waitUntil(Buyer::thePhoneHoldsAnOrder));
        for (int frame = 0; frame < frames; ++frame) game.runtime().step();
        const bool wasOver = !game.thePhoneHoldsAnOrder();
        game.comeBack();
        EXPECT_EQ(game.coins(), AT_FIRST + IN_THE_PACK);
        EXPECT_FALSE(game.thePhoneHoldsAnOrder());
        if (wasOver) return;
    }
    FAIL() << "the purchase was never consumed";
}

TEST(Paying, that_cannot_be_consumed_is_not_given_again_at_the_next_start) {
    Buyer game;
    game.phone().ignore("consume");
    game.order("pay");
    game.wait(2);
    ASSERT_TRUE(game.thePhoneHoldsAnOrder());
    Phone::script().ignored.clear();
    game.comeBack();
    EXPECT_EQ(game.coins(), AT_FIRST + IN_THE_PACK);
    EXPECT_FALSE(game.thePhoneHoldsAnOrder());
}

TEST(Paying, is_given_once_although_nothing_of_it_can_be_written) {
    Buyer game;
    game.order("pay");
    const std::string folder = game.runtime().storage().root() + "/store";
    std::filesystem::remove_all(folder);
    std::ofstream(folder) << "a file stands in its place";
    for (int start = 0; start < 3; ++start) {
        if (start > 0) game.restart();
        game.press("GenericPopup/okButton");  // "Cannot save"
        if (start > 0) game.pressPlay();
        game.wait(8);
        EXPECT_EQ(game.coins(), AT_FIRST + IN_THE_PACK) << start;
    }
}

TEST(Paying, later_brings_what_was_offered_and_only_once_it_is_paid) {
    Buyer game;
    CurrencyStoreObject offer = sold("pregame_offer");
    offer.objects = {{"booster", "row_breaker", 7}};
    const int before = Singleton::user().getBooster(User::BOOSTER, "row_breaker");
    game.order("later", offer);
    game.wait(3);
    game.comeBack();
    sold("pregame_offer").requestPayment();  // refused; the first order stays
    game.wait(2);
    EXPECT_TRUE(game.shows("pending_popup"));
    EXPECT_EQ(game.coins(), AT_FIRST);
    game.wait(60);
    game.comeBack();
    EXPECT_EQ(game.coins(), AT_FIRST + offer.amount);
    EXPECT_EQ(Singleton::user().getBooster(User::BOOSTER, "row_breaker"), before + 7);
}

TEST(Paying, later_brings_the_goods_at_their_old_price_whatever_the_store_sells_by_then) {
    for (const char* change : {R"({"coins_2": {"amount": 1, "costOverride": 9.99}})",
                               R"({"coins_2": {"sku": "com.vantor.hollowmere.other"}})"}) {
        SCOPED_TRACE(change);
        Buyer game;
        game.order("later");
        game.changeTheStore(change);
        game.comeBack();
        game.wait(60);
        game.comeBack();
        EXPECT_EQ(game.coins(), AT_FIRST + IN_THE_PACK);
        EXPECT_FALSE(game.thePhoneHoldsAnOrder());
        Singleton::trackingManager().flush();
        game.wait(2);
        EXPECT_NE(game.server().command("analytics").find(R"("loccurr_val":"4.99")"), std::string::npos);
    }
}

TEST(Paying, later_brings_the_goods_of_an_order_that_an_earlier_version_saved_without_its_product) {
    Buyer game;
    game.order("later");
    game.changeTheStore(R"({"coins_2": {"sku": "com.vantor.hollowmere.other"}})");
    rt::Value billing = Phone::kept("billing");
    Phone::keep("billing", billing.set({"orders", "com.vantor.hollowmere.coins_2", "product"}, {}));
    game.wait(60);
    game.comeBack();
    EXPECT_EQ(game.coins(), AT_FIRST + IN_THE_PACK);
    EXPECT_FALSE(game.thePhoneHoldsAnOrder());
}

TEST(Paying, names_what_is_sold_while_a_change_waits_for_the_next_start) {
    for (const bool startsOnline : {true, false}) {
        SCOPED_TRACE(startsOnline);
        Buyer game;
        game.restart();
        game.phone().setLink(startsOnline);
        game.pressPlay();
        game.changeTheStore(R"({"coins_2": {"amount": 1000, "costOverride": 9.99}})");
        game.phone().setLink(true);
        game.wait(1);
        sold("coins_2").requestPayment();
        ASSERT_TRUE(game.waitFor("pay"));
        EXPECT_TRUE(game.showsText("550 coins"));
        EXPECT_TRUE(game.showsText("$4.99 from the pretend card"));
    }
}

TEST(Paying, finds_the_billing_once_there_is_a_network_and_finishes_quietly_if_that_goes_after_the_sheet) {
    Buyer game;
    game.phone().fail("init");
    game.comeBack();
    Phone::script().failing.clear();
    game.phone().setLink(false);
    game.wait(1);
    game.phone().setLink(true);
    game.wait(1);

    game.order("pay");
    ASSERT_TRUE(game.waitUntil(Buyer::thePhoneHoldsAnOrder));
    game.phone().setLink(false);
    game.wait(40);
    EXPECT_TRUE(game.shows("PurchaseCompletePopup") && game.thePhoneHoldsAnOrder());
    game.phone().setLink(true);
    game.wait(31);
    EXPECT_FALSE(game.thePhoneHoldsAnOrder() || game.shows("PurchaseFailPopup"));
    EXPECT_EQ(game.coins(), AT_FIRST + IN_THE_PACK);
}

// Sends what the phone's billing would report.
void billingSays(const StoreKitEvent::Type& event, std::string_view sku, int order, double expiry = 0) {
    using rt::Value;
    const Value details = Value::object(
        {{"purchaseState", "1"}, {"purchaseTime", order}, {"subscriptionExpirationDate", expiry}});
    const Value receipt = Value::object({{"orderId", std::to_string(order)},
                                         {"consumeToken", "token"},
                                         {"receiptObjectJson", rt::toJson(details)}});
    const Value product = Value::object({{"ProductId", sku}, {"Type", "0"}, {"Receipt", receipt}});
    StoreKit::instance().onEventReceived(
        rt::toJson(Value::object({{"Event", event.name.text()},
                                  {"Data", rt::toJson(Value::object({{"StorekitProduct", product}}))}})));
}

TEST(Paying, for_an_unknown_product_gives_nothing_leaves_it_with_the_phone_and_holds_nobody_up) {
    Buyer game;
    Phone::script().calls.emplace();
    billingSays(StoreKitEvent::PURCHASE_SUCCESS, "com.vantor.hollowmere.moon", 1);
    billingSays(StoreKitEvent::PENDING_PURCHASE, "com.vantor.hollowmere.moon", 2);
    game.enterFromTheHub();
    game.winAndGoHome();
    EXPECT_TRUE(game.waitFor("nextLevelButton"));
    EXPECT_TRUE(game.complainedOf("moon"));
    EXPECT_FALSE(Singleton::user().isPayer());
    EXPECT_THAT(game.phone().calls("consume"), testing::IsEmpty());
}

TEST(Paying, without_the_billing_extension_is_settled_at_once_and_can_be_repeated) {
    Buyer game;
    game.phone().uninstall(std::string(StoreKit::EXTENSION_ID));
    game.comeBack();
    for (int packs = 1; packs <= 2; ++packs) {
        game.order("cancel");  // no payment dialog opens, so nothing can be cancelled
        EXPECT_EQ(game.coins(), AT_FIRST + packs * IN_THE_PACK);
        game.press("PurchaseCompletePopup/buybutton");
        game.wait(2);
        EXPECT_TRUE(StoreKit::transactions().empty());
    }

    std::vector<std::string> refusals;
    const auto probe = rt::make<test::Probe>();
    for (const auto& type : {StoreKitEvent::PURCHASE_FAIL, StoreKitEvent::CONSUME_FAIL, StoreKitEvent::ERROR})
        probe->on(StoreKit::instance(), type,
                  [&](const StoreKitEvent& event) { refusals.push_back(event.error); });
    StoreKit::init({StoreKitProduct("moon")}, {false, false});
    for (const char* product : {"sun", "moon", "moon"}) StoreKit::purchase(product);
    StoreKit::consume(
        rt::Value(StoreKit::products()["moon"]).set({"transaction", "_purchaseToken"}, "other"));
    StoreKit::restore();
    EXPECT_THAT(refusals, ElementsAre("Product not found.", "Product already purchased.",
                                      "Invalid purchase token.", "Context unavailable."));
}

// Logs the player in, and replaces the phone's store with that of the cloud games.
void openTheWebStore(Buyer& game) {
    Facebook& network = Facebook::instance();
    network.init("1001", game.stage());
    game.wait(1);
    game.phone().willAnswer("login", "login");
    network.loginWithReadPermissions({"user_friends"});
    game.wait(1);
    network.gamingServices().cloudGames.init();
    StoreWrapper::initStore(
        {}, StoreFactory::PLATFORM_FACEBOOK, &Singleton::service<FulfilledTransactions>(),
        [](const StoreEvent& event) { Singleton::storeManager().onPurchaseSuccess(event); });
    Singleton::purchasePopupsFlow().init();
    game.wait(1);
}

TEST(Paying, on_the_web_gives_once_and_finishes_what_a_kill_has_left_open) {
    const auto isOpen = [] { return !Phone::kept("social")["purchases"].empty(); };
    Buyer game;
    openTheWebStore(game);
    for (const char* choice : {"cancel", "pay"}) {
        game.order(choice);
        game.wait(2);
    }
    EXPECT_THAT(game.outcomes, ElementsAre(PaymentOutcome::Refused, PaymentOutcome::Paid));
    EXPECT_FALSE(isOpen());

    game.order("pay");
    ASSERT_TRUE(game.waitUntil(isOpen));
    game.restart();
    game.toTitle();
    openTheWebStore(game);
    game.pressPlay();
    game.wait(5);
    constexpr int FOR_SIGNING_IN = 25;
    EXPECT_EQ(game.coins(), AT_FIRST + FOR_SIGNING_IN + 2 * IN_THE_PACK);
    EXPECT_TRUE(game.shows("PurchaseCompletePopup"));
    EXPECT_FALSE(isOpen());
}

TEST(Paying, without_a_phone_always_gets_an_answer_and_goods_only_if_paid) {
    for (const char* platform : {"desktop", "web"}) {
        SCOPED_TRACE(platform);
        Buyer game(platform);
        game.order("pay");
        game.wait(5);
        const bool isPaid = platform == std::string_view("desktop");  // the web's store cannot start here
        EXPECT_THAT(game.outcomes, ElementsAre(isPaid ? PaymentOutcome::Paid : PaymentOutcome::Refused));
        EXPECT_EQ(game.coins(), AT_FIRST + (isPaid ? IN_THE_PACK : 0));
    }
}

TEST(Paying, for_the_club_records_its_perks_and_the_first_question_ends_it) {
    Buyer game;
    game.order("pay", sold("vipbundle"));
    game.wait(3);
    SubscriptionManager& club = Singleton::subscriptionManager();
    EXPECT_FALSE(club.isSubscriptionActive());
    EXPECT_TRUE(club.getSubscriptionData(SubscriptionType::EXTEND_LIVES_CAP).isNothing());
    EXPECT_EQ(club.getSubscriptionData(SubscriptionType::EXTEND_LIVES_CAP,
                                       SubscriptionManager::Expired::Included)["amount"],
              8);
}

TEST(Paying, for_the_club_elsewhere_is_found_by_the_check_and_gives_once_for_each_renewal) {
    Buyer game;
    const test::Recorder ear(NotificationType::STORE_BUY);
    const auto renewalsAfter = [&](int order, double seconds) {
        billingSays(StoreKitEvent::SUBSCRIPTION_CHECKED, sold("vipbundle").sku, order, 2e12 + order);
        game.wait(seconds);
        return ear.heard.size();
    };
    EXPECT_EQ(renewalsAfter(1, 2), 0u);  // renewals are off, as no platform is listed
    Singleton::bootstrapConfig().store(
        "SubscriptionConfig",
        rt::parseJson(R"({"checkOnlineTime": 10000, "subscriptionAvailable": ["android"]})"));
    EXPECT_EQ(renewalsAfter(1, 13), 1u);
    EXPECT_EQ(renewalsAfter(2, 3), 1u);  // too soon to look again
    EXPECT_EQ(renewalsAfter(2, 20), 2u);
    EXPECT_FALSE(Singleton::subscriptionManager().actualSubscription().active);
}

}  // namespace
