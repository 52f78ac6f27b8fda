#include "data/formats/Json.h"
#include "features/store/AbstractStoreObject.h"
#include "services/Singleton.h"
#include "services/bus/NotificationRecords.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StoreNotifications.h"
#include "services/gs/GS.h"
#include "services/player/HeartRebalanceConfigVO.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "support/Services.h"
#include "support/Subscriber.h"

#include <gtest/gtest.h>

using namespace game;
using test::bus;

namespace {

constexpr rt::Milliseconds MINUTE = 60'000;

struct Lives : testing::Test {
    Lives() { lives().init(5, 20, 300); }

    static LifeManager& lives() { return Singleton::lifeManager(); }
    void wait(int seconds) {
        for (int i = 0; i < seconds; ++i) game.runtime().step(1);
    }
    void spend(int count) {
        for (int i = 0; i < count; ++i) lives().spendALife();
    }
    void comeBackAfter(int seconds) {
        game.restart(seconds);
        test::Subscriber::install();
        lives().init(5, 20, 300);
    }

    test::Services game;
};

}  // namespace

TEST_F(Lives, a_new_player_has_all_and_each_spent_one_grows_back_in_its_time) {
    EXPECT_EQ(lives().numLife(), 5);
    spend(7);
    EXPECT_EQ(lives().timeToFullReSpawn(), 1500);
    wait(299);
    EXPECT_EQ(lives().numLife(), 0);
    wait(1);
    EXPECT_EQ(lives().numLife(), 1);
    wait(3000);
    EXPECT_EQ(lives().desc(), "5 Life");
    EXPECT_EQ(lives().timeToSpawnFormatted(), "Full");
}

TEST_F(Lives, grow_back_while_the_game_is_closed) {
    wait(1000);  // at the cap, no hearts grow back
    spend(4);
    comeBackAfter(700);
    EXPECT_EQ(lives().desc(), "3 Life 200 seconds left");
    comeBackAfter(100'000);
    EXPECT_EQ(lives().desc(), "5 Life");
}

TEST_F(Lives, grow_back_in_the_background_and_while_the_machine_sleeps) {
    spend(5);
    bus().send(NotificationType::ACTIVATE);  // the game was never in the background
    wait(100);
    EXPECT_EQ(lives().numLife(), 0);

    bus().send(NotificationType::DEACTIVATE);
    wait(250);
    bus().send(NotificationType::ACTIVATE);
    EXPECT_EQ(lives().desc(), "1 Life 250 seconds left");

    game.runtime().time().advance(599);
    wait(1);
    EXPECT_EQ(lives().desc(), "3 Life 250 seconds left");
}

TEST_F(Lives, keep_what_has_been_waited_however_often_the_player_looks_in) {
    spend(5);
    comeBackAfter(290);
    comeBackAfter(290);
    EXPECT_EQ(lives().desc(), "1 Life 20 seconds left");
    bus().send(NotificationType::DEACTIVATE);
    wait(300);
    bus().send(NotificationType::ACTIVATE);
    comeBackAfter(20);
    EXPECT_EQ(lives().numLife(), 3);
}

TEST_F(Lives, during_a_level_the_refill_leaves_room_for_the_one_in_play) {
    spend(3);
    lives().setInPlay(true);
    wait(2000);
    EXPECT_EQ(lives().desc(), "4 Life");

    lives().setInPlay(false);  // the level was lost
    wait(300);
    EXPECT_EQ(lives().numLife(), 5);

    spend(1);
    lives().addALifeFromBoard();
    EXPECT_EQ(lives().desc(), "5 Life");
}

TEST_F(Lives, gifts_stop_at_the_cap_and_purchases_pass_it) {
    spend(3);
    lives().addALife(-2);
    EXPECT_EQ(lives().numLife(), 4);
    lives().addALife(9);
    lives().addALifeFromVideo();
    EXPECT_EQ(lives().numLife(), 5);
    lives().setNumLife(8);
    spend(1);
    EXPECT_EQ(lives().desc(), "7 Life");
}

TEST_F(Lives, one_from_a_video_starts_the_countdown_anew) {
    spend(3);
    wait(100);
    lives().addALifeFromVideo();
    EXPECT_EQ(lives().desc(), "3 Life 300 seconds left");
}

TEST_F(Lives, spare_ones_go_only_with_a_lost_level) {
    lives().setNumLife(8);
    comeBackAfter(60);
    EXPECT_EQ(lives().numLife(), 8) << "after a restart";

    bus().send(NotificationType::SUBSCRIPTION_STATE_CHANGED);
    EXPECT_EQ(lives().numLife(), 8) << "after news of a subscription that the player never had";

    spend(3);
    lives().addALifeFromBoard();
    lives().addALifeFromBoard();
    EXPECT_EQ(lives().numLife(), 6) << "after two losses and a win";

    lives().addInfiniteTime(5 * MINUTE);
    spend(3);
    wait(301);
    EXPECT_EQ(lives().numLife(), 6) << "after a window";

    lives().setNumLife(7);
    lives().spendALife();
    lives().addInfiniteTime(5 * MINUTE);
    lives().spendALife();  // costs nothing while hearts are unlimited
    wait(301);
    lives().addALifeFromBoard();
    EXPECT_EQ(lives().numLife(), 6) << "after a level that was begun in a window and won behind it";
}

TEST_F(Lives, a_subscription_raises_the_cap_and_hastens_the_refill_until_it_ends) {
    const rt::Value perks = rt::parseJson(
        R"({"perks": {"extend_lives_cap": {"amount": 8}, "lives_renewal_timer": {"amount": 100}}})");
    for (const int bought : {0, 2}) {
        lives().setNumLife(5);
        test::Subscriber::grant(perks);
        wait(100);
        EXPECT_EQ(lives().numLife(), 6);
        comeBackAfter(1000);
        EXPECT_EQ(lives().desc(), "8 Life");

        lives().setNumLife(8 + bought);
        test::Subscriber::grant(nullptr);
        EXPECT_EQ(lives().numLife(), 5 + bought);
        EXPECT_EQ(lives().maxNumLife(), 5);
        EXPECT_EQ(lives().replenishTime(), 300);
    }
}

TEST_F(Lives, the_bundles_on_offer_are_those_that_the_store_has_in_the_listed_order) {
    game.backendSends(R"({"HeartRebalanceConfig": {"bundlesNames": ["day", "gone", "hour", "neither"]},
        "StoreConfig": {"hour": {"type": "unlimited_lives", "name": "hour", "costOverride": 30},
                        "day": {"type": "unlimited_lives", "name": "day", "costOverride": 200}}})");
    const auto bundles = HeartRebalanceConfigVO::get()->infiniteLivesStoreObjects();
    ASSERT_EQ(bundles.size(), 2u);
    EXPECT_EQ(bundles[0].price(), 200);
    EXPECT_EQ(bundles[1].price(), 30);
}

TEST_F(Lives, a_window_hides_spending_adds_up_survives_a_restart_and_ends_at_the_cap) {
    lives().addInfiniteTime(10 * MINUTE);
    lives().addInfiniteTime(60 * MINUTE);
    spend(5);
    EXPECT_EQ(lives().numLife(), 5);
    comeBackAfter(600);
    EXPECT_EQ(lives().timeLeftForInfiniteSeconds(), 3600);

    int changes = 0;
    const auto probe = rt::make<test::Probe>();
    probe->on(lives(), LifeManager::CHANGE, [&](bool grewBack) { changes += !grewBack; });
    wait(4000);
    EXPECT_EQ(changes, 3600);
    EXPECT_EQ(lives().desc(), "5 Life");
}

TEST_F(Lives, a_short_window_leaves_the_player_with_all_of_them) {
    spend(5);
    lives().addInfiniteTime(5 * MINUTE);
    wait(300);
    EXPECT_FALSE(lives().infiniteActive());
    EXPECT_EQ(lives().desc(), "5 Life");
}

TEST_F(Lives, a_window_comes_back_with_the_backends_copy_and_follows_one_that_was_opened_here) {
    lives().addInfiniteTime(60 * MINUTE);
    const rt::Value copy = Singleton::gs().state();
    Singleton::gs().edit(rt::Value::Path(), rt::Value::object());
    lives().set_infinite_expires_at(0);
    lives().set_infinite_purchased(false);
    wait(600);
    lives().addInfiniteTime(10 * MINUTE);
    Singleton::user().onStateRecovered(copy);
    EXPECT_TRUE(lives().infiniteActive());
    EXPECT_EQ(lives().timeLeftForInfiniteSeconds(), 3600);
}

TEST_F(Lives, the_purchase_bonus_rests_for_its_days_also_over_a_restart) {
    constexpr int DAY = 86'400;
    lives().set_infinite_purchased_at(rt::now());
    for (const bool offered : {false, true}) {
        comeBackAfter(DAY);
        game.backendSends(R"({"FeaturesConfig": {"ul_purchase_bonus_enabled": true,
            "ul_purchase_bonus_min_value": 5, "ul_purchase_bonus_cooldown": 2}})");
        EXPECT_EQ(lives().infiniteAvailableForPurchaseBonus(), offered);
    }
}

TEST_F(Lives, the_happy_hour_opens_a_window_and_hides_the_purchase_bonuses) {
    const rt::Milliseconds end = rt::now() + 20 * MINUTE;
    game.backendSends(
        R"({"FeaturesConfig": {"ul_purchase_bonus_enabled": true, "ul_purchase_bonus_min_value": 5,
        "ul_happy_hour_start": )" +
        std::to_string(rt::now() + MINUTE) + R"(, "ul_happy_hour_expiration": )" + std::to_string(end) +
        "}}");
    lives().startHappyHour();
    EXPECT_FALSE(lives().infiniteActive());
    EXPECT_TRUE(lives().infiniteAvailableForPurchaseBonus(5) &&
                !lives().infiniteAvailableForPurchaseBonus(4));

    wait(60);
    lives().startHappyHour();
    EXPECT_EQ(lives().infinite_expires_at(), end);
    EXPECT_FALSE(lives().infiniteAvailableForPurchaseBonus(5));
    wait(14 * 60);
    EXPECT_FALSE(lives().isHappyHour());
}

TEST_F(Lives, only_a_successful_purchase_opens_a_window) {
    game.backendSends(
        R"({"FeaturesConfig": {"ul_first_purchase_enabled": true, "ul_first_purchase_timeframe": 1,
                          "ul_bonus_ms": 600000}})");
    Singleton::user().setup();
    EXPECT_TRUE(lives().infiniteAvailableForFirstPurchase());
    lives().onCurrencyPurchaseComplete({.success = false});
    EXPECT_FALSE(lives().infiniteActive());

    Singleton::user().addCurrency(100, "coins", User::Source::Purchased);
    lives().onCurrencyPurchaseComplete({.success = true});
    EXPECT_EQ(lives().timeLeftForInfiniteSeconds(), 600);
    EXPECT_FALSE(lives().infiniteAvailableForFirstPurchase());
}

TEST_F(Lives, endless_ones_that_come_with_coins_last_their_usual_time_if_no_end_is_set) {
    game.backendSends(
        R"({"FeaturesConfig": {"ul_bonus_ms": 600000}, "HeartRebalanceConfig": {"enabled": true}})");
    lives().onCurrencyPurchaseComplete({.success = true});
    EXPECT_EQ(lives().timeLeftForInfiniteSeconds(), 600);
}
