#include "server/services/Calendar.h"

#include "data/formats/Json.h"
#include "support/Ground.h"
#include "support/TestServer.h"

#include <ctime>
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
                                                          {"isInLocalTime", settings.isInLocalTime},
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
                 {DAY, {}, "first_20261228 usual_20261229"},
                 {DAY, {.allEvents = true}, "first_20261228 rare_20261229"}};
    for (const auto& [since, settings, running] : cases)
        EXPECT_EQ(runningAt(FIRST_DAY + since, settings), running) << since;
}

// EST5EDT changes its clocks at two in the morning, and TWO2WON at midnight: there, 1:00 follows 23:59.
TEST(Calendar, turns_at_midnight_also_after_the_clocks_have_changed) {
    const char* before = std::getenv("TZ");
    const std::string zone = before ? before : "";
    const struct {
        const char* zone;
        rt::Milliseconds midnight;
        const char *over, *running;
    } cases[] = {{"ONE-1", -HOUR, "last_20261227", "first_20261228"},
                 {"EST5EDT,M3.2.0,M11.1.0", 5 * HOUR, "last_20261227", "first_20261228"},
                 {"EST5EDT,M3.2.0,M11.1.0", 84 * DAY + 4 * HOUR, "last_20270321", "first_20270322"},
                 {"TWO2WON,M3.4.1/0,M10.1.0", 84 * DAY + 2 * HOUR, "last_20270321", "first_20270322"}};
    for (const auto& [zone, midnight, over, running] : cases) {
        setenv("TZ", zone, 1);
        tzset();
        EXPECT_EQ(runningAt(FIRST_DAY + midnight - 1, {.isInLocalTime = true}), over) << zone;
        EXPECT_EQ(runningAt(FIRST_DAY + midnight, {.isInLocalTime = true}), running) << zone;
    }
    zone.empty() ? unsetenv("TZ") : setenv("TZ", zone.c_str(), 1);
    tzset();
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

// An event that ended and began anew at midnight would cost the player their progress.
TEST(Calendar, never_ends_an_event_to_begin_it_anew_at_once) {
    server::Content content("package/server");
    const rt::Value& calendar = content.document("calendar");
    for (const bool allEvents : {false, true}) {
        std::map<std::string, std::set<int>> firstDays, nextDays;
        for (const rt::Value& row : calendar["events"].elements()) {
            if (row["allEvents"].toBool(allEvents) != allEvents) continue;
            const std::string theme = row["theme"].toString();
            firstDays[theme].insert((row["days"][0].toInt() - 1) % server::Calendar::DAYS);
            nextDays[theme].insert(row["days"][1].toInt() % server::Calendar::DAYS);
        }
        for (const auto& [theme, days] : firstDays)
            for (const int day : days) EXPECT_FALSE(nextDays[theme].contains(day)) << theme << " " << day + 1;
    }
}

TEST(Contests, that_a_player_only_looked_at_are_not_listed_for_ever) {
    for (const int score : {0, 30}) {
        test::Ground ground({.now = FIRST_DAY + 5 * DAY + HOUR, .live = true});
        const test::TestServer::Player ada = ground.server().player("ada");
        ada.post("dsu", rt::Value().set({"u", "events", "tug_20270102", "tvtScore"}, score));
        ada.call("pvp.getGroup", rt::Value::object({{"eventId", "tug_20270102"}}));
        const auto isListed = [&ada] {
            return ada.call("pvp.getEvents", rt::Value::object())["events"].has("tug_20270102");
        };
        EXPECT_TRUE(isListed());
        ground.runtime().time().advance(45 * 24 * 3600);
        EXPECT_TRUE(isListed()) << "he may have played without a network";
        ground.runtime().time().advance(30 * 24 * 3600);
        EXPECT_EQ(isListed(), score > 0);
    }
}

TEST(Contests, a_score_never_falls_and_none_earns_nothing) {
    test::Ground ground({.now = FIRST_DAY + 5 * DAY + HOUR, .live = true});
    const test::TestServer::Player ada = ground.server().player("ada"), bo = ground.server().player("bo");
    const auto call = [](const auto& player, const char* name, int score) {
        return player.call(name, rt::Value::object({{"eventId", "pie_20270102"}, {"clientScore", score}}));
    };
    for (const int score : {900, 5}) call(ada, "pvp.updateScore", score);  // the second arrives late
    call(bo, "pvp.getGroup", 0);
    ground.runtime().time().advance(3 * 24 * 3600);
    EXPECT_EQ(call(ada, "pvp.claimReward", 5)["reward"]["rank"], 0);
    EXPECT_TRUE(call(bo, "pvp.claimReward", 0)["reward"]["rewards"].empty());
}

TEST(Contests, an_end_that_came_only_by_a_wrong_clock_is_forgotten) {
    for (const char* allThatIsAskedThen : {"pvp.getGroup", "pvp.getEvents"}) {
        test::Ground ground({.now = FIRST_DAY + 5 * DAY + HOUR, .live = true});
        const test::TestServer::Player ada = ground.server().player("ada");
        const auto rankAfter = [&](int days, int score) {
            ground.runtime().time().advance(days * 24 * 3600);
            const rt::Value about = rt::Value::object({{"eventId", "pie_20270102"}, {"clientScore", score}});
            return ada.call(days > 0 ? "pvp.claimReward" : allThatIsAskedThen, about)["reward"]["rank"];
        };
        EXPECT_GT(rankAfter(3, 1).toInt(), 0);
        rankAfter(-3, 1);
        EXPECT_EQ(rankAfter(4, 900), 0) << "whose last wins were offline, after " << allThatIsAskedThen;
    }
}

}  // namespace
