#include "server/services/Calendar.h"

#include "data/formats/Json.h"
#include "support/Ground.h"
#include "support/TestServer.h"

#include <gtest/gtest.h>

namespace {

constexpr rt::Milliseconds HOUR = 3'600'000, DAY = 24 * HOUR;
constexpr rt::Milliseconds FIRST_DAY = 1'798'416'000'000;  // 28 December 2026

std::string runningAt(rt::Milliseconds now, const server::Calendar::Settings& settings) {
    test::Ground ground({.now = now, .live = true});
    ground.server().content("calendar", R"({"events": [
        {"days": [1, 3], "theme": "first"}, {"days": [14, 14], "theme": "last"},
        {"days": [2, 2], "theme": "rare", "allEvents": true}, {"days": [2, 2], "theme": "usual", "allEvents": false}]})");
    ground.server().content("calendarSettings",
                            rt::toJson(rt::Value::object({{"allEvents", settings.allEvents},
                                                          {"utcOffsetMinutes", settings.utcOffsetMinutes},
                                                          {"daysAhead", settings.daysAhead}})));
    std::istringstream words(ground.server().command("calendar"));
    std::string running;
    for (std::string word; words >> word;)
        if (word == "now" && words >> word) running.append(running.empty() ? "" : " ").append(word);
    return running;
}

TEST(Calendar, comes_round_every_fourteen_days_and_turns_at_the_servers_midnight) {
    const struct {
        rt::Milliseconds since;
        server::Calendar::Settings settings;
        const char* running;
    } cases[] = {{-1, {}, "last_20261227"},
                 {0, {}, "first_20261228"},
                 {3 * DAY - 1, {}, "first_20261228"},
                 {3 * DAY, {}, ""},
                 {14 * DAY, {}, "first_20270111"},
                 {-HOUR, {.utcOffsetMinutes = 60}, "first_20261228"},
                 {HOUR, {.utcOffsetMinutes = -120}, "last_20261227"},
                 {DAY, {}, "first_20261228 usual_20261229"},
                 {DAY, {.allEvents = true}, "first_20261228 rare_20261229"}};
    for (const auto& [since, settings, running] : cases)
        EXPECT_EQ(runningAt(FIRST_DAY + since, settings), running) << since;
}

TEST(Calendar, can_be_made_to_begin_on_any_of_its_days) {
    const rt::Milliseconds now = FIRST_DAY + 6 * DAY + HOUR;
    server::Calendar::Settings settings;
    settings.makeToday(14, now);
    EXPECT_EQ(runningAt(now, settings), "last_20270103");
    EXPECT_EQ(runningAt(now + DAY, settings), "first_20270104");
    settings.makeToday(3, now);
    EXPECT_EQ(runningAt(now, settings), "first_20270101");
    EXPECT_THROW(settings.makeToday(0, now), std::invalid_argument);
    EXPECT_THROW(settings.makeToday(15, now), std::invalid_argument);
}

}  // namespace
