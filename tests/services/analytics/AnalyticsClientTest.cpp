#include "data/formats/Json.h"
#include "services/ServicesManager.h"
#include "services/analytics/AnalyticsValidator.h"
#include "services/analytics/TrackingManager.h"
#include "services/analytics/client/AnalyticsManager.h"
#include "services/analytics/purchases/ExternalAnalytics.h"
#include "services/device/StoreKitWrapper.h"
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
    game.toTitle();
    const rt::Value transaction = parseJson(R"({"productIdentifier": "coins_1", "_signature": "proof"})");
    EXPECT_THROW(MTXTrackingData::createWithTransaction(transaction), APIError);
    Singleton::service<StoreKitWrapper>().catalogue =
        parseJson(R"({"coins_1": {"localizedPrice": "1.99", "currencySymbol": "£"}})");

    const std::string address = "analytics/android_microtransactions/record_transaction.php";
    game.server().trouble(address, test::Status{500});
    Singleton::trackingManager().trackMTX("", MTXTrackingData::createWithTransaction(transaction));
    game.wait(2);
    EXPECT_EQ(game.server().requests(address).size(), 2u);
    EXPECT_THAT(game.server().command("analytics"),
                testing::AllOf(HasSubstr(R"("loccurr_cd":"GBP")"), HasSubstr(R"("market_id":"GO")")));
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
    EXPECT_FALSE(factory.createHookValidator("GAME_BONUS", values).getErrors(values).empty());
    EXPECT_TRUE(factory.createHookValidator("LOW_MEMORY", values).getErrors(values).empty());
}

}  // namespace
}  // namespace game
