/*
 * Covers the dynamic value that the documents are made of: copies that do not affect each other,
 * member order and lookup in large objects, and conversion to truth, integer and text. One test
 * measures time instead of results, comparing how long two objects of equal size take to parse.
 * The conversion tables are the reference for how loosely typed data behaves.
 */
#include "data/Name.h"
#include "data/ObjectUtil.h"
#include "data/formats/Json.h"

#include <ctime>
#include <gmock/gmock.h>

using namespace rt;

TEST(Value, writing_to_a_copy_leaves_the_original_alone) {
    const Value original = parseJson(R"({"levels": {"1": {"score": 10}}, "list": [1, 2]})");
    Value copy = original;
    // "self" takes the levels after the score became 20, and the removal below does not reach into
    // it. Setting the name "was" on a list turns the list into an object and drops its entries.
    copy.set({"levels", "1", "score"}, 20).set({"list", "was"}, true).set("self", copy["levels"]);
    copy.remove({"levels", "1"});

    EXPECT_EQ(toJson(original), R"({"levels":{"1":{"score":10}},"list":[1,2]})");
    EXPECT_EQ(toJson(copy), R"({"levels":{},"list":{"was":true},"self":{"1":{"score":20}}})");
}

TEST(Value, a_large_object_keeps_its_order_and_finds_its_members_after_removals) {
    Value object;
    for (int i = 100; i > 0; --i) object.set("a rather long member name " + std::to_string(i), i);
    // Removes the odd numbers up to 95, which is 48 of 100 members; 97 and 99 stay.
    for (int i = 1; i <= 95; i += 2) object.remove("a rather long member name " + std::to_string(i));

    for (int i = 1; i <= 100; ++i)
        EXPECT_EQ(object["a rather long member name " + std::to_string(i)].toInt(), i % 2 && i <= 95 ? 0 : i);
    // The members went in from 100 down to 1, so descending values mean that the order survived
    // the removals.
    EXPECT_TRUE(std::ranges::is_sorted(object.members(), std::greater(),
                                       [](const Value::Member& member) { return member.value.toInt(); }));
}

// Keys that would all collide in a table that used the hash of rt::Name, which an attacker can compute.
TEST(Value, takes_no_longer_for_keys_that_somebody_has_chosen_with_care) {
    constexpr std::uint64_t PLACES = 4096;
    Value chosen = Value::object(), usual = Value::object();
    for (int i = 0; chosen.size() < 2000; ++i) {
        const std::string key = std::to_string(i);
        const std::uint64_t hash = Name::hashOf(key);
        // Folds the hash and keeps the keys that land in place 0. About one number in 4096 does,
        // so the loop tries some eight million to find 2000.
        if ((hash ^ hash >> 32) % PLACES == 0) chosen.set(key, true);
        if (usual.size() < 2000) usual.set(key, true);
    }
    const auto timeToRead = [](const Value& object) {
        const std::string json = toJson(object);
        // Starts at one second of processor time, which is therefore the most this can report.
        std::clock_t least = CLOCKS_PER_SEC;
        for (int i = 0; i < 10; ++i) {  // the fastest run counts: other programs may slow the rest down
            const std::clock_t start = std::clock();
            parseJson(json);
            least = std::min(least, std::clock() - start);
        }
        return double(least);
    };
    // If all 2000 keys shared a place, inserting them would take about two million comparisons.
    // The factor of 10 leaves room for longer keys and uneven timing.
    EXPECT_LT(timeToRead(chosen), 10 * timeToRead(usual));
}

// Integers drop the fraction and wrap at 32 bits: 4294967297 is 2^32 + 1 and gives 1. A text is
// true unless it is empty, even "false", and is a number only as a whole, so "12 hearts" gives 0
// while spaces around 12 do no harm. Large numbers are written out in full until 1e21, where the
// exponent form begins.
TEST(Value, converts_between_all_kinds) {
    const struct {
        const char* json;
        bool truth;
        int integer;
        const char* text;
    } cases[] = {{"null", false, 0, ""},
                 {"true", true, 1, "true"},
                 {"0", false, 0, "0"},
                 {"-12.9", true, -12, "-12.9"},
                 {"7.0", true, 7, "7"},
                 {"4294967297", true, 1, "4294967297"},
                 {"2147483648.5", true, -2147483647 - 1, "2147483648.5"},
                 {"1e21", true, -559939584, "1e+21"},
                 {"-123456789012345683968", true, -792100864, "-123456789012345680000"},
                 {"0.00000012", true, 0, "1.2e-7"},
                 {R"("")", false, 0, ""},
                 {R"("false")", true, 0, "false"},
                 {R"(" 12 ")", true, 12, " 12 "},
                 {R"("12 hearts")", true, 0, "12 hearts"},
                 {R"("0xFF")", true, 255, "0xFF"},
                 {R"([1, "a"])", true, 0, "1,a"}};
    for (const auto& [json, truth, integer, text] : cases) {
        const Value value = parseJson(json);
        EXPECT_EQ(value.toBool(), truth) << json;
        EXPECT_EQ(value.toInt(), integer) << json;
        EXPECT_EQ(value.toString(), text) << json;
    }
}

// Null equals an empty text but not 0, and the order of members does not matter.
TEST(Value, loose_equality_lets_a_number_equal_its_text) {
    const struct {
        const char *a, *b;
        bool equal;
    } cases[] = {{R"({"a": 1, "b": [2]})", R"({"b": ["2"], "a": "1"})", true},
                 {R"({"a": {"b": 1}})", R"({"a": {"b": 2}})", false},
                 {R"({"a": 1})", R"({"b": 1})", false},
                 {R"({"a": null})", R"({"a": 0})", false},
                 {"null", R"("")", true}};
    for (const auto& [a, b, equal] : cases)
        EXPECT_EQ(ObjectUtil::equalObject(parseJson(a), parseJson(b)), equal) << a;
}
