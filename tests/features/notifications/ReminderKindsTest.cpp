#include "features/diorama/timed/DioramaManager.h"
#include "features/notifications/LocalNotificationDef.h"
#include "services/Singleton.h"
#include "services/player/User.h"
#include "support/Heist.h"
#include "support/Services.h"
#include "support/Story.h"

#include <gtest/gtest.h>

namespace game {
namespace {

constexpr rt::Milliseconds HOUR = 3'600'000;
constexpr int NEVER = -1;

class ReminderKinds : public testing::Test {
protected:
    int hoursUntil(std::string type, int hours = 0, int stars = 0) {
        const Reminder reminder = Reminder::forType(
            {.remaining_stars = stars, .type = std::move(type), .schedule_time = hours * HOUR});
        return reminder.requirement->validateRequirement()
                   ? int((reminder.scheduler->scheduleTime() - now) / HOUR)
                   : NEVER;
    }

    test::Services services;
    const rt::Milliseconds now = rt::now();
};

TEST_F(ReminderKinds, a_season_is_told_of_at_its_start_and_strictly_before_its_end) {
    EXPECT_EQ(hoursUntil("narrativeSeasonalStart"), NEVER);
    test::openSeasonalStory(20 * 3600, 9 * 3600);
    EXPECT_EQ(hoursUntil("narrativeSeasonalStart"), 9);

    test::openSeasonalStory(5 * 3600);
    EXPECT_EQ(hoursUntil("narrativeSeasonalStart"), NEVER);
    EXPECT_EQ(hoursUntil("narrativeSeasonalHurry", 2), 3);
    EXPECT_EQ(hoursUntil("narrativeSeasonalEnd", 5), NEVER);
}

TEST_F(ReminderKinds, a_timed_diorama_is_told_of_while_there_is_time_and_a_pack_when_it_is_near) {
    services.backendSends(R"({"FeaturesConfig": {"dioramaProgression": {"enabled": false}}})");
    DioramaManager& dioramas = Singleton::dioramaManager();
    EXPECT_EQ(hoursUntil("snapshotHours", 1), NEVER);
    DioramaDef& market = *dioramas.getDioramaById(4);
    market.changeStartTime(now - 1);
    dioramas.setCurrentDioramaId(4);
    market.startTime = now;
    market.activeTime = 10 * HOUR;
    market.starPackCost = 9;
    Singleton::user().addCurrency(6, "stars", User::Source::Earned);

    EXPECT_EQ(hoursUntil("snapshotHours", 3), 7);
    EXPECT_EQ(hoursUntil("snapshotDays", 10), 0);
    EXPECT_EQ(hoursUntil("snapshotDays", 11), NEVER);
    EXPECT_EQ(hoursUntil("snapshotStars", 2, 4), 2);
    EXPECT_EQ(hoursUntil("snapshotStars", 2, 3), NEVER);
    EXPECT_EQ(hoursUntil("snapshotChange"), NEVER);
    dioramas.getDioramaById(5)->changeStartTime(now + 20 * HOUR);
    EXPECT_EQ(hoursUntil("snapshotChange"), 20);
}

TEST_F(ReminderKinds, a_free_heist_that_waits_is_told_of_after_a_while) {
    EXPECT_EQ(hoursUntil("freeHeistAvailable"), NEVER);
    test::openTheCellar();
    EXPECT_EQ(hoursUntil("freeHeistAvailable"), 2);
    test::makeTheNextFreeHeistCome(7 * 3600);
    EXPECT_EQ(hoursUntil("freeHeistAvailable"), 7);
}

}  // namespace
}  // namespace game
