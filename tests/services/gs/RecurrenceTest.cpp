/*
 * Checks how recurrence rules written as JSON become lists of dates, and how those dates open
 * windows of time in a named zone. In the tables, datesOf turns a start and a rule into dates and
 * written turns the dates into a compact text, which expectDates compares with the expected one.
 * The fixture collects log messages, because a faulty rule gives an empty list and a warning
 * instead of an exception. Results depend on the zone of the device, so tests that care about it
 * create a DeviceZone first and keep it alive while they parse and compare.
 */
#include "services/gs/recurrence/Recurrence.h"
#include "data/formats/Json.h"
#include "services/gs/core/Format.h"
#include "services/gs/core/Logger.h"
#include "services/gs/recurrence/CalendarUtils.h"
#include "services/gs/recurrence/TimeZoneUtils.h"
#include "support/Ground.h"

#include <gmock/gmock.h>

using namespace game::gs::recurrence;
using rt::parseJson, rt::Value;

namespace {

struct Warnings : game::gs::LogManager {
    // Every level counts as enabled, so that no message is held back before it reaches the list.
    bool isLogEnabled(std::string_view, rt::LogLevel) override { return true; }
    void log(rt::LogLevel, std::string_view, std::string_view format,
             const game::gs::LogArguments& arguments) override {
        // The message is formatted at once and stored as finished text, so nothing here refers to
        // the arguments after the call.
        heard.push_back(game::gs::vsprintf(format, arguments.values));
    }
    std::vector<std::string> heard;
};

struct RecurrenceRules : testing::Test, test::Ground {
    // The member warnings is initialised before this body runs, although it is declared at the end
    // of the struct. Each test has its own fixture and so begins with an empty list.
    RecurrenceRules() { game::gs::Current::logManager = warnings; }

    struct Case {
        const char *start, *rule, *dates;
    };

    static Date local(const std::string& text) { return Date::parse(text).value(); }
    // Parses the text as local time and then takes the clock reading itself as the instant.
    // "2020/03/07 14:00:00" thus means 14:00 UTC under a device zone with any offset.
    static Date utc(const std::string& text) { return Date(local(text).wallClock()); }

    // Has summer time only in 1997 and 2020, which is enough for these tests.
    static DeviceZone::Rule newYork() {
        // The entries must stay in ascending order for the binary search below, and must alternate
        // between the start and the end of summer time.
        const std::array changes{utc("1997/04/06 07:00:00"), utc("1997/10/26 06:00:00"),
                                 utc("2020/03/08 07:00:00"), utc("2020/11/01 06:00:00")};
        return [changes](rt::Milliseconds instant) {
            // Counts the changes up to and including the instant. An odd count means summer: on
            // 1997/09/02 one change has passed, which gives -240 minutes, while in 2000 two have
            // passed, which gives -300. At the very moment of a change the new offset already
            // holds.
            return (std::ranges::upper_bound(changes, Date(instant)) - changes.begin()) % 2 ? -240 : -300;
        };
    }

    // A day without a time means nine o'clock, in the start and in the results: "1997: 9/2 9/3@10:00:00".
    static std::vector<Date> datesOf(std::string start, const char* rule) {
        // Ten characters are just a date such as "1997/09/02"; a start with a time of its own is
        // left as it is.
        if (start.size() == 10) start.append(" 09:00:00");
        return Recurrence::getDates(RecurrencePattern(parseJson(rule).set("start", start)));
    }
    static std::string written(const std::vector<Date>& dates) {
        std::string text;
        std::int64_t lastYear = 0;
        for (const Date date : dates) {
            const auto [year, month, day, hours, minutes, seconds, milliseconds] = date.local();
            // Adding 100 and dropping the first digit pads the number: 5 becomes 105 and then
            // "05". It works for 0 to 99.
            const auto twoDigits = [](std::int64_t number) { return std::to_string(100 + number).substr(1); };
            // The year is written only when it differs from that of the date before. Starting from
            // 0 makes the first date write its year too.
            if (std::exchange(lastYear, year) != year) text += game::gs::sprintf(" %s:", year);
            // Months count from zero in the parts of a date, hence the added 1.
            text += game::gs::sprintf(" %s/%s", month + 1, day);
            if (hours != 9 || minutes != 0 || seconds != 0)
                text +=
                    game::gs::sprintf("@%s:%s:%s", twoDigits(hours), twoDigits(minutes), twoDigits(seconds));
        }
        // Each piece begins with a space, so the first one is cut off. An empty list stays an
        // empty text, which is how the tables express "no dates".
        return text.empty() ? text : text.substr(1);
    }
    static void expectDates(std::initializer_list<Case> cases) {
        // The rule is added to a failure message because all rows share this one line.
        for (const auto& [start, rule, dates] : cases)
            EXPECT_EQ(written(datesOf(start, rule)), dates) << rule;
    }

    rt::Ref<Warnings> warnings = rt::make<Warnings>();
};

}  // namespace

// The RFC's endless rules have a "count" here.
TEST_F(RecurrenceRules, agree_with_the_examples_of_rfc_5545) {
    // Many of these rules run past 26 October 1997, when the clocks go back. The expected dates
    // carry no time after that day either, so the rules must hold nine o'clock on the wall and not
    // a fixed distance in hours.
    const DeviceZone zone(newYork());
    // The two rules from 1997/08/05 show what "wkst" does to every second week. With weeks from
    // Monday, Sunday the 10th still belongs to the first week, and the next one used begins on the
    // 18th. With weeks from Sunday, the first week began on the 3rd, before the start, and the
    // next one used begins on the 17th, so that Sunday comes ahead of Tuesday the 19th.
    expectDates({
        {"1997/09/02", R"({"freq": "DAILY", "count": 10})",
         "1997: 9/2 9/3 9/4 9/5 9/6 9/7 9/8 9/9 9/10 9/11"},
        {"1997/09/02", R"({"freq": "DAILY", "interval": 2, "count": 4})", "1997: 9/2 9/4 9/6 9/8"},
        {"1997/09/02", R"({"freq": "DAILY", "interval": 10, "count": 5})", "1997: 9/2 9/12 9/22 10/2 10/12"},
        {"1997/09/02", R"({"freq": "WEEKLY", "count": 10})",
         "1997: 9/2 9/9 9/16 9/23 9/30 10/7 10/14 10/21 10/28 11/4"},
        {"1997/09/02", R"({"freq": "WEEKLY", "interval": 2, "wkst": "SU", "count": 6})",
         "1997: 9/2 9/16 9/30 10/14 10/28 11/11"},
        {"1997/09/02",
         R"({"freq": "WEEKLY", "until": "1997/10/07 00:00:00", "wkst": "SU", "byDay": ["TU", "TH"]})",
         "1997: 9/2 9/4 9/9 9/11 9/16 9/18 9/23 9/25 9/30 10/2"},
        {"1997/09/01",
         R"({"freq": "WEEKLY", "interval": 2, "until": "1997/12/24 00:00:00", "wkst": "SU", "byDay": ["MO", "WE", "FR"]})",
         "1997: 9/1 9/3 9/5 9/15 9/17 9/19 9/29 10/1 10/3 10/13 10/15 10/17 10/27 10/29 10/31 11/10 11/12 "
         "11/14 11/24 11/26 11/28 12/8 12/10 12/12 12/22"},
        {"1997/09/02",
         R"({"freq": "WEEKLY", "interval": 2, "count": 8, "wkst": "SU", "byDay": ["TU", "TH"]})",
         "1997: 9/2 9/4 9/16 9/18 9/30 10/2 10/14 10/16"},
        {"1997/09/05", R"({"freq": "MONTHLY", "count": 10, "byDay": ["1FR"]})",
         "1997: 9/5 10/3 11/7 12/5 1998: 1/2 2/6 3/6 4/3 5/1 6/5"},
        {"1997/09/05", R"({"freq": "MONTHLY", "until": "1997/12/24 00:00:00", "byDay": ["1FR"]})",
         "1997: 9/5 10/3 11/7 12/5"},
        {"1997/09/07", R"({"freq": "MONTHLY", "interval": 2, "count": 10, "byDay": ["1SU", "-1SU"]})",
         "1997: 9/7 9/28 11/2 11/30 1998: 1/4 1/25 3/1 3/29 5/3 5/31"},
        {"1997/09/22", R"({"freq": "MONTHLY", "count": 6, "byDay": ["-2MO"]})",
         "1997: 9/22 10/20 11/17 12/22 1998: 1/19 2/16"},
        {"1997/09/28", R"({"freq": "MONTHLY", "count": 6, "byMonthDay": [-3]})",
         "1997: 9/28 10/29 11/28 12/29 1998: 1/29 2/26"},
        {"1997/09/02", R"({"freq": "MONTHLY", "count": 10, "byMonthDay": [2, 15]})",
         "1997: 9/2 9/15 10/2 10/15 11/2 11/15 12/2 12/15 1998: 1/2 1/15"},
        {"1997/09/10",
         R"({"freq": "MONTHLY", "interval": 18, "count": 10, "byMonthDay": [10, 11, 12, 13, 14, 15]})",
         "1997: 9/10 9/11 9/12 9/13 9/14 9/15 1999: 3/10 3/11 3/12 3/13"},
        {"1997/09/02", R"({"freq": "MONTHLY", "interval": 2, "count": 10, "byDay": ["TU"]})",
         "1997: 9/2 9/9 9/16 9/23 9/30 11/4 11/11 11/18 11/25 1998: 1/6"},
        {"1997/06/10", R"({"freq": "YEARLY", "count": 10, "byMonth": [6, 7]})",
         "1997: 6/10 7/10 1998: 6/10 7/10 1999: 6/10 7/10 2000: 6/10 7/10 2001: 6/10 7/10"},
        {"1997/03/10", R"({"freq": "YEARLY", "interval": 2, "count": 10, "byMonth": [1, 2, 3]})",
         "1997: 3/10 1999: 1/10 2/10 3/10 2001: 1/10 2/10 3/10 2003: 1/10 2/10 3/10"},
        {"1997/01/01", R"({"freq": "YEARLY", "interval": 3, "count": 10, "byYearDay": [1, 100, 200]})",
         "1997: 1/1 4/10 7/19 2000: 1/1 4/9 7/18 2003: 1/1 4/10 7/19 2006: 1/1"},
        {"1997/05/19", R"({"freq": "YEARLY", "count": 3, "byDay": ["20MO"]})",
         "1997: 5/19 1998: 5/18 1999: 5/17"},
        {"1997/03/13", R"({"freq": "YEARLY", "count": 11, "byMonth": [3], "byDay": ["TH"]})",
         "1997: 3/13 3/20 3/27 1998: 3/5 3/12 3/19 3/26 1999: 3/4 3/11 3/18 3/25"},
        {"1997/06/05", R"({"freq": "YEARLY", "count": 14, "byDay": ["TH"], "byMonth": [6, 7, 8]})",
         "1997: 6/5 6/12 6/19 6/26 7/3 7/10 7/17 7/24 7/31 8/7 8/14 8/21 8/28 1998: 6/4"},
        {"1997/09/02", R"({"freq": "MONTHLY", "count": 5, "byDay": ["FR"], "byMonthDay": [13]})",
         "1998: 2/13 3/13 11/13 1999: 8/13 2000: 10/13"},
        {"1997/09/13",
         R"({"freq": "MONTHLY", "count": 10, "byDay": ["SA"], "byMonthDay": [7, 8, 9, 10, 11, 12, 13]})",
         "1997: 9/13 10/11 11/8 12/13 1998: 1/10 2/7 3/7 4/11 5/9 6/13"},
        {"1996/11/05",
         R"({"freq": "YEARLY", "interval": 4, "count": 3, "byMonth": [11], "byDay": ["TU"], "byMonthDay": [2, 3, 4, 5, 6, 7, 8]})",
         "1996: 11/5 2000: 11/7 2004: 11/2"},
        {"1997/09/04", R"({"freq": "MONTHLY", "count": 3, "byDay": ["TU", "WE", "TH"], "bySetPos": [3]})",
         "1997: 9/4 10/7 11/6"},
        {"1997/09/29",
         R"({"freq": "MONTHLY", "count": 5, "byDay": ["MO", "TU", "WE", "TH", "FR"], "bySetPos": [-2]})",
         "1997: 9/29 10/30 11/27 12/30 1998: 1/29"},
        {"1997/09/02", R"({"freq": "HOURLY", "interval": 3, "until": "1997/09/02 17:00:00"})",
         "1997: 9/2 9/2@12:00:00 9/2@15:00:00"},
        {"1997/09/02", R"({"freq": "MINUTELY", "interval": 15, "count": 6})",
         "1997: 9/2 9/2@09:15:00 9/2@09:30:00 9/2@09:45:00 9/2@10:00:00 9/2@10:15:00"},
        {"1997/09/02", R"({"freq": "MINUTELY", "interval": 90, "count": 4})",
         "1997: 9/2 9/2@10:30:00 9/2@12:00:00 9/2@13:30:00"},
        {"1997/09/02",
         R"({"freq": "DAILY", "count": 5, "byHour": [9, 10, 11, 12, 13, 14, 15, 16], "byMinute": [0, 20, 40]})",
         "1997: 9/2 9/2@09:20:00 9/2@09:40:00 9/2@10:00:00 9/2@10:20:00"},
        {"1997/08/05",
         R"({"freq": "WEEKLY", "interval": 2, "count": 4, "byDay": ["TU", "SU"], "wkst": "MO"})",
         "1997: 8/5 8/10 8/19 8/24"},
        {"1997/08/05",
         R"({"freq": "WEEKLY", "interval": 2, "count": 4, "byDay": ["TU", "SU"], "wkst": "SU"})",
         "1997: 8/5 8/17 8/19 8/31"},
        {"2007/01/15", R"({"freq": "MONTHLY", "byMonthDay": [15, 30], "count": 5})",
         "2007: 1/15 1/30 2/15 3/15 3/30"},
    });
    // September gives 29 days, October 31, November 30 and December 23, together 113. Nine o'clock
    // on the 24th is already past the end at midnight.
    EXPECT_EQ(datesOf("1997/09/02", R"({"freq": "DAILY", "until": "1997/12/24 00:00:00"})").size(), 113);
    EXPECT_EQ(datesOf("1997/09/02", R"({"freq": "WEEKLY", "until": "1997/12/24 00:00:00"})").size(), 17);
    // Three Januaries of 31 days make 93; the last day counts because nine o'clock comes before
    // 14:00.
    EXPECT_EQ(datesOf("1998/01/01", R"({"freq": "YEARLY", "until": "2000/01/31 14:00:00", "byMonth": [1],
        "byDay": ["SU", "MO", "TU", "WE", "TH", "FR", "SA"]})")
                  .size(),
              93);
}

TEST_F(RecurrenceRules, count_the_calendar_in_their_own_way) {
    // Steps go from the date reached and not from the start, so after March 3 comes April 3 and
    // the 31st is lost. An interval of 0 works like 1. In the rule with "bySetPos", the hours are
    // sorted to 9 and 10 first; positions 1 and -2 both pick 9 and position 3 picks nothing, so
    // January 5 appears twice. Given both "count" and "until", the rule stops at whichever comes
    // first, and a date exactly at "until" still belongs to it. A negative "count" sets no limit
    // if there is an "until".
    expectDates({
        // A step from January 31 leads to March 3. For "byMonth" and "byMonthDay", February has 28 days.
        {"2021/01/31", R"({"freq": "monthly", "count": 3})", "2021: 1/31 3/3 4/3"},
        {"2020/02/29", R"({"freq": "yearly", "count": 2, "interval": 0})", "2020: 2/29 2021: 3/1"},
        {"1997/09/30", R"({"freq": "monthly", "count": 10, "byMonthDay": [1, -1]})",
         "1997: 9/30 10/1 10/31 11/1 11/30 12/1 12/31 1998: 1/1 1/31 3/1"},
        {"2024/02/01", R"({"freq": "monthly", "count": 2, "byMonthDay": [-1]})", "2024: 2/28 3/31"},
        {"2024/03/01", R"({"freq": "monthly", "count": 2, "byMonthDay": [31]})", "2024: 3/31 5/31"},
        {"2024/01/31", R"({"freq": "yearly", "count": 2, "byMonth": [2, 3]})", "2024: 2/28 3/28"},
        {"2023/01/01", R"({"freq": "yearly", "count": 2, "byYearDay": [-1, 366]})", "2023: 12/31 2024: 1/1"},
        {"2024/01/01", R"({"freq": "yearly", "count": 1, "byYearDay": [-366]})", "2024: 1/1"},
        // A list such as "byMonth" leaves out no date: it moves each date to the listed month.
        {"2020/01/05", R"({"freq": "monthly", "count": 3, "byMonth": [6]})", "2020: 6/5 6/5 6/5"},
        {"2020/01/05", R"({"freq": "secondly", "count": 2, "bySecond": [7]})",
         "2020: 1/5@09:00:07 1/5@09:00:07"},
        {"2020/01/05", R"({"freq": "daily", "count": 3, "byHour": [10, 9], "bySetPos": [1, 3, -2]})",
         "2020: 1/5 1/5 1/6"},
        // Weeks.
        {"1997/05/12", R"({"freq": "yearly", "count": 3, "byWeekNo": [20], "byDay": ["MO"]})",
         "1997: 5/12 1998: 5/11 1999: 5/10"},
        {"2020/06/03", R"({"freq": "yearly", "interval": 2, "count": 1, "byWeekNo": [-2]})", "2021: 12/23"},
        {"2020/01/06 00:00:00", R"({"freq": "weekly", "count": 2, "byDay": ["MO", "WE"]})",
         "2020: 1/6@00:00:00 1/13@00:00:00"},
        {"2020/01/06 00:00:01", R"({"freq": "weekly", "count": 2, "byDay": ["MO", "WE"]})",
         "2020: 1/6@00:00:01 1/8@00:00:01"},
        {"2019/12/30", R"({"freq": "weekly", "count": 2, "byDay": ["MO", "FR"]})", "2019: 12/30 2020: 1/3"},
        {"2020/01/06", R"({"freq": "weekly", "count": 1, "byDay": ["SU"], "wkst": "1MO"})", "2020: 1/12"},
        // Weekdays.
        {"2020/01/01", R"({"freq": "daily", "count": 2, "byDay": ["MO"]})", "2020: 1/6 1/13"},
        {"2020/01/01", R"({"freq": "hourly", "count": 2, "byDay": ["MO"]})", ""},
        {"2020/01/01", R"({"freq": "monthly", "count": 2, "byDay": ["1MO"], "byMonthDay": [6]})", ""},
        {"2020/01/01", R"({"freq": "monthly", "count": 2, "byDay": ["5FR"]})", "2020: 1/31 5/29"},
        // The end of a rule: "count" and "until".
        {"2020/01/01", R"({"freq": "daily", "count": 5, "until": "2020/01/03 09:00:00"})",
         "2020: 1/1 1/2 1/3"},
        {"2020/01/01", R"({"freq": "daily", "count": -4, "until": "2020/01/02 08:59:59"})", "2020: 1/1"},
        {"2020/01/01", R"({"freq": "yearly", "count": 9, "interval": 2147483647})", "2020: 1/1"},
    });
}

TEST_F(RecurrenceRules, keep_their_hour_when_the_clocks_change_unless_it_is_skipped) {
    const DeviceZone zone(newYork());
    const auto days = datesOf("2020/03/07", R"({"freq": "daily", "count": 2})");
    // Nine o'clock is 14:00 UTC at -300 minutes and 13:00 UTC at -240, so the two dates lie only
    // 23 hours apart.
    EXPECT_EQ(days, (std::vector{utc("2020/03/07 14:00:00"), utc("2020/03/08 13:00:00")}));
    // Two o'clock does not exist on March 8 and becomes three, but the week after is back at two,
    // so the shift must not carry over. In November the hourly rule steps along the wall clock and
    // gives the repeated 01:30 only once.
    expectDates({
        {"2020/03/01 02:00:00", R"({"freq": "monthly", "count": 3, "byDay": ["SU"]})",
         "2020: 3/1@02:00:00 3/8@03:00:00 3/15@02:00:00"},
        {"2020/11/01 00:30:00", R"({"freq": "hourly", "count": 3})",
         "2020: 11/1@00:30:00 11/1@01:30:00 11/1@02:30:00"},
    });
    // 01:30 happens twice on this day. The first one is meant, still at -240 minutes; the second
    // would be 06:30 UTC.
    EXPECT_EQ(local("2020/11/01 01:30:00"), utc("2020/11/01 05:30:00"));
}

TEST_F(RecurrenceRules, that_are_faulty_give_no_dates_and_say_why) {
    // Rows with two faults fix the order of the checks: a bad "start" is reported before a bad
    // "count", and a bad "byDay" before a bad "interval". The value 4294967297 is 2^32 + 1, which
    // would pass for 1 if it were cut to 32 bits, so it has to be refused before any narrowing.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"start": 7, "count": 0})", "'start' must be String."},
        {R"({"count": 0})", "either a 'count' or 'until'"},
        {R"({"count": -2})", "either a 'count' or 'until'"},
        {R"({"until": 5})", "'until' MUST be a String."},
        {R"({"count": "3"})", "'count' MUST be an int."},
        {R"({"count": 4294967297})", "'count' MUST be an int."},
        {R"({"wkst": 1})", "'wkst' MUST be a String."},
        {R"({"wkst": "Monday"})", "Illegal argument: 'Monday' is not a valid week start day."},
        {R"({"duration": 60})", "'duration' MUST be a String."},
        {R"({"byDay": "MO", "interval": 0.5})", "'by' rules MUST be defined as an Array."},
        {R"({"interval": 0.5})", "'interval' MUST be an int."},
        {R"({"freq": ""})", "'freq' must be String"},
        {R"({"freq": "often"})", "Invalid FREQ rule part 'OFTEN' in recurrence rule"},
        {R"({"start": "2020-01-01 09:00:00"})", "Date string 2020-01-01 09:00:00 is not formated correctly"},
        {R"({"until": "2020/13/01 09:00:00"})", "Date string 2020/13/01"}};
    for (const auto& [changes, warning] : cases) {
        Value rule = parseJson(R"({"start": "2020/01/01 09:00:00", "freq": "daily", "count": 3})");
        // The parsed changes are held in a variable of the loop because members() is walked while
        // the body runs. Each change replaces or joins the entries of a rule that is valid by
        // itself.
        for (const Value changed = parseJson(changes); const auto& [key, value] : changed.members())
            rule.set(key, value);
        EXPECT_THAT(Recurrence::getDates(RecurrencePattern(rule)), testing::IsEmpty()) << changes;
        // Exactly one warning is expected for each rule, and taking the list out leaves it empty
        // for the next row.
        EXPECT_THAT(std::exchange(warnings->heard, {}), testing::ElementsAre(testing::HasSubstr(warning)));
    }
}

TEST_F(RecurrenceRules, stand_without_a_bad_entry_of_a_list) {
    // What remains is hour 0 and Thursday. January 1, 2020 was a Wednesday, so the first match is
    // midnight on the 2nd. The lists for weeks and months lose their only entry and then have no
    // effect.
    expectDates({{"2020/01/01", R"({"freq": "daily", "count": 1, "byHour": [24, 0], "byWeekNo": [0],
        "byMonth": ["2"], "byDay": ["mo", "TH"]})",
                  "2020: 1/2@00:00:00"}});
    // The warnings follow the order in which the lists are read, which is not their order in the
    // JSON.
    EXPECT_THAT(warnings->heard,
                testing::ElementsAre("Illegal argument: 'mo' is not a valid week day.",
                                     "Illegal argument: '0' is not a valid value in byWeekNo List.",
                                     "Illegal argument: '2' is not a valid value in byMonth List.",
                                     "Illegal argument: '24' is not a valid value in byHour List."));
}

TEST_F(RecurrenceRules, that_ask_for_too_much_are_cut_short) {
    // A list of dates ends at 100,000 entries, however far away "until" is.
    EXPECT_EQ(datesOf("2020/01/01", R"({"freq": "secondly", "until": "2099/01/01 00:00:00"})").size(),
              100'000);

    // Each entry is valid, but five lists of 200 make 200^5 = 320 billion combinations for a
    // single day. Such a rule gives no dates at all, whereas the one above keeps those found up to
    // the limit.
    Value rule = parseJson(R"({"start": "2020/01/01 09:00:00", "freq": "daily", "count": 1})"), ones;
    for (int i = 0; i < 200; ++i) ones.add(1);
    for (const char* list : {"byMonth", "byMonthDay", "byHour", "byMinute", "bySecond"}) rule.set(list, ones);
    EXPECT_THAT(Recurrence::getDates(RecurrencePattern(rule)), testing::IsEmpty());
    EXPECT_THAT(warnings->heard,
                testing::ElementsAre(testing::HasSubstr("too much"), testing::HasSubstr("too much")));
}

TEST_F(RecurrenceRules, read_durations_and_weekdays) {
    // Parts are filled from the right, with seconds last, and nothing carries over: 90 seconds
    // stay 90. Spaces and signs before a number are accepted, and what follows its whole part is
    // dropped, so "1.5" is 1 and "6s" is 6. One unreadable or too large part, or a seventh one,
    // turns the entire duration into zeros.
    const std::pair<const char*, const char*> durations[] = {
        {"1:00:00", "0:0:0:1:0:0"}, {"90", "0:0:0:0:0:90"},           {"1:2: +3:-4:1.5:6s", "1:2:3:-4:1:6"},
        {"5:b", "0:0:0:0:0:0"},     {"1:1:1:1:1:1:1", "0:0:0:0:0:0"}, {"1:2147483648", "0:0:0:0:0:0"}};
    for (const auto& [text, parts] : durations) EXPECT_EQ(Duration(text).toString(), parts);

    EXPECT_EQ(WeekDay("-1SU").getDay(), "SU");
    EXPECT_EQ(WeekDay("+53FR").getOffset(), 53);
    // A prefix that is no number counts as no offset, while an unknown day name throws. Day names
    // are case-sensitive, as "1mo" shows below.
    EXPECT_EQ(WeekDay("xMO"), WeekDay::MO);
    // The offset passed as the second argument takes the place of the 2 in the text.
    EXPECT_EQ(WeekDay("2SA", 0), WeekDay::getDay(6));
    // Index 6 is Saturday, so 7 lies past the end and maps to -1 instead of throwing.
    EXPECT_EQ(WeekDay::getCalendarDay(WeekDay::getDay(7)), -1);
    EXPECT_THAT([] { WeekDay("1mo"); },
                testing::ThrowsMessage<std::invalid_argument>("Day mo is an invalid argument"));
    EXPECT_THROW(CalendarUtils::getAbsMonthDay(Date(), -32), std::invalid_argument);
}

TEST_F(RecurrenceRules, open_their_windows_by_the_named_zone_wherever_the_device_is) {
    constexpr struct {
        const char *occurrence, *zone, *duration, *opens, *closes;
    } CASES[] = {
        {"2020/06/01 10:00:00", "America/Los_Angeles", "1:00:00", "2020/06/01 17:00:00",
         "2020/06/01 18:00:00"},
        {"2020/01/10 10:00:00", "America/Los_Angeles", "1:1:1:0:1:1", "2020/01/10 18:00:00",
         "2021/02/11 18:01:01"},
        {"2020/01/10 10:00:00", "Asia/Kathmandu", "", "2020/01/10 04:15:00", "2020/01/10 04:15:00"},
        {"2020/06/01 10:00:00", "europe/berlin", "90", "2020/06/01 10:00:00", "2020/06/01 10:01:30"}};
    // Running every row under two unlike device zones shows that the device's own offset cancels
    // out.
    for (const DeviceZone::Rule& device :
         {newYork(), DeviceZone::Rule([](rt::Milliseconds) { return 330; })}) {
        const DeviceZone zone(device);
        for (const auto& row : CASES) {
            // These texts are parsed inside the loop because local() depends on the zone created
            // just above. The date in 2010 is long over, so a window must also be found for a
            // later entry of the list.
            const std::array dates{local("2010/01/01 00:00:00"), local(row.occurrence)};
            const auto isOpen = [&](const char* moment, int later) {
                return Recurrence::inRecurrence(Date(utc(moment).instant() + later), dates, row.zone,
                                                Duration(row.duration));
            };
            // Both ends belong to the window; one millisecond before or after it is closed.
            EXPECT_TRUE(isOpen(row.opens, 0) && isOpen(row.closes, 0)) << row.opens;
            EXPECT_FALSE(isOpen(row.opens, -1) || isOpen(row.closes, 1)) << row.opens;
        }
    }
}

TEST_F(RecurrenceRules, take_summer_time_from_the_united_states_for_every_zone) {
    // In 2021 the United States had summer time from March 14 to November 7. Berlin therefore
    // switches between March 13 and 20, Tokyo counts as summer on November 6, and Sydney does not
    // in December.
    const std::tuple<const char*, const char*, bool> cases[] = {
        {"2020/03/08 08:59:00", "America/Los_Angeles", false},
        {"2020/03/08 09:00:00", "America/Los_Angeles", true},
        {"2020/11/01 09:59:00", "America/Los_Angeles", true},
        {"2020/11/01 10:00:00", "America/Los_Angeles", false},
        {"2021/03/13 12:00:00", "Europe/Berlin", false},
        {"2021/03/20 12:00:00", "Europe/Berlin", true},
        {"2021/11/06 12:00:00", "Asia/Tokyo", true},
        {"2021/12/15 12:00:00", "Australia/Sydney", false}};
    for (const auto& [moment, zone, isSummer] : cases)
        EXPECT_EQ(TimeZoneUtils::isObservingDTS(utc(moment), zone), isSummer) << moment;

    const DeviceZone skipsTwoOClock(newYork());
    // The device zone takes part in finding the change. In the table above Los Angeles is in
    // summer time from 09:00 UTC on this day, but on a device that skips two o'clock itself it is
    // not yet so at 09:59.
    EXPECT_FALSE(TimeZoneUtils::isObservingDTS(utc("2020/03/08 09:59:00"), "America/Los_Angeles"));

    // Groups the zones by how far summer time moves them, in hours. Exact keys work here because
    // 0, 0.5, 1 and 2 have exact binary forms. The counts add up to 590 zones, so adding, removing
    // or regrouping an entry of the table means changing these numbers too.
    std::map<double, int> zonesByShift;
    for (const auto& [name, zone] : TimeZoneUtils::timeZones())
        ++zonesByShift[zone.UTCDSTOffset - zone.UTCOffset];
    EXPECT_EQ(zonesByShift, (std::map<double, int>{{0, 373}, {0.5, 2}, {1, 214}, {2, 1}}));
}
