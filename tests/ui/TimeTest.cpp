#include "runtime/text/TextField.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "services/texts/TimeFormat.h"
#include "support/Services.h"
#include "ui/time/TextFieldTimerUtil.h"

#include <gtest/gtest.h>

using namespace game;
using namespace game::TimeFormat;

TEST(TimeFormat, shows_a_time_in_each_of_its_forms) {
    test::Services game;
    const struct {
        double seconds;
        const char *colon, *withDays, *abbreviated, *adaptive, *simplified;
    } cases[] = {{-5, "0h:00m:00s", "0h:00m:00s", "0h 00m 00s ", "0h 0m 0s", "0s "},
                 {59.5, "0h:00m:59s", "0h:00m:59s", "0h 00m 59s ", "0h 0m 59s", "59s "},
                 {60, "0h:01m:00s", "0h:01m:00s", "0h 01m 00s ", "0h 1m 0s", "1m "},
                 {86399, "23h:59m:59s", "23h:59m:59s", "23h 59m 59s ", "23h 59m 59s", "23h "},
                 {90061, "25h:01m:01s", "1d:01h:01m:01s", "1h 01m 01s ", "25h", "1d "},
                 {172800, "48h:00m:00s", "2d:00h:00m:00s", "0h 00m 00s ", "2d", "2d "}};
    for (const auto& [seconds, colon, withDays, abbreviated, adaptive, simplified] : cases) {
        EXPECT_EQ(formatTimeColon(seconds, {HOURS, true}), colon);
        EXPECT_EQ(formatTimeColon(seconds, {DAYS, true}), withDays);
        EXPECT_EQ(formatTimeAbv(seconds), abbreviated);
        EXPECT_EQ(formatTimeAdaptive(seconds), adaptive);
        EXPECT_EQ(formatTimeAbvSimplified(seconds), simplified);
    }
    EXPECT_EQ(formatTimeColon(3660, {MINUTES, true, MINUTES}), "61m");
    EXPECT_EQ(formatUnlimitedLivesReward(1'800'000), "30m");
    EXPECT_EQ(formatUnlimitedLivesReward(36 * 3'600'000), "1.5d");
}

TEST(Countdown, rests_in_the_background_and_completes_once_for_each_end) {
    test::Services game;
    const auto countdown = rt::make<AbstractTimerUtil>(rt::now() + 3000);
    const auto probe = rt::make<test::Probe>();
    int completions = 0;
    probe->on(*countdown, AbstractTimerUtil::TIMER_COMPLETE, [&] { ++completions; });

    bus().send(NotificationType::DEACTIVATE);
    game.wait(10);
    EXPECT_EQ(completions, 0);
    bus().send(NotificationType::ACTIVATE);
    game.wait(5);
    EXPECT_EQ(completions, 1);

    for (const int ahead : {-1000, 1000}) {
        countdown->setEndTime(rt::now() + ahead);
        game.wait(3);
    }
    EXPECT_EQ(completions, 2);
}

TEST(Countdown, writes_into_its_fields_until_their_popup_closes_or_they_end) {
    test::Services game;
    const auto countdown = rt::make<TextFieldTimerUtil>(rt::now() + 3500);
    countdown->setTextToDisplayOnEndTimer("Over");
    const auto closing = rt::make<rt::Container>(), staying = rt::make<rt::Container>();
    auto &first = closing->add<rt::TextField>(), &second = staying->add<rt::TextField>();
    countdown->addTextField(first);
    countdown->addTextField(*rt::make<rt::TextField>());
    countdown->addTextField(second, TextFieldTimerUtil::Format::Simplified);

    game.wait(1.1);
    closing->send(NotificationType::CLOSE_POPUP);
    game.wait(3);
    EXPECT_EQ(first.text(), "2s ");
    EXPECT_EQ(second.text(), "Over");
}
