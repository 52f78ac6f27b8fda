// A device whose clock was wrong for a while.
#include "features/heist/HeistManager.h"
#include "features/quests/DailyBonusManager.h"
#include "services/player/LifeManager.h"
#include "services/player/User.h"
#include "support/Player.h"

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

TEST(Clock, that_was_ahead_for_a_while_takes_no_hour_of_unlimited_hearts) {
    test::Player player;
    player.toHub(6);
    Singleton::lifeManager().addInfiniteTime(24 * 3'600'000);
    for (const bool isAhead : {true, false}) {
        player.restart(isAhead ? MONTH : HOUR - MONTH);
        player.pressPlay();
        EXPECT_EQ(Singleton::lifeManager().infiniteActive(), !isAhead);
    }
}

}  // namespace
}  // namespace game
