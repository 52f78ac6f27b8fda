/*
 * Evaluates condition strings against one fixed player state and compares the results with tables.
 * DefaultEvaluator reduces a condition to yes or no, while ExpressionParser gives the value as
 * text, which shows more of the arithmetic, paths and loops. Failures count as results too: the
 * first route answers false, and valueOf() turns the second's APIError into its message. Each
 * evaluation builds a fresh state, so the cases do not depend on their order.
 */
#include "data/formats/Json.h"
#include "services/gs/core/APIError.h"
#include "services/gs/eval/Evaluator.h"
#include "services/gs/eval/Parsers.h"

#include <gmock/gmock.h>

using namespace game::gs::eval;
using rt::Value;

namespace {

// "total" and "twin" have equal content but are separate objects, which tells identity from
// equality. "echo", "twice" and "loops" hold text that refers back to itself, for the test of
// endless expansion.
Value player() {
    return rt::parseJson(R"({"total": {"77": 2, "80": 5}, "twin": {"77": 2, "80": 5}, "currentTime": 500,
        "flag": true, "list": [1, 2, 3], "empty": [], "alsoEmpty": [], "zero": [0], "none": null, "id": 77, "blank": "",
        "name": "Zoë🍒", "cherry": "🍒", "wide": "Ａ", "grid": [[1, 2], [3, 4]],
        "echo": "[echo]", "twice": "[twice][twice]", "loops": ["$1for each (loops, +, {value})$1"]})");
}

std::string valueOf(const std::string& condition) {
    try {
        return ExpressionParser(condition, player()).parse();
    } catch (const game::APIError& error) {
        return error.what();
    }
}

}  // namespace

TEST(Conditions, hold_or_do_not) {
    // Two texts compare as text, so "10" comes before "9", but a number on either side makes the
    // comparison numeric. The cherry sorts before the wide A only by UTF-16 units (D83C against
    // FF21); by code points it would come after. && binds tighter than ||: read from left to
    // right, the condition with both would be false.
    for (const char* condition : {"total.77 < 3",
                                  "[total.77] == 2 && currentTime >= 500",
                                  "2 + 3 * 4 == 14",
                                  "(2 + 3) * 4 == 20",
                                  "[flag] == true",
                                  "flag == 1",
                                  "flag && list.length > 2",
                                  "true || false && false",
                                  "total",
                                  "name",
                                  ".5",
                                  R"("abc" == "abc")",
                                  R"("10" < "9")",
                                  R"("10" > 9)",
                                  R"("ab" < "abc")",
                                  R"("2.0" == 2)",
                                  "cherry < wide",
                                  "none == total.78",
                                  "none <= 0",
                                  "total.78 != 1",
                                  "total == total",
                                  "zero == 0",
                                  R"(zero == "0")"})
        EXPECT_TRUE(DefaultEvaluator(condition, player()).evaluateBoolean()) << condition;
    // A missing value is neither below 3 nor at least 3, so negating a comparison does not give
    // its opposite. Operators need exactly one space on each side, as "1<2" and "1  < 2" show. A
    // path that cannot be read makes the whole condition false, even behind "true ||".
    for (const char* condition : {"total.78 < 3",
                                  "total.78 >= 3",
                                  "total.78",
                                  "nothing.deeper.path",
                                  "5-3 == 2",
                                  "flag == true",
                                  "-1",
                                  "empty.length",
                                  "empty",
                                  "zero",
                                  "blank",
                                  "none",
                                  "",
                                  "none == 0",
                                  "none == null",
                                  "total == twin",
                                  "empty == alsoEmpty",
                                  "1<2",
                                  "1  < 2",
                                  "0 / 0",
                                  "true || none.a",
                                  "flag && 0",
                                  R"("2.0" == "2")",
                                  "id > 77",
                                  "id < 77"})
        EXPECT_FALSE(DefaultEvaluator(condition, player()).evaluateBoolean()) << condition;
}

TEST(Conditions, are_rewritten_to_a_value_or_fail) {
    // "total.[id]" becomes total.77, which is 2, and list.2 is 3, hence 5. The name has length 5
    // because the cherry counts as two UTF-16 units. Among the loops, value * index gives 0 + 2 +
    // 6 = 8, key - value gives 75 + 75 = 150, and the grid gives (1 + 2) * (3 + 4) = 21. In the
    // product, 3 * (1 - 2 - 3) = -12, and marker $1 must not be taken for the start of $12.
    const std::pair<const char*, const char*> cases[] = {
        {"10 - 2 - 3", "5"},
        {"8 / 4 * -2 + ((1))", "-3"},
        {R"("1" + flag)", "2"},
        {"total.[id] + list.[total.[id]]", "5"},
        {"[total]", "undefined"},
        {"total.length.more", "2"},
        {"name.length", "5"},
        {"list.01", "undefined"},
        {"list", "1,2,3"},
        {"name.first", "Cannot read 'first' at path name.first"},
        {"$1for each (list, +, {value * index})$1", "8"},
        {"$1for each (list, &&, {value > 1})$1", "false"},
        {"$1for each (total, +, {key - value})$1", "150"},
        {"$1for each (grid, *, {$2for each (value, +, {value})$2})$1", "21"},
        {"$1for each (list, +, {1})$1 * $12for each (list, -, {value})$12", "-12"},
        {"$1for each (empty, +, {value})$1", "undefined"},
        {"$1for each (list, +, {value})$2", "undefined"},
        {"$1for each (none, +, {value})$1", "Missing iteratable object at path none"},
        {"$1for each (name, +, {value})$1", "Object at path name is not iterable"}};
    for (const auto& [condition, value] : cases) EXPECT_EQ(valueOf(condition), value) << condition;
}

TEST(Conditions, end_whatever_a_player_has_typed) {
    std::string nested = "1";
    // Each level runs its body for three items, so thirty levels would need 3^30 steps, about 2 *
    // 10^14. The differing markers pair each loop with its own end.
    for (int marker = 0; marker < 30; ++marker)
        nested = game::gs::sprintf("$%sfor each (list, +, {%s})$%s", marker, nested, marker);
    // "[echo]" expands to itself, "[twice]" doubles with each pass, and the text in "loops" starts
    // its own loop again. The 70,000 parentheses test depth instead. Each must end in an error,
    // not in a hang or a stack overflow.
    for (const std::string& condition :
         {std::string("[echo]"), std::string("[twice]"), nested,
          std::string("$1for each (loops, +, {value})$1"), std::string(70'000, '(')})
        EXPECT_THAT(valueOf(condition), testing::StartsWith("The condition ")) << condition.substr(0, 40);
}
