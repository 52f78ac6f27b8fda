/*
 * Checks the times that a developer passes to `initializeEvent`. They overwrite what the
 * definition says, the last ones passed for an id come back after a restart, and an event of the
 * type "ETT" gets a much shorter end and stun.
 */
#include "features/events/DebugEventsLoader.h"
#include "services/player/LocalPersist.h"
#include "support/Services.h"

#include <gtest/gtest.h>

namespace {

using namespace game;

rt::Value times(bool enabled, double start, double end) {
    return rt::Value::object(
        {{"enabled", enabled}, {"expired", false}, {"startTime", start}, {"endTime", end}});
}

TEST(DevelopersTimes, hold_for_an_event_and_are_remembered_for_the_next_run) {
    test::Services game;
    EventDef event{.id = "e.1", .enabled = true, .expired = true};
    Singleton::debugEventsLoader().initializeEvent(event, times(false, 100, 200));
    Singleton::debugEventsLoader().initializeEvent(event, times(false, 300, 400));
    EXPECT_TRUE(event.enabled);
    EXPECT_FALSE(event.expired);
    EXPECT_EQ(event.startTime, 300);
    EXPECT_EQ(event.endTime, 400);

    EventDef sameAgain{.id = "e.1"};
    // Nothing is passed here, and in the same run the event stays at 0. After the wait and the
    // restart, the identical call brings back 300, not the earlier 100.
    Singleton::debugEventsLoader().initializeEvent(sameAgain);
    EXPECT_EQ(sameAgain.startTime, 0);
    game.wait(3);
    game.restart();
    Singleton::debugEventsLoader().initializeEvent(sameAgain);
    EXPECT_EQ(sameAgain.startTime, 300);
}

TEST(DevelopersTimes, let_a_market_change_hands_within_minutes) {
    test::Services game;
    EventDef market{.id = "m", .type = "ETT"};
    market.territory.emplace().roundGoals.resize(3);
    Singleton::debugEventsLoader().initializeEvent(market, times(true, 1000, 2000));
    // The end is counted from the passed start, and the passed end of 2000 gives way to it.
    EXPECT_EQ(market.endTime, 1000 + 5'400'000);
    EXPECT_EQ(market.territory->stunDuration, 180'000);
}

}  // namespace
