/*
 * Checks the expression engine from source text to final value. The two large tables go through
 * run, which parses a source, loads it into a new Engine, evaluates it on fixed data under a fixed
 * clock and returns either the value or the error as text, so that pairs of strings can describe
 * both outcomes. The first table is evaluated leniently and the second strictly, and some sources
 * stand in both to show the difference. The other tests look at the parsed program itself, at week
 * numbers under other clocks, and at the truth of a whole expression.
 */
#include "data/formats/Json.h"
#include "services/gs/expr/Coercions.h"
#include "services/gs/expr/EngineParser.h"
#include "services/gs/expr/ExpressionEvaluator.h"
#include "support/Ground.h"

#include <gmock/gmock.h>

using namespace game::gs;

namespace {

using Cases = std::initializer_list<std::pair<std::string, const char*>>;

// Returns the result or the error as a text. The clock shows 10:30 on Friday 1 March 2024, two hours east of
// UTC.
std::string run(std::string_view source, bool strict = false) {
    const rt::TimeSource clock(1'709'281'800'000, 120);
    try {
        // A new engine for each source keeps one evaluation from affecting the next. The program
        // has to be loaded before it is evaluated, and parsing stands inside the try block so that
        // syntax errors become text as well.
        Engine engine(clock);
        engine.load(EngineParser::parse(source));
        return Coercions::toText(engine.evaluate(
            rt::parseJson(
                R"({"a": {"b": 4, "n": null}, "xs": [1, 2, 3], "none": [], "x": "global", "map": {"p": 8, "q": 2}})"),
            rt::parseJson(R"({"x": "local"})"), strict));
    } catch (const ExpressionError& error) {
        // The size of the literal counts its closing null character, so 18 characters go: the 17
        // of the prefix and the space after it. A message shorter than that would make substr
        // throw.
        return std::string(error.what()).substr(std::size("Expression error:"));
    }
}

TEST(Expressions, compile_to_the_bytes_that_the_machine_expects) {
    const Program program = EngineParser::parse("a.b + 1");
    // The comparison covers the length and order of the whole program, so a change to the layout
    // or to the instruction chosen for any part of this source shows up here.
    EXPECT_THAT(program.bytes,
                testing::ElementsAreArray<int>({0,    0, 0, 1, 0, 0,    0, 25, 0x21, 0, 0, 0, 0,
                                                0x1b, 0, 0, 0, 1, 0x1c, 0, 0,  0,    0, 1, 0, 0,
                                                0,    0, 2, 0, 1, 0x61, 0, 1,  0x62, 0, 0, 0, 1}));
    // Three literals leave two constants, so a literal can share an entry with another one. The
    // three names a, b and c are not counted among them.
    EXPECT_EQ(EngineParser::parse(R"(a == "5" && b == 5 && c == 5.0)").constants.size(), 2);
}

TEST(Expressions, give_their_values) {
    // Whole numbers wrap at 32 bits: 2147483647 + 1 turns negative, while 2147483648 is already
    // too large for that and simply grows. Powers group from the right, so 2 ** 3 ** 2 is 2 ** 9 =
    // 512. Equality depends on the order of its sides, as "5" == 5 and 5 == "5" show. Days and
    // months count from zero: 1 March 2024 follows 31 + 29 days, hence day 60, and month 650 of
    // the epoch is 54 * 12 + 2.
    for (const auto& [source, result] : Cases{{"a.b - 1", "3"},
                                              {"7 / 2", "3.5"},
                                              {"7 % 0", "0"},
                                              {"7.5 % 0", "NaN"},
                                              {"2147483647 + 1", "-2147483648"},
                                              {"2147483648 + 1", "2147483649"},
                                              {"-2147483648 % -1", "0"},
                                              {"2 ** 3 ** 2", "512"},
                                              {"2 ** -1", "0"},
                                              {"-0x10 + 1f", "-15"},
                                              {"null + 1", "1"},
                                              {"1 + null", "1"},
                                              {"true + 1", "true1"},
                                              {R"(1 + "a")", "null"},
                                              {R"(xs + "x")", "1,2,3x"},
                                              {"0 == null", "true"},
                                              {"null == 0", "false"},
                                              {R"("5" == 5)", "true"},
                                              {R"(5 == "5")", "false"},
                                              {"xs == xs", "true"},
                                              {"none == none", "true"},
                                              {"none == xs", "false"},
                                              {"!1 == 2", "true"},
                                              {R"("No" ? 1 : "0" ? 2 : 3)", "2"},
                                              {"x + ::x", "localglobal"},
                                              {"xs.length", "3"},
                                              {"xs[3]", "null"},
                                              {R"(a["b"])", "4"},
                                              {"no.such.thing", "null"},
                                              {"for y in xs : y * 2", "2,4,6"},
                                              {"for y in null : y", "null"},
                                              {"defined(a.n)", "true"},
                                              {"defined(a.c)", "false"},
                                              {"defined(xs[sum(for y in xs : y.z)]) + a.c", "false"},
                                              {R"(len("a\u00e9"))", "2"},
                                              {"len()", "0"},
                                              {"len(xs, a)", "3"},
                                              {"avg(xs)", "2"},
                                              {"diff(xs)", "-4"},
                                              {"quotient(map)", "4"},
                                              {"prod(none)", "1"},
                                              {"prod(xs) - max(xs) + min(xs)", "4"},
                                              {"and(xs)", "true"},
                                              {"-a.b", "-4"},
                                              {"+a.b < 4", "false"},
                                              {"- -a.b <= 4", "true"},
                                              {"sum(null)", "null"},
                                              {"and(none)", "false"},
                                              {"or(xs)", "true"},
                                              {R"(dayOf("year"))", "60"},
                                              {R"(weekOf("year"))", "7"},
                                              {R"(weekOf("month"))", "-1"},
                                              {R"(hourOf("month"))", "10.5"},
                                              {R"(dayOf("week"))", "5"},
                                              {R"(monthOf("year"))", "2"},
                                              {R"(monthOf("epoch"))", "650"},
                                              {"now() - nowUTC()", "7200000"},
                                              {"timeOfDayUTC() / 3600000", "8.5"}})
        EXPECT_EQ(run(source), result) << source;
}

TEST(Expressions, count_a_months_weeks_from_its_first_sunday) {
    // 1 September 2024 was a Sunday, so week 0 begins with the month and day 8 opens week 1. In
    // the table above, 1 March comes before the first Sunday, the 3rd, and therefore lies in week
    // -1.
    constexpr rt::Milliseconds DAY = 86'400'000, SUNDAY_THE_FIRST = 1'725'148'800'000;
    for (const auto& [day, week] : {std::pair{1, 0}, {7, 0}, {8, 1}}) {
        const rt::TimeSource clock(SUNDAY_THE_FIRST + (day - 1) * DAY, 0);
        Engine engine(clock);
        engine.load(EngineParser::parse(R"(weekOf("month"))"));
        EXPECT_EQ(engine.evaluate({}), week) << day;
    }
}

TEST(Expressions, name_what_is_wrong_with_them) {
    // Strict evaluation reports what the lenient one turns into null, such as a.c or 1 + "a". The
    // source a-1 fails because -1 is read as one integer, which leaves two operands side by side;
    // subtraction needs the space, as in a.b - 1. The loop over x fails because the local data
    // already holds that name. The long sources must end in an error instead of exhausting the
    // stack.
    for (const auto& [source, error] : Cases{{"", "Stack underflow!"},
                                             {"1 +", "Stack underflow!"},
                                             {"a-1", "token=integer"},
                                             {"x ", "Unexpected  "},
                                             {"0x", "Cannot parse hex: 0x"},
                                             {"1e+", "Cannot parse float: 1e+"},
                                             {R"("abc)", "Unexpected end of string"},
                                             {"(1", "Unexpected end (expected ))"},
                                             {"for y of xs : y", "Unexpected identifier (expected 'in')"},
                                             {"for x in xs : x", "For: Name x already exists"},
                                             {"foo(1)", "Undefined function foo"},
                                             {R"(1 + "a")", "Cannot do 1 + a"},
                                             {"a.c", "Property c not found"},
                                             {"-xs", "Cannot negate 1,2,3"},
                                             {"~1", "Bitwise-not not implemented yet"},
                                             {"len(a, a)", "Wrong # arguments to len: 2"},
                                             {R"(weekOf("day"))", "Unable to evaluate 'week' of 'day'!"},
                                             {std::string(5000, '('), "Nested too deeply"},
                                             {std::string(5000, '!'), "Nested too deeply"}})
        EXPECT_EQ(run(source, true), error) << source.substr(0, 40);

    // Builds 26 loops inside each other, with A innermost. Each runs over three items, so the body
    // would be evaluated 3^26 times, about 2.5 trillion. Every loop needs its own letter, since a
    // name that already exists is an error.
    std::string loops = "1";
    for (char name = 'A'; name <= 'Z'; ++name)
        loops = std::string("(for ").append(1, name).append(" in xs : ").append(loops).append(")");
    // This run is lenient, so the limit on work is reported even where other errors would give
    // null.
    EXPECT_EQ(run(loops), "It takes too long");
}

TEST(Expressions, a_whole_one_has_a_truth_of_its_own_and_never_fails) {
    const test::Ground ground;
    // The rules differ from those of a condition inside an expression: there "0" counts as true,
    // as the ternary in the table of values shows, but as a whole result it is false.
    for (const char* source : {R"("")", R"("NO")", "0 / 0"})
        EXPECT_TRUE(ExpressionEvaluator(source).evaluateBoolean({})) << source;
    // Sources that cannot be parsed, such as "1 +", give false here instead of throwing.
    for (const char* source : {R"("0")", "undefined", "1 +", "$"})
        EXPECT_FALSE(ExpressionEvaluator(source).evaluateBoolean({})) << source;
}

}  // namespace
