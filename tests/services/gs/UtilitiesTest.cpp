#include "data/formats/Json.h"
#include "services/gs/core/APIError.h"
#include "services/gs/core/Logger.h"
#include "services/gs/core/PlatformUtils.h"
#include "services/gs/core/Utils.h"

#include <gtest/gtest.h>

using namespace game::gs;
using rt::parseJson, rt::Value;

TEST(ClientFormat, fills_what_it_knows_and_leaves_the_rest) {
    const char* cases[][3] = {{"%s: %d: (%s) %s", R"(["a", "12.9", null])", "a: 12: () "},
                              {"%x %o %x", "[255, 8, -1]", "0xff 010 0x-1"},
                              {"%.2f %f %.1f", R"([1, 0.5, "x"])", "1.00 0.5 NaN"},
                              {"%05d|%5s|%3s", R"([-42, "", "long"])", "00-42|     |long"},
                              {"%s %s", R"([{"a": 1}, [2]])", R"({"a":1} [2])"},
                              {"100%%s %n %", "[1]", "100%1 %n %"},
                              {"%(b2)s%(a1)d %(c)s %s", R"([{"a1": 1, "b2": "x"}])", "x1 %(c)s "},
                              {"%Y%u%s", R"(["no date", 1, 2])", "2"}};
    for (const auto& [format, arguments, expected] : cases) {
        const Value values = parseJson(arguments);
        EXPECT_EQ(game::gs::vsprintf(format, values.elements()), expected);
    }
}

TEST(LogLevels, the_longest_prefix_that_ends_at_a_dot_decides) {
    LogLevelEvaluator levels;
    EXPECT_TRUE(levels.isEnabled("a", LogLevel::ERROR) && !levels.isEnabled("a", LogLevel::WARN));
    levels.setLevels(parseJson(R"({".default": 4, "a": 0, "a.b": false})"));
    EXPECT_TRUE(levels.isEnabled("a", LogLevel::DEBUG) && levels.isEnabled("a.c", LogLevel::DEBUG));
    EXPECT_TRUE(levels.isEnabled("a.b.c", LogLevel::ERROR) && !levels.isEnabled("a.b.c", LogLevel::WARN));
    EXPECT_FALSE(levels.isEnabled("ab", LogLevel::ERROR));
}

TEST(SocialIds, need_a_known_prefix_and_something_after_it) {
    EXPECT_TRUE(SocialUtils::isValidSocialId("fb1"));
    for (const char* id : {"fb", "siwa", "xy12345", ""}) EXPECT_FALSE(SocialUtils::isValidSocialId(id)) << id;
    EXPECT_EQ(SocialUtils::getSocialId("facebook", "7"), "fb7");
    EXPECT_EQ(SocialUtils::adaptSocialIdToGsFormat("siwa001.abc.99"), "siwa001-abc-99");
    EXPECT_EQ(SocialUtils::adaptSocialIdToGsFormat("fb1.2"), "fb1.2");
}

TEST(TimeZones, have_a_name_or_else_their_offset) {
    EXPECT_EQ(TimeZoneUtils::timeZoneOf(-210, false), "NST");
    EXPECT_EQ(TimeZoneUtils::timeZoneOf(-420, true), "PDT");
    EXPECT_EQ(TimeZoneUtils::timeZoneOf(330, false), "GMT+0530");
    EXPECT_EQ(TimeZoneUtils::timeZoneOf(0, false), "GMT+0000");
}

TEST(Addresses, fall_into_their_parts) {
    const URL url = URL::parse("https://pier.example/a/b?a=1&b=2=3&c");
    EXPECT_EQ(std::tie(url.host, url.port, url.path), std::tuple("pier.example", 443, "/a/b"));
    EXPECT_EQ(url.parameters, parseJson(R"({"a": "1", "b": "2", "c": null})"));
    EXPECT_EQ(URL::parse("http://pier.example:8642").port, 8642);
    EXPECT_THROW(URL::parse("pier.example"), game::APIError);
}

TEST(StackTraces, become_frames) {
    EXPECT_EQ(
        ErrorUtils::stackTraceAsData("Error\n\tat a::B/run()[src/B.cpp:12]\n\tat main()[x/y]"),
        parseJson(
            R"j([{"c": "a.B", "m": "run()", "f": "src/B.cpp", "l": 12}, {"m": "main()", "f": "x/y", "l": 0}])j"));
    EXPECT_TRUE(ErrorUtils::stackTraceAsData("Error").isNull());
}
