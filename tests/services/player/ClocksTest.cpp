#include "services/bus/QuestNotifications.h"
#include "services/player/PlaySessionManager.h"
#include "services/player/ServerTimeManager.h"
#include "support/Services.h"
#include "support/TestServer.h"

#include <gtest/gtest.h>

using namespace game;

TEST(ServerTime, is_asked_for_once_an_hour_unless_it_failed_or_the_player_is_back) {
    test::Services game;
    const test::Recorder ear(NotificationType::SERVER_TIME_UPDATED), doubts(NotificationType::TIME_CHEATED);
    ServerTimeManager& clock = Singleton::serverTimeManager();
    int answers = 0;
    const auto poll = [&] {
        clock.pollServerTime(ServerTimeManager::Limit::OnceAnHour, [&] { ++answers; });
        game.wait(0.5);
        return game.server().requests("CheckDailyLoginOp").size();
    };
    EXPECT_FALSE(clock.timestamp());
    game.server().trouble("CheckDailyLoginOp", test::Status{500});
    poll();
    EXPECT_EQ(clock.timestamp(), -1);
    EXPECT_EQ(poll(), 2);
    EXPECT_EQ(clock.timestamp(), 1'800'000'000'000);
    EXPECT_EQ(poll(), 2);
    EXPECT_TRUE(doubts.heard.empty());
    game.runtime().time().advance(3600);
    game.server().trouble("CheckDailyLoginOp", test::Stale{});
    EXPECT_EQ(poll(), 3);
    EXPECT_EQ(doubts.heard.size(), 1);
    test::bus().send(NotificationType::ACTIVATE);
    game.wait(0.5);
    EXPECT_EQ(ear.heard.size(), 3);
    EXPECT_EQ(doubts.heard.size(), 1);
    EXPECT_EQ(answers, 3);
}

TEST(PlaySessions, count_days_in_a_row_and_begin_again_after_a_gap) {
    const struct {
        int daysAway, inARow, daysBegun;
    } starts[] = {{0, 0, 0}, {1, 1, 1}, {0, 1, 0}, {1, 2, 1}, {2, 0, 1}};
    test::Services game;
    for (const auto& [daysAway, inARow, daysBegun] : starts) {
        game.restart(daysAway * 86'400);
        const test::Recorder ear(NotificationType::CONSECUTIVE_DAY_SESSION);
        PlaySessionManager& sessions = Singleton::playSessionManager();
        sessions.init();
        EXPECT_EQ(sessions.play_consecutive_days(), inARow);
        EXPECT_EQ(sessions.play_days(), daysBegun);
        EXPECT_EQ(sessions.play_sessions(), 1);
        EXPECT_EQ(ear.heard.size(), daysAway == 1);
    }
}
