#include "data/formats/Json.h"
#include "services/ServicesManager.h"
#include "services/analytics/AnalyticsValidator.h"
#include "services/analytics/TrackingManager.h"
#include "services/analytics/client/AnalyticsManager.h"
#include "services/analytics/client/AnalyticsStores.h"
#include "services/analytics/purchases/ExternalAnalytics.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/StoreNotifications.h"
#include "services/bus/TutorialNotifications.h"
#include "services/device/phone/Phone.h"
#include "services/gs/core/APIError.h"
#include "support/Game.h"
#include "support/TestServer.h"

#include <gmock/gmock.h>

namespace game {
namespace {

using rt::parseJson;
using testing::HasSubstr;

TEST(AnalyticsClient, a_return_within_a_minute_continues_the_session) {
    test::Game game;
    game.toTitle();
    const auto sessionsAfter = [&](double secondsAway) {
        Singleton::trackingManager().libEndSession();
        game.wait(secondsAway);
        Singleton::trackingManager().startSession();
        game.wait(1);
        const std::string lines = game.server().command("analytics");
        int count = 0;
        for (std::size_t at = 0; (at = lines.find("USER_DATA ", at)) != lines.npos; ++at) ++count;
        return count;
    };
    EXPECT_EQ(sessionsAfter(30), 1);
    EXPECT_EQ(sessionsAfter(61), 2);
}

TEST(AnalyticsClient, a_purchase_is_recorded_with_its_price_and_tried_twice) {
    test::Game game;
    game.toHub();
    rt::Value transaction = parseJson(R"({"productIdentifier": "coins_1", "_signature": "proof"})");
    EXPECT_THROW(MTXTrackingData::createWithTransaction(transaction), APIError);
    transaction.set("productIdentifier", "com.vantor.hollowmere.bundle_tiny");

    const std::string address = "analytics/android_microtransactions/record_transaction.php";
    game.server().trouble(address, test::Status{500});
    Singleton::trackingManager().trackMTX("", MTXTrackingData::createWithTransaction(transaction));
    game.wait(2);
    EXPECT_EQ(game.server().requests(address).size(), 2u);
    game.wait(60);  // until the client has reported the player
    EXPECT_THAT(game.server().command("analytics"),
                testing::AllOf(HasSubstr(R"("loccurr_cd":"USD")"), HasSubstr(R"("market_id":"GO")"),
                               testing::ContainsRegex("alias[0-9a-f]+ transaction")));
}

TEST(AnalyticsClient, each_store_proves_a_purchase_in_its_own_way) {
    using Store = MTXTrackingData::Store;
    const rt::Value transaction = parseJson(R"({"productIdentifier": "com.vantor.hollowmere.bundle_tiny",
        "_signature": "signed", "_signedData": "data", "_userId": "buyer", "_purchaseToken": "token",
        "_receipt": "{\"n\":1}", "_transactionIdentifier": "order"})");
    for (const auto& [platform, store, proof, id] :
         {std::tuple{"android", Store::OfThePlatform, "signed", "data"},
          {"amazon", Store::Amazon, "buyer", "token"},
          {"ios", Store::OfThePlatform, "eyJuIjoxfQ==", "order"}}) {
        test::Game game({.launch = {.platform = platform}});
        game.toTitle();
        const MTXTrackingData sale = MTXTrackingData::createWithTransaction(transaction, store);
        EXPECT_EQ(sale.responseCode, proof);
        EXPECT_EQ(sale.storeTransactionId, id);
        if (platform == std::string("ios")) {
            EXPECT_THROW(MTXTrackingData::createWithTransaction(transaction, Store::Amazon), APIError);
        }
    }
}

TEST(AnalyticsClient, a_campaign_whose_link_brought_the_player_back_is_told_of_it) {
    test::Game game({.launch = {.language = "en-US",
                                .url = "hollowmere://CRM?eventId=a%20b&type=sale&trigger&clickId=7"}});
    game.toHub();
    Singleton::trackingManager().flush();
    game.wait(1);
    EXPECT_THAT(game.server().command("analytics"),
                testing::AllOf(HasSubstr(R"("campaign_id":"a b","promo_type":"sale","trigger_type":"")"),
                               HasSubstr(R"("click_id":"7")")));
}

TEST(AnalyticsClient, each_platform_knows_its_buyer_and_has_its_market) {
    struct Case {
        const char *platform, *helper, *userKey, *market, *proof;
    };
    for (const Case& each : {Case{"android", "Android", "androidId", "GO", "response"},
                             {"ios", "iOS", "idfv", "IT", "transaction_data"},
                             {"web", "Facebook", "facebookId", "FB", "response"}}) {
        test::Game game({.launch = {.platform = each.platform}});
        game.toTitle();
        const auto helper = gs::PlatformHelperFactory::getPlatformHelper(parseJson(R"({"facebookId": "7"})"));
        EXPECT_EQ(helper->getPlatformName(), each.helper);
        EXPECT_NE(helper->getUserId(), "");
        EXPECT_EQ(helper->getAllAtributes()[each.userKey], helper->getRealUserId());

        Singleton::trackingManager().trackMTX("", {.productId = "coins_1", .responseCode = "sealed"});
        Singleton::trackingManager().trackMTX("", {.responseCode = "of nothing"});
        game.wait(1);
        const std::string heard = game.server().command("analytics");
        EXPECT_THAT(heard, HasSubstr(std::string(R"("market_id":")").append(each.market)));
        EXPECT_THAT(heard, HasSubstr(std::string(each.proof).append(R"(":"sealed")")));
        EXPECT_THAT(heard, testing::Not(HasSubstr("of nothing")));
    }
}

TEST(AnalyticsClient, batches_are_numbered_from_their_newest_event_and_quantities_add_up) {
    test::Game game;
    game.toTitle();
    AnalyticsManager& client = AnalyticsManager::sharedInstance();
    client.flush();
    for (const char* values : {R"({"k": 1, "q": 2})", R"({"k": 2, "q": 1})", R"({"k": 1, "q": 5.9})"})
        client.trackCumulativeEvent("SUM", parseJson(values), "k", "q");
    EXPECT_THROW(client.trackEvent("MTX_TXN"), std::runtime_error);
    client.flush();
    game.wait(1);
    const std::string form = game.server().requests("analytics/process_queue.php").back().request.body;
    EXPECT_THAT(form, testing::MatchesRegex("[^&]*%22k%22%3A2%2C%22q%22%3A1[^&]*&[^&]*%22q%22%3A7[^&]*"));
}

TEST(AnalyticsClient, the_cache_has_a_limit_and_keeps_what_fails_again) {
    test::Game game;
    game.toTitle();
    game.wait(2);
    AnalyticsSharedObject& cache = Singleton::service<AnalyticsSharedObject>();
    const auto report = [&](int count) {
        for (int n = 0; n < count; ++n) Singleton::trackingManager().lowMemory(n);
        Singleton::trackingManager().flush();
        game.wait(2);
    };
    game.server().down();
    report(160);
    EXPECT_EQ(cache.records().size(), 150);

    game.server().up();
    game.server().trouble("analytics/process_queue.php", test::Late{10});
    game.server().trouble("analytics/process_queue.php", test::Status{503});
    report(1);
    EXPECT_EQ(cache.records().size(), 150);
    report(1);
    EXPECT_TRUE(game.waitUntil([&] { return cache.records().empty(); }));
}

TEST(Attribution, a_milestone_is_told_once_in_a_life_and_a_sale_every_time) {
    test::Game game;
    for (int run = 0; run < 2; ++run) {
        game.toHub();
        test::bus().send(NotificationType::FINAL_TUTORIAL_COMPLETE);
        for (const char* currency : {"dollars", "coins"})
            test::bus().send(NotificationType::STORE_BUY, {.currency_type = currency});
        game.wait(5);
        game.restart();
    }
    std::string told;
    for (const rt::Value& given : game.phone().calls("trackEvent")) told += given[0].toString() + " ";
    EXPECT_EQ(told, "_Install Tutorial_Complete c3zu8h c3zu8h ");
}

TEST(AnalyticsRules, say_what_is_wrong_with_an_event) {
    const rt::Value values = parseJson(R"({"amount": 0, "name": "x"})");
    const IHookValidation positive =
        HookValidationFieldValidations("amount", {FieldValidationGreaterThan(0)});
    EXPECT_THAT(positive(values), HasSubstr("The value 0 is less than 0"));
    EXPECT_EQ(HookValidationConditionalAnd({HookValidationFieldExist("other")}, positive, false)(values), "");
    EXPECT_EQ(HookValidationConditionalAnd({HookValidationFieldExist("name")}, positive)(values),
              positive(values));

    HookFactory factory;
    const auto errorsOf = [&](const char* id, const char* json) {
        return factory.createHookValidator(id, parseJson(json)).getErrors(parseJson(json));
    };
    EXPECT_THAT(errorsOf("GAME_BONUS", R"({"item_id": "coins", "amount": 5, "source": "a", "hc_bal": 5,
                                           "currency_cd": "coins", "item_qty": 1, "item_bal": 5})"),
                testing::ElementsAre("Field 'item_bal' does exist"));
    EXPECT_THAT(
        errorsOf("GAME_STOREBUY", R"({"currency_cd": "coins", "amount": 5, "item_qty": 2, "level_cd": 1})"),
        testing::ElementsAre("Field 'item_qty' have errors: \n- The value 2 is different to 1",
                             "\n-Field 'round_id' does not exist"));
    EXPECT_TRUE(factory.createHookValidator("LOW_MEMORY", values).getErrors(values).empty());
}

}  // namespace
}  // namespace game
