// A device whose clock was wrong for a while.
#include "../features/events/SampleEvents.h"
#include "features/heist/HeistManager.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "features/quests/DailyBonusManager.h"
#include "features/rewards/Rewards.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "support/Player.h"
#include "support/Race.h"

namespace game {
namespace {

constexpr double HOUR = 3600, MONTH = 30 * 24 * HOUR;

TEST(Clock, that_was_a_month_ahead_costs_no_wait_once_it_is_put_right) {
    test::Player player;
    player.toHub(60);  // today's wheel is turned
    ASSERT_TRUE(Singleton::heistManager().startHeist());
    for (int heart = 0; heart < 5; ++heart) Singleton::lifeManager().spendALife();
    ASSERT_FALSE(Singleton::heistManager().isFreeEquipmentAvailable());

    player.restart(-MONTH);
    player.pressPlay();
    EXPECT_FALSE(Singleton::dailyBonusManager().isDue());
    EXPECT_LE(Singleton::heistManager().freeHeistTimeLeft(), 24 * HOUR);
    player.restart(0.5 * HOUR);
    player.pressPlay();
    EXPECT_EQ(player.hearts(), 5);
    player.restart(24 * HOUR);
    player.pressPlay();
    EXPECT_TRUE(Singleton::dailyBonusManager().isDue());
    EXPECT_TRUE(Singleton::heistManager().isFreeEquipmentAvailable());
}

TEST(Clock, that_was_ahead_for_a_while_takes_no_hour_of_unlimited_hearts_or_boosters) {
    test::Player player;
    player.toHub(6);
    Singleton::rewardGeneralSystem().claimRewards(
        {rewardNamed("unlimited_lives", 24 * 3'600'000), rewardNamed("unlimited_rainbow", 24 * 3'600'000)},
        "gift");
    for (const bool isAhead : {true, false}) {
        player.restart(isAhead ? MONTH : HOUR - MONTH);
        player.pressPlay();
        EXPECT_EQ(Singleton::lifeManager().infiniteActive(), !isAhead);
        EXPECT_EQ(Singleton::unlimitedBoosterManager().isActive("rainbow"), !isAhead);
    }
}

// Their boats would not move before the wrong date.
TEST(Clock, that_was_ahead_does_not_keep_the_rivals_of_a_race_waiting) {
    test::Player player;
    player.toHub(60);
    test::beginARound();
    player.restart(-MONTH);
    player.toTitle();
    const RaceRoundInfo round = RaceEventPersistence::getInstance().getRaceRoundInfo();
    EXPECT_TRUE(round.active);
    EXPECT_LE(round.startTime, double(rt::now()));
}

// Home forgets events that are over, once a month.
TEST(Clock, that_was_a_month_ahead_costs_no_running_event_what_was_reached_and_paid_there) {
    test::Player player({.ground = test::onDay(1), .documents = test::WITHOUT_THE_RACE});
    const auto comeHome = [&](double secondsAway) {
        player.restart(secondsAway);
        player.toHub(91);
        test::closeWhatComes(player);
    };
    player.toHub(91);
    comeHome(0);
    player.enterFromTheHub();
    player.winAndGoHome();
    const std::string streak = Singleton::eventManager().getActiveEvent("WSE")->id;
    const auto reached = [&] { return UserEventProgressVO::of(streak); };
    const std::vector<std::string> paid = reached().claimedGoals;
    ASSERT_EQ(reached().currentProgress, 1);

    comeHome(MONTH + HOUR);
    ASSERT_FALSE(Singleton::gs().state()["events"].has(streak));
    comeHome(-MONTH);
    EXPECT_EQ(reached().currentProgress, 1);
    EXPECT_EQ(reached().claimedGoals, paid);
}

TEST(Clock, that_was_ahead_for_a_visit_ends_no_event_for_good) {
    constexpr double DAY = 24 * HOUR;
    const auto begin = [](int day) {
        return std::make_unique<test::Player>(
            test::GameOptions{.ground = test::onDay(day), .documents = test::WITHOUT_THE_RACE});
    };
    const auto comeHome = [](test::Player& player, double secondsAway) {
        player.wait(3);
        player.restart(secondsAway);
        player.toHub(91);
        test::closeWhatComes(player);
    };
    auto player = begin(1);
    player->toHub(91);
    for (const double secondsAway : {0.0, 5 * DAY, HOUR - 5 * DAY}) comeHome(*player, secondsAway);
    const std::string streak = Singleton::eventManager().getActiveEvent("WSE")->id;
    player->enterFromTheHub();
    player->winAndGoHome();
    EXPECT_EQ(UserEventProgressVO::of(streak).currentProgress, 1);

    player.reset();
    player = begin(4);
    player->toHub(91);
    comeHome(*player, 0);
    const int coins = player->coins();
    const std::string basket = Singleton::eventManager().getActiveEvent("COE")->id;
    test::changeProgress(basket, R"({"pvpScore": 2})");
    comeHome(*player, 3 * DAY);
    EXPECT_EQ(player->coins(), coins + 10) << "he was last";
    comeHome(*player, HOUR - 3 * DAY);
    test::changeProgress(basket, R"({"pvpScore": 9000})");
    comeHome(*player, 3 * DAY);
    EXPECT_EQ(player->coins(), coins + 100) << "he was first";
}

}  // namespace
}  // namespace game
