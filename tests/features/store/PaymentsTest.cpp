#include "features/store/Payments.h"
#include "data/formats/Json.h"
#include "features/store/StoreManager.h"
#include "features/store/SubscriptionManager.h"
#include "services/device/phone/Phone.h"
#include "services/player/User.h"
#include "support/Player.h"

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

TEST(Paying, later_brings_what_was_offered_and_only_once_it_is_paid) {
    Buyer game;
    CurrencyStoreObject offer = sold("pregame_offer");
    offer.objects = {{"booster", "row_breaker", 7}};
    const int before = Singleton::user().getBooster(User::BOOSTER, "row_breaker");
    game.order("later", offer);
    game.wait(3);
    game.comeBack();
    EXPECT_EQ(game.coins(), AT_FIRST);
    game.wait(60);
    game.comeBack();
    EXPECT_EQ(game.coins(), AT_FIRST + offer.amount);
    EXPECT_EQ(Singleton::user().getBooster(User::BOOSTER, "row_breaker"), before + 7);
}

TEST(Paying, without_a_phone_always_gets_an_answer_and_goods_only_if_paid) {
    for (const char* platform : {"desktop", "web"}) {
        SCOPED_TRACE(platform);
        Buyer game(platform);
        game.order("pay");
        game.wait(5);
        ASSERT_EQ(game.outcomes.size(), 1u);
        EXPECT_EQ(game.coins(), AT_FIRST + (game.outcomes[0] == PaymentOutcome::Paid ? IN_THE_PACK : 0));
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

}  // namespace
