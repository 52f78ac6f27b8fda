// Devices whose clock was wrong for some time.
#include "../features/events/SampleEvents.h"
#include "features/heist/HeistManager.h"
#include "features/level/boosters/UnlimitedBoosterManager.h"
#include "features/quests/DailyBonusManager.h"
#include "features/rewards/Rewards.h"
#include "services/player/LifeManager.h"
#include "services/player/ServerTimeManager.h"
#include "services/player/User.h"
#include "support/Homecomings.h"
#include "support/Player.h"
#include "support/Quests.h"
#include "support/Race.h"

namespace game {
namespace {

constexpr double HOUR = 3600, MONTH = 30 * 24 * HOUR;

// Moves the time of day only. The time since the start is not affected.
void moveTheClock(test::Player& player, double seconds) {
    rt::TimeSource& time = player.runtime().time();
    const rt::Milliseconds running = time.sinceStart();
    time = rt::TimeSource(time.now() + rt::Milliseconds(seconds * 1000) - running);
    time.advance(double(running) / 1000);
}

TEST(Clock, that_was_a_month_ahead_costs_no_wait_once_it_is_put_right) {
    test::Player player;
    player.toHub(60);  // this also takes today's spin of the wheel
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

// Without a correction, the rivals' boats would not move until the wrong date came.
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

TEST(Clock, that_is_put_right_while_the_window_is_open_is_put_right_for_all_that_waits_and_all_that_runs) {
    test::Player player({.ground = test::onDay(3), .documents = test::WITHOUT_THE_RACE});
    const auto isOn = [](std::string_view type) { return Singleton::eventManager().getActiveEvent(type); };
    const auto homeHas = [&](std::string_view type, std::string_view other) {
        return player.waitUntil([&] {
            FLPopUpManager::closeAllPopUps();
            return isOn(type) && !isOn(other);
        });
    };
    player.toHub(60);
    ASSERT_TRUE(homeHas("WSE", "ETT"));
    moveTheClock(player, 24 * HOUR);
    ASSERT_TRUE(homeHas("ETT", "WSE"));
    Singleton::dailyBonusManager().claimBonus(60);
    ASSERT_TRUE(Singleton::heistManager().startHeist());
    for (int heart = 0; heart < 5; ++heart) Singleton::lifeManager().spendALife();
    const QuestLog& quests = test::startTheFirstQuests();
    Singleton::serverTimeManager().pollServerTime(ServerTimeManager::Limit::Ignore);
    player.wait(1);

    moveTheClock(player, -24 * HOUR);
    EXPECT_TRUE(homeHas("WSE", "ETT"));
    EXPECT_FALSE(Singleton::dailyBonusManager().isDue());
    EXPECT_LE(*Singleton::serverTimeManager().timestamp(), rt::now()) << "today's letter would be tomorrow's";
    player.runtime().step(0.5 * HOUR);
    EXPECT_EQ(player.hearts(), 5);
    EXPECT_LE(*quests.questsExpirationTime(), rt::now() + rt::Milliseconds(24 * HOUR * 1000));
    player.runtime().step(20.5 * HOUR);
    EXPECT_TRUE(Singleton::dailyBonusManager().isDue());
    EXPECT_TRUE(Singleton::heistManager().isFreeEquipmentAvailable());
}

TEST(Clock, that_was_ahead_while_a_stall_was_played_ends_no_market_day) {
    test::Player player({.ground = test::onDay(4), .documents = test::WITHOUT_THE_RACE});
    player.toHub(91);
    test::comeHome(player);
    const std::string market = Singleton::eventManager().getActiveEvent("ETT")->id;
    test::changeProgress(market, R"({"count": 4})");
    test::walkToTheLevel(player, "ETTBadge");
    for (const double hours : {20, -20}) {
        moveTheClock(player, hours * HOUR);
        player.wait(3);
    }
    player.winAndSee("EventTerritoryCompletePopup");
    player.press("EventTerritoryCompletePopup/button_next");
    player.wait(3);
    EXPECT_EQ(UserEventProgressVO::of(market).count, 5);
}

// The player plays for a few minutes before they turn the wheel.
TEST(Clock, brings_the_wheel_and_the_free_heist_to_whoever_comes_at_the_same_time_each_day) {
    test::Player player;
    player.toHub(60);
    for (int day = 1; day <= 4; ++day) {
        player.restart(24 * HOUR - 300);
        player.pressPlay();
        EXPECT_TRUE(Singleton::dailyBonusManager().isDue()) << day;
        EXPECT_TRUE(Singleton::heistManager().isFreeEquipmentAvailable()) << day;
        player.runtime().step(300);
        Singleton::dailyBonusManager().claimBonus(60);
        ASSERT_TRUE(Singleton::heistManager().startHeist());
        Singleton::heistManager().finishHeist(true);
    }
}

// Once a month, home removes the records of past events.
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
