#include "features/store/ConfirmedPayments.h"
#include "data/formats/Json.h"
#include "features/store/StoreManager.h"
#include "services/gs/GS.h"
#include "support/Ground.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

struct WebPayments : testing::Test {
    WebPayments() { Singleton::service<ConfirmedPayments>(); }

    void confirm(std::string_view payment) {
        Singleton::gs().serverEvents().send(ConfirmedPayments::PAYMENT_CONFIRMED, rt::parseJson(payment));
    }
    void stockShelves() {
        shelf = {{"com.fernlight.hollowmere.coins50"}, {"com.fernlight.hollowmere.Coins500"}};
    }
    const rt::Value& pending() {
        return Singleton::service<CurrencyTransactionsManager>().pendingTransactions();
    }

    test::Ground ground;
    std::vector<CurrencyStoreObject>& shelf = Singleton::storeManager().getStoreItems("currency");
};

}  // namespace

TEST_F(WebPayments, grant_their_packs_once_however_often_they_are_confirmed) {
    stockShelves();
    for (int i = 0; i < 3; ++i)
        confirm(R"({"id": "1", "items": [{"product": "og/COINS500"}, {"product": "coins500"}]})");
    EXPECT_EQ(shelf[0].timesBought, 0);
    EXPECT_EQ(shelf[1].timesBought, 2);
}

TEST_F(WebPayments, keep_what_the_store_cannot_grant_yet) {
    constexpr auto PAYMENT = R"({"id": "1", "items": [{"product": "og/coins50"}, {"product": "og/pearls"}]})";
    confirm(PAYMENT);
    EXPECT_EQ(pending()["1"]["items"].size(), 2u);

    stockShelves();
    confirm(PAYMENT);
    EXPECT_EQ(shelf[0].timesBought, 1);
    EXPECT_EQ(rt::toJson(pending()["1"]["items"]), R"([{"product":"og/pearls"}])");
}
