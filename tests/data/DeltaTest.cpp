/*
 * Checks two ways to describe how one document turns into another: a delta, which is a list of
 * paths with their new values, and an overlay, which is an object shaped like the document itself.
 * Fixed examples pin down the notation of each, and random trees then show that making a
 * description and applying it leads back to the target. The path functions tested in between read
 * the same dotted and bracketed paths as the deltas.
 */
#include "data/DataUtils.h"
#include "data/OverlayUtils.h"
#include "data/Random.h"
#include "data/formats/Json.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace rt;
using namespace rt::DataUtils;

namespace {

// Kinds 0 and 1 are leaves, 2 is a list, and 3 and 4 are both objects, which makes objects the
// likelier container. At depth 0 the draw is limited to leaves, but a tree that must be an object
// still gets one level of them.
Value randomTree(Random& random, int depth, bool mustBeObject = false) {
    // Most of these keys contain signs that mean something in a path or an overlay, so they come
    // through unharmed only if they are escaped.
    constexpr const char* KEYS[] = {"a", "b", "c.d", "e[0]", "", "-x", "=y", "+"};
    const int kind = mustBeObject ? 3 : random.below(depth > 0 ? 5 : 2);
    if (kind < 2)
        return kind == 0 ? Value(random.below(2)) : random.chance(0.5) ? Value("text") : Value(nullptr);
    Value tree = kind == 2 ? Value::array() : Value::object();
    // An object can end up with fewer members than were drawn, since a key may be picked twice.
    for (int count = random.below(6); count > 0; --count)
        kind == 2 ? tree.add(randomTree(random, depth - 1))
                  : tree.set(random.pick(KEYS), randomTree(random, depth - 1));
    return tree;
}

}  // namespace

// An entry with a value sets its path, and an entry without one removes it. When both members of
// "c" change, "c" is given whole; when its "l" stays the same, the other changes are listed one by
// one. Dots and brackets inside a key get a backslash.
TEST(Delta, says_only_what_changed) {
    const char* cases[][3] = {
        {R"({"a": 1, "b": 2, "c": {"x": 1, "y": 2}})", R"({"a": 1, "b": 3, "c": {"x": 5, "y": 6}, "d": [1]})",
         R"([["b", 3], ["c", {"x": 5, "y": 6}], ["d", [1]]])"},
        {R"({"c": {"x": 1}})", R"({"c": {"x": 5}})", R"([["c.x", 5]])"},
        {R"({"c": {"x": 1, "l": []}})", R"({"c": {"l": [], "y": 2}})", R"([["c.x"], ["c.y", 2]])"},
        {R"({"l": [1, 2, 3]})", R"({"l": [1, 5]})", R"([["l[1]", 5], ["l[2]"]])"},
        {"{}", R"({"a.b[": null})", R"([["a\\.b\\[", null]])"}};
    for (const auto& [before, after, delta] : cases)
        EXPECT_EQ(getDelta(parseJson(before), parseJson(after)), parseJson(delta));
    // A number that becomes NaN yields no entry, although it differs from the 1 before it.
    EXPECT_TRUE(getDelta(parseJson(R"({"n": 1})"), Value::object({{"n", std::nan("")}})).empty());
}

// Removing l[3] from a list of one pads it with nulls to length 3, and removing l[0] empties it. A
// number in the way, such as the 5 in "a", gives place to the container that the path needs. "<<"
// appends, and a path that begins with a bracket starts below the empty key.
TEST(Delta, makes_the_containers_that_it_needs) {
    const char* cases[][3] = {
        {R"({"l": [7]})", R"([["l[3]"]])", R"({"l": [7, null, null]})"},
        {R"({"l": [7]})", R"([["l[0]"]])", R"({"l": []})"},
        {R"({"a": 5})", R"([["a.b[2]", "x"]])", R"({"a": {"b": [null, null, "x"]}})"},
        {"{}", R"([["a.b.c"]])", R"({"a": {"b": {}}})"},
        {R"({"l": [1], "m": 5})", R"([["l<<", 4], ["m<<", 4]])", R"({"l": [1, 4], "m": [4]})"},
        {"{}", R"([["[0][1.k", 1]])", R"({"": [[null, {"k": 1}]]})"}};
    for (const auto& [before, delta, after] : cases)
        EXPECT_EQ(applyDelta(parseJson(before), parseJson(delta)), parseJson(after));
}

// The two large indices would need enormous lists, and the second does not even fit in 32 bits.
// The 200 dots would nest an object for every empty key between them.
TEST(Delta, that_is_malformed_or_greedy_is_refused) {
    for (const std::string& path : std::vector<std::string>{"a[]", "a[x]", "a[1]x", "a[4000000000]",
                                                            "a[99999999999]", std::string(200, '.')})
        EXPECT_THROW(applyDelta(Value::object(), Value::array({Value::array({path, 1})})), DataError) << path;
    EXPECT_THROW(applyDelta(Value::object(), parseJson("[7]")), DataError);
    EXPECT_THROW(applyDelta(Value::array(), nullptr), DataError);
}

TEST(Delta, takes_out_some_members_but_no_crowd_one_by_one) {
    Value crowd = Value::object(), everybody = Value::array();
    for (int i = 0; i < 20'000; ++i) {
        crowd.set(std::to_string(i), i);
        everybody.add(Value::array({std::to_string(i)}));
    }
    EXPECT_THROW(applyDelta(crowd, everybody), DataError);
    everybody.truncate(100);
    // 20,000 members less 100 leaves 19,900, which also shows that the refused delta took nothing
    // out of the crowd.
    EXPECT_EQ(applyDelta(crowd, everybody).size(), 19'900u);
}

TEST(Delta, and_overlay_lead_from_any_document_to_any_other) {
    Random random(1);
    for (int round = 0; round < 1000; ++round) {
        const Value from = randomTree(random, 3, true);
        // The target grows out of the source, so the two share parts and the descriptions have
        // something to leave out. Its depth cycles through 0 to 3.
        const Value to = mergeData(from, randomTree(random, round % 4, true));
        // Going both ways turns each added member into a removed one.
        for (const auto& [a, b] : {std::pair{from, to}, {to, from}}) {
            ASSERT_EQ(applyDelta(a, getDelta(a, b)), b) << a;
            ASSERT_EQ(OverlayUtils::apply(a, OverlayUtils::constructOverlay(a, b)), b) << a;
        }
    }
}

TEST(Paths, find_and_set_but_create_nothing) {
    Value tree = parseJson(R"({"a": {"l": [1, null]}})");
    EXPECT_TRUE(hasProperty(tree, "a.l[1]"));
    // An index past the end, a broken path and a member of another kind all count as absent,
    // whereas the null at l[1] above counts as present.
    EXPECT_FALSE(hasProperty(tree, "a.l[2]") || hasProperty(tree, "a.l[") ||
                 hasProperty(tree, "a", Value::Kind::Array));
    setProperty(tree, "a.l[0]", 5);
    // There is no "b", so this changes nothing.
    setProperty(tree, "b.c", 5);
    EXPECT_EQ(tree, parseJson(R"({"a": {"l": [5, null]}})"));
    EXPECT_EQ(findPath(tree, 5), "a.l[0]");
}

// The cost is negative where the overlay is shorter: the first one takes 13 characters instead of
// 25, hence -12. Appending to the list of three would take nine characters, {"+":[4]}, just as
// many as the new list, so the list is written whole; with five entries the nested form saves
// four. "=" replaces a member instead of merging into it, and "-" lists the removed ones.
TEST(Overlay, nests_only_where_that_is_shorter) {
    const struct {
        const char *from, *to, *overlay;
        int cost;
    } cases[] = {{R"({"a": 1, "b": {"x": 1, "y": 2}})", R"({"a": 1, "b": {"x": 1, "y": 3}})",
                  R"({"b": {"y": 3}})", -12},
                 {R"({"b": {"x": 1}})", R"({"b": {"x": 2}})", R"({"=b": {"x": 2}})", 0},
                 {R"({"a": 1, "b": 2})", R"({"a": 1})", R"({"-": ["b"]})", 2},
                 {R"({"l": [1, 2, 3]})", R"({"l": [1, 2, 3, 4]})", R"({"l": [1, 2, 3, 4]})", 0},
                 {R"({"l": [1, 2, 3, 4, 5]})", R"({"l": [1, 2, 3, 4, 5, 6]})", R"({"l": {"+": [6]}})", -4}};
    for (const auto& [from, to, overlay, cost] : cases) {
        EXPECT_EQ(OverlayUtils::constructOverlay(parseJson(from), parseJson(to)), parseJson(overlay));
        EXPECT_EQ(OverlayUtils::getOverlayCost(parseJson(from), parseJson(to)), cost) << overlay;
    }
    // Overlay parts that do not fit the base are passed over without an error: an object for a
    // number, a huge index, a negative length and a key that is no index.
    const Value base = parseJson(R"({"n": 1, "l": [1]})");
    EXPECT_EQ(
        OverlayUtils::apply(base, parseJson(R"({"n": {"x": 1}, "l": {"4000000000": 1, "-": -1, "z": 1}})")),
        base);
}
