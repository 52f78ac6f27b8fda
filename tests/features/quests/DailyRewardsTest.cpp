// Covers DailyLoginCalendarVO.
#include "QuestGround.h"
#include "features/quests/DailyLoginManager.h"
#include "services/bus/QuestNotifications.h"
#include "services/player/ServerTimeManager.h"
#include "support/Kills.h"
#include "support/TestServer.h"

#include <set>

namespace {

using namespace game;
using rt::Value, test::DAY, test::held, test::HOUR;
using testing::ElementsAre;

DailyBonusManager& wheel() {
    return Singleton::dailyBonusManager();
}

struct DailyWheel : test::QuestGround {
    // Row n pays n + 1 coins; the last row is the jackpot. Only `winner` has a weight.
    void stock(int rows, int winner, const char* firstRow = "coins") {
        Value loot;
        for (int row = 0; row < rows; ++row)
            loot.set("loot_" + std::to_string(row),
                     Value::object({{"reward_type", row == rows - 1 ? "wheel_jackpot"
                                                    : row == 0      ? firstRow
                                                                    : "coins"},
                                    {"quantity", row + 1},
                                    {"weight", int(row == winner)}}));
        Value tables = Singleton::bootstrapConfig().stored("LootConfig")["definitions"];
        laid.set({"LootConfig", "definitions"}, tables.set({"wheel", "loot"}, loot));
        comeBackAfter(0);
        wheel().tryRefresh();
    }
};

TEST_F(DailyWheel, is_due_a_day_after_the_last_spin_whatever_the_clock_does_meanwhile) {
    stock(8, 2);
    EXPECT_TRUE(wheel().isBonusReady(9) && !wheel().isBonusReady(8));
    ASSERT_TRUE(wheel().claimBonus(17));
    EXPECT_FALSE(wheel().claimBonus(17));
    EXPECT_EQ(held("coins"), 93);

    comeBackAfter(HOUR);
    EXPECT_NEAR(wheel().getTimeToNextBonus(), 19 * HOUR * 1000, 1000);
    comeBackAfter(-3 * DAY);
    EXPECT_FALSE(wheel().isDue());
    comeBackAfter(4 * DAY);
    EXPECT_TRUE(wheel().isDue());
}

TEST_F(DailyWheel, keeps_the_later_of_its_two_records) {
    wheel().tryRefresh();
    wheel().claimBonus(17);
    Singleton::user().setDailyBonusLastReward(1);  // as if an older copy of the save had been restored
    wheel().tryRefresh();
    EXPECT_EQ(Singleton::user().dailyBonusLastReward(), rt::now());

    pass(2 * DAY);
    Singleton::user().setDailyBonusLastReward(double(rt::now()));  // a spin on another device
    Singleton::user().setDailyBonusRewardKey("loot_6");
    wheel().tryRefresh();
    EXPECT_FALSE(wheel().isDue());
    EXPECT_EQ(wheel().dailyBonusRewardKey(), "loot_6");
}

TEST_F(DailyWheel, shows_its_prize_and_its_jackpot_however_long_its_table) {
    stock(20, 15);
    EXPECT_EQ(std::set(wheel().face().begin(), wheel().face().end()).size(), 8u);
    EXPECT_THAT(wheel().face(), testing::IsSupersetOf({"loot_15", "loot_19"}));

    stock(8, 7);  // the rolled row no longer exists
    EXPECT_THAT(wheel().face(),
                ElementsAre("loot_0", "loot_1", "loot_2", "loot_3", "loot_4", "loot_5", "loot_6", "loot_7"));
    EXPECT_THAT(wheel().getBonus(17)->amount, testing::AnyOf(200, 50));
}

TEST_F(DailyWheel, gives_a_plain_booster_to_whoever_may_not_have_an_unlimited_one) {
    stock(8, 0, "unlimited_rainbow");
    EXPECT_EQ(wheel().getBonus(73)->type, "pregame_booster");
    EXPECT_EQ(wheel().getBonus(74)->type, "unlimited_booster");
}

TEST_F(DailyWheel, is_off_without_eight_rows_without_the_server_and_beside_the_calendar) {
    stock(7, 0);
    EXPECT_FALSE(wheel().isDue() || wheel().claimBonus(17));

    game.server().down();
    stock(8, 0);
    game.wait(15);
    EXPECT_FALSE(wheel().isDue());
    game.server().up();
    wheel().tryRefresh();
    game.wait(15);
    EXPECT_TRUE(wheel().isDue());

    lay("FeaturesConfig", R"({"dailyLogin": {"enabled": true}})");
    comeBackAfter(0);
    EXPECT_FALSE(wheel().isDue());
}

TEST(DailySpin, pays_once_whenever_the_game_is_killed) {
    const auto spinIfDue = [] {
        wheel().tryRefresh();
        if (wheel().isBonusReady(9)) wheel().claimBonus(9);
    };
    test::Kills kills;
    {
        test::Services game;
        Singleton::user().setDailyBonusRewardKey("loot_4");
        wheel().tryRefresh();
        game.wait(3);
        kills.during(game, spinIfDue);
    }
    for (const test::TempFolder& leftBehind : kills.saves) {
        test::Services game({.storageFolder = leftBehind.path()});
        spinIfDue();
        EXPECT_EQ(held("coins"), 140);
    }
}

// ---- the calendar ----

struct LoginCalendar : test::QuestGround {
    void switchOn(int strategy, int minLevel = 16) {
        laid.set({"FeaturesConfig", "dailyLogin"}, Value::object({{"enabled", true},
                                                                  {"strategy", strategy},
                                                                  {"minLevel", minLevel},
                                                                  {"minTimeAward", DAY * 1000}}));
        comeBackAfter(0);
        Singleton::serverTimeManager().pollServerTime();
        game.wait(1);
    }
    static DailyLoginManager& calendar() { return Singleton::dailyLoginManager(); }
};

TEST_F(LoginCalendar, reads_its_days_in_the_order_of_their_rows_and_goes_round_its_calendars) {
    lay("DailyLoginCalendarConfig", R"({"data": [
        {"calendarid": 7, "day": 1, "prize": "Coins", "amount": 15}, {"calendarid": 3, "day": 1, "prize": "air"},
        {"calendarid": 7, "day": 2, "prize": "coins", "featureid": "fair"}, {"calendarid": 7, "day": 3, "prize": "rainbow"}]})");
    Singleton::user().setDailyLoginMapper(Value::object({{"currentCalendarId", 9}}));
    const RewardDef first = calendar().currentCalendar()->days.at(0).rewardDef.value();
    EXPECT_EQ(std::tie(first.id, first.name, first.amount), std::tuple("c7d1", "coins", 15));
    EXPECT_TRUE(game.complainedOf("\"air\""));

    std::vector<int> way;
    for (int claims = 0; claims < 4; ++claims) {
        calendar().advanceTime();
        comeBackAfter(0);
        way.push_back(calendar().currentCalendarId * 10 + calendar().currentDay);
    }
    EXPECT_THAT(way, ElementsAre(72, 31, 71, 72));
}

TEST_F(LoginCalendar, offers_a_day_only_after_its_interval_and_by_a_clock_that_can_be_trusted) {
    switchOn(0, 17);
    EXPECT_FALSE(calendar().canShowMapBadge(double(rt::now())));
    switchOn(0);
    EXPECT_TRUE(calendar().canShowMapBadge(double(rt::now())));
    calendar().advanceTime();
    const double tomorrow = double(rt::now()) + DAY * 1000;
    EXPECT_TRUE(!calendar().canShowMapBadge(tomorrow) && calendar().canShowMapBadge(tomorrow + 1));

    game.server().trouble("CheckDailyLoginOp", test::Stale{});  // the server's day has not ended
    pass(DAY);
    switchOn(0);
    EXPECT_FALSE(calendar().canShowMapBadge(tomorrow + 1));
}

TEST_F(LoginCalendar, only_the_aggressive_one_misses_a_day_and_never_the_first) {
    for (const int strategy : {0, 1}) {
        switchOn(strategy);
        test::Recorder ear(NotificationType::DAILY_LOGIN_CLAIM_EXPIRATION);
        calendar().resetDailyLogin();
        calendar().checkElapsedTime(double(rt::now()));
        calendar().advanceTime();
        const double lastMoment = double(rt::now()) + 2 * DAY * 1000;
        calendar().checkElapsedTime(lastMoment);
        EXPECT_THAT(ear.heard, testing::IsEmpty());
        calendar().checkElapsedTime(lastMoment + 1);
        EXPECT_THAT(ear.heard, testing::SizeIs(strategy));
    }
}

}  // namespace
