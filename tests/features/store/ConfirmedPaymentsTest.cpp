#include "features/store/ConfirmedPayments.h"
#include "data/formats/Json.h"
#include "features/store/CurrencyTransactionsManager.h"
#include "features/store/StoreManager.h"
#include "services/gs/GS.h"
#include "services/player/User.h"
#include "support/Services.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

struct WebPayments : testing::Test {
    WebPayments() { Singleton::service<ConfirmedPayments>(); }

    void confirm(std::string_view payment) {
        Singleton::gs().serverEvents().send(ConfirmedPayments::PAYMENT_CONFIRMED, rt::parseJson(payment));
    }
    void stockShelves() {
        game.backendSends(R"({"StoreConfig": {
            "small": {"type": "currency", "name": "coins", "amount": 50, "sku": "com.vantor.hollowmere.coins50"},
            "large": {"type": "currency", "name": "coins", "amount": 500, "sku": "com.vantor.hollowmere.Coins500"}}})");
        Singleton::storeManager().init();
    }
    const rt::Value& pending() {
        return Singleton::service<CurrencyTransactionsManager>().pendingTransactions();
    }

    static int coinsBought() { return Singleton::user().getCurrencyBalance("coins") - 90; }

    test::Services game;
};

}  // namespace

TEST_F(WebPayments, grant_their_packs_once_however_often_they_are_confirmed) {
    stockShelves();
    for (int i = 0; i < 3; ++i)
        confirm(R"({"id": "1", "items": [{"product": "og/COINS500"}, {"product": "coins500"}]})");
    EXPECT_EQ(coinsBought(), 1000);
}

TEST_F(WebPayments, keep_what_the_store_cannot_grant_yet) {
    constexpr auto PAYMENT = R"({"id": "1", "items": [{"product": "og/coins50"}, {"product": "og/pearls"}]})";
    confirm(PAYMENT);
    EXPECT_EQ(pending()["1"]["items"].size(), 2u);

    stockShelves();
    confirm(PAYMENT);
    EXPECT_EQ(coinsBought(), 50);
    EXPECT_EQ(rt::toJson(pending()["1"]["items"]), R"([{"product":"og/pearls"}])");
}
