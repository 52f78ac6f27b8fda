/*
 * Tests a set of small helpers that do not depend on each other: text templates, weighted choice
 * and grid arithmetic, list and object comparison, CSV output, flag sets, a linked list and a
 * check of file ownership. Many of the expected results look odd at first sight, and the cases are
 * there to hold exactly those habits in place.
 */
#include "data/BitFlag.h"
#include "data/LinkedList.h"
#include "data/MathUtil.h"
#include "data/ObjectUtil.h"
#include "data/OrderedMap.h"
#include "data/OwnFiles.h"
#include "data/StringUtil.h"
#include "data/formats/CSVUtil.h"
#include "data/formats/Json.h"

#include <gmock/gmock.h>
#include <unistd.h>

using namespace rt;

// A placeholder stays as it is when its argument is missing or is an absent value. The backslash
// and n in the template are two characters that turn into a line break.
TEST(StringUtil, fills_placeholders_and_takes_what_it_inserts_literally) {
    EXPECT_EQ(StringUtil::replace("%v0 of %V1\\n%v0 %v2 %v", 3, 5.5), "3 of 5.5\n3 %v2 %v");
    EXPECT_EQ(StringUtil::replace("%v0 %v1", Value(), "x"), "%v0 x");
    // The inserted "%v1" is not filled in again, as it would be if the arguments were replaced one
    // after the other.
    EXPECT_EQ(StringUtil::replace("%v0 sent %v1", "%v1", 2), "%v1 sent 2");
}

TEST(StringUtil, folds_only_the_listed_letters) {
    EXPECT_EQ(StringUtil::cleanSpecialChars("Łódź ñń Straße Œ Ę Ж"), "Lodz nn Strasse Oe Ę Ж");
}

TEST(MathUtil, the_roulette_follows_the_weights_and_never_picks_a_weightless_entry) {
    Random random(1);
    const OrderedMap<double> weights{{"none", 0}, {"one", 1}, {"negative", -4}, {"three", 3}};
    std::map<std::string, int> picks;
    for (int i = 0; i < 4000; ++i) ++picks[*MathUtil::rouletteSelect(random, weights)];

    // Counted before picks["three"] below, because that lookup would insert a missing entry.
    EXPECT_EQ(picks.size(), 2u);
    // The weights that count are 1 and 3, so "three" should get 3/4 of 4000 picks.
    EXPECT_NEAR(picks["three"], 3000, 100);
    EXPECT_FALSE(MathUtil::rouletteSelectFromArray(random, std::array{0, 0}));
}

TEST(MathUtil, steps_pairs_and_rounds) {
    using namespace MathUtil;
    // The longer distance decides: 2 to the left and 5 down gives a step down. Equal distances, as
    // in the next line, give a diagonal step.
    EXPECT_EQ(gridUnitVector(0, 0, -2, 5), (GridStep{0, 1}));
    EXPECT_EQ(gridUnitVector(4, 4, 1, 1), (GridStep{-1, -1}));
    EXPECT_EQ(gridUnitVector(2, 2, 2, 2), GridStep{});
    // (1 + 2) * (1 + 2 + 1) / 2 + 2 = 8.
    EXPECT_EQ(cantorPairing(1, 2), 8u);
    EXPECT_EQ(roundDecimal(-2.5, 0), -2);
    // The second argument bounds the search for a root: 10 is out of reach by default but found
    // with 11.
    EXPECT_TRUE(isPerfectSquare(81) && !isPerfectSquare(100) && isPerfectSquare(100, 11) &&
                !isPerfectSquare(0));
    // Goes well past a full turn in both directions, so the wrapping of the angle is tested as
    // well.
    for (double x = -9; x < 9; x += 0.1) {
        EXPECT_NEAR(sineFast(x), std::sin(x), 0.0012);
        EXPECT_NEAR(cosineFast(x), std::cos(x), 0.0012);
    }
}

// The first list gives 3, 2, 1; the second then gives 4 and a 3 that is already there.
TEST(ObjectUtil, two_lists_merge_each_from_its_end) {
    EXPECT_THAT(ObjectUtil::concatArrayWithoutDuplicate<int>({1, 2, 3}, {3, 4}),
                testing::ElementsAre(3, 2, 1, 4));
}

TEST(ObjectUtil, documents_are_equal_when_their_leaves_loosely_are) {
    const std::tuple<const char*, const char*, bool> cases[] = {
        {R"({"a": 1, "b": [{"c": 2}]})", R"({"b": [{"c": "2"}], "a": "1"})", true},
        {R"({"b": [{"c": 2}]})", R"({"b": [{"c": 3}]})", false},
        {R"({"a": 1})", R"({"b": 1})", false},
        {R"({"a": 1})", R"({"a": 1, "b": 1})", false},
        {"null", R"("")", true},
        {"null", "{}", false}};
    for (const auto& [a, b, equal] : cases)
        EXPECT_EQ(ObjectUtil::equalObject(parseJson(a), parseJson(b)), equal) << a << " and " << b;
}

struct Stall {
    // The attribute keeps the compiler from inlining or cloning the function, so it has a stack
    // frame of its own to be found.
    [[gnu::noipa]] static std::string whoCalls(int index) {
        return ObjectUtil::getCallee(index).value_or("");
    }
};

TEST(ObjectUtil, names_a_function_on_the_call_stack) {
    // Index 2 is the function that asks and 3 is its caller. An index beyond the stack yields
    // nothing, here turned into an empty text.
    EXPECT_THAT(Stall::whoCalls(2), testing::StartsWith("Stall::whoCalls"));
    EXPECT_THAT(Stall::whoCalls(3), testing::EndsWith("call_stack_Test::TestBody()"));
    EXPECT_EQ(Stall::whoCalls(1000), "");
}

TEST(CSVUtil, nested_data_starts_new_lines) {
    EXPECT_EQ(CSVUtil::convertObject(parseJson(R"({"k": [1, 2], "o": {"a": true}})")),
              "k,1\n2\n\no,\na,true\n\n");
}

TEST(BitFlag, a_bound_set_keeps_only_the_flags_of_its_class) {
    static constexpr BitFlag::Flags SOME[] = {1, 2, 6, 0x80000000}, WITH_ALL[] = {1, BitFlag::MAX_UINT};
    BitFlag flags(SOME);
    // Of 18, which is 16 + 2, only the 2 is in the class, and 4 is dropped because it is just a
    // part of the flag 6. The toggle then removes the high bit and adds 1, leaving 1 and 2, which
    // is 11 in binary.
    flags.addFlags(18, 4, 0x80000000);
    flags.toggleFlag(0x80000001);
    EXPECT_EQ(flags.toString(), "[BitFlag flags:11]");
    // Asking for no flags at all is true for "all of them" and false for "any of them". The 16
    // lies outside the class and does not spoil the answer.
    EXPECT_TRUE(flags.hasFlags() && flags.hasFlags(1, 2, 16) && !flags.hasAnyFlags());

    flags.setFlagClass(WITH_ALL);
    flags.addFlag(1);
    EXPECT_FALSE(flags.hasFlag(2));
    flags.addFlag(3);
    EXPECT_TRUE(flags.hasFlag(0x80000000));
}

TEST(LinkedList, is_cut_searched_and_written_like_a_list) {
    LinkedList list{10, 20, 30, 20};
    // The search starts at index 2 and compares loosely, so the text "20" finds the number at
    // index 3.
    EXPECT_EQ(list.indexOf("20", 2), 3);
    EXPECT_EQ(list.lastIndexOf(20, 2), 1);
    EXPECT_EQ(list.lastIndexOf(10, -1), -1);
    // A negative start counts as 0 here, not from the end. LinkedList(1) is a list with one absent
    // entry, which join writes as "undefined".
    EXPECT_EQ(list.slice(-1, 2).concat(LinkedList(1)).join(), "10,20,undefined");
    EXPECT_EQ(list.splice(1, 2, {15}).join(), "20,30");
    EXPECT_EQ(list.join(" "), "10 15 20");

    LinkedList history;
    EXPECT_TRUE(history.pop().isAbsent());
    for (const char* id : {"p1", "p2", "p3"}) history.unshift(Value::object({{"popupId", id}, {"level", 4}}));
    // unshift adds at the front, so the oldest entry, p1, is the one that pop takes from the end.
    history.pop();
    EXPECT_EQ(history.objsToString(), "[popupId=p3, level=4], [popupId=p2, level=4]");
}

TEST(OwnFiles, that_are_another_users_are_refused_with_his_name_and_roots_if_they_are_closed) {
    const auto ask = [](const char* path) {
        // Root would own "/" and see no refusal, so the process first becomes another user. It
        // cannot go back, which is fine in the child process that EXPECT_EXIT starts. Code 2 keeps
        // a failed switch apart from both expected results.
        if (geteuid() == 0 && setuid(1) != 0) std::exit(2);
        try {
            requireOwnFiles({"/nowhere", path});
            std::exit(0);
        } catch (const std::runtime_error& refusal) {
            std::fputs(refusal.what(), stderr);
            std::exit(1);
        }
    };
    EXPECT_EXIT(ask("/"), testing::ExitedWithCode(1), "/ belongs to ");
    EXPECT_EXIT(ask("/dev/null"), testing::ExitedWithCode(0), "");
}
