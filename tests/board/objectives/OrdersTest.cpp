/*
 * Plays small boards drawn as text and checks how matches are shared out among orders, how
 * customers come, react and leave, and how progress and the automatic player's weights are worked
 * out. A Counter hooked to the board's bus before the first move records the events, and ordersOf
 * reaches the manager behind the board. The tests under Weights make no move: they lay out a
 * position and ask the calculator for its number. Pictures start with the top row, while y counts
 * from the bottom.
 */
#include "board/objectives/orders/OrderFulfillmentManager.h"
#include "support/TestBoard.h"

#include <set>

namespace test {
namespace {

using namespace game;
using Lines = std::vector<std::string>;

// Writes down the events that the characters on screen react to.
struct Counter : BoardListener {
    explicit Counter(TestBoard& b) { listenTo(b.game().bus()); }
    // Hands over the lines and leaves the list empty, so the next call shows just what happened
    // since this one. The other fields keep adding up.
    Lines news() { return std::exchange(lines, {}); }

    void onCustomerActivated(const Customer& customer) override {
        lines.push_back(std::to_string(customer.number()) + " to slot " + std::to_string(customer.slot()));
    }
    // `moves` is the wait before the serving move: an order filled by the first swap gives 0, one
    // filled by the second gives 1.
    void onCustomerCompleted(int moves, const LevelRequirementDef&) override {
        lines.push_back("served after " + std::to_string(moves));
    }
    void onCustomerReaction(const Customer&, rt::Name trigger) override { reactions.emplace(trigger); }
    void onCollectGoal(const GameObject&, const LevelRequirementDef&) override { ++units; }
    void onPlayFanfare() override { ++fanfares; }

    Lines lines;
    std::multiset<std::string> reactions;
    int units = 0;
    int fanfares = 0;
};

// A cast to a reference throws std::bad_cast if the manager is of another class, so a wrong one
// fails the test there and then.
OrderFulfillmentManager& ordersOf(TestBoard& b) {
    return dynamic_cast<OrderFulfillmentManager&>(b->objectiveManager());
}

// The values are JSON text, hence the quotes inside the strings. Spelling is exact: "Dig" is
// refused although "dig" loads in the next test.
TEST(Modes, an_unknown_one_does_not_load) {
    for (const char* mode : {R"("")", R"("Dig")", R"("unlimited_booster")"})
        EXPECT_THROW(board("r").set("mode", mode).load(), rt::LoadError) << mode;
}

TEST(Modes, each_known_one_has_its_manager) {
    for (const std::string mode :
         {"order_fulfillment", "clear_tiles", "collect_target", "dig", "path", "kitchen_fire", "krzd"}) {
        TestBoard b("r");
        EXPECT_EQ(ordersOf(b.set("mode", '"' + mode + '"')).mode().text(), mode);
    }
}

TEST(Customers, one_who_comes_alone_stands_in_the_middle) {
    TestBoard b("r");
    Counter counter(b);
    b.goal("match_object", 3, "red").start();
    EXPECT_EQ(counter.news(), Lines{"1 to slot 1"});
}

TEST(Customers, three_are_served_at_a_time_and_the_next_takes_the_free_place) {
    TestBoard b("rrgr_bbyb/#########/ppopbbyb_");
    Counter counter(b);
    b.goal("crate", 1)
        .goal("match_object", 3, "red")
        .goal("crate", 1)
        .goal("match_object", 9, "blue")
        .start();
    EXPECT_EQ(counter.news(), (Lines{"1 to slot 0", "2 to slot 1", "3 to slot 2"}));

    // Lines up three blues, which is what the fourth order wants. Its customer has no slot yet, so
    // the match counts for nobody.
    EXPECT_EQ(b.swap(8, 2, Left)->goals[3].current, 0);
    b.swap(3, 2, Left);
    EXPECT_EQ(counter.news(), (Lines{"served after 1", "4 to slot 1"}));
    EXPECT_EQ(b.swap(7, 0, Left)->goals[3].current, 3);
}

TEST(Customers, a_piece_counts_once_and_an_order_for_any_special_piece_comes_last) {
    TestBoard b("-#|#-");
    // The arrow clears its row. Both '-' go to the first order for row_breaker, and the '|' is
    // left for "powerups". If a piece counted for each order it fits, the results would be 3, 2
    // and 2.
    b.goal("powerups", 9).goal("row_breaker", 9).goal("row_breaker", 9).hit(0, 0);
    EXPECT_EQ(b->goals[0].current, 1);
    EXPECT_EQ(b->goals[1].current, 2);
    EXPECT_EQ(b->goals[2].current, 0);
}

TEST(Customers, a_doubled_piece_may_overfill_an_order_which_then_takes_no_more) {
    TestBoard b("rrgr");
    Counter counter(b);
    b.where('2', "match_doubler")
        .tiles("2...")
        .goal("match_object", 3, "red")
        .goal("crate", 1)
        .swap(3, 0, Left);
    // The doubler lies under one of the three reds: 2 + 1 + 1 = 4 for an order of 3. The surplus
    // stays in `current`, yet the order is served just once.
    EXPECT_EQ(b->goals[0].current, 4);
    EXPECT_EQ(counter.units, 4);
    EXPECT_EQ(std::ranges::count(counter.news(), "served after 0"), 1);
}

TEST(Customers, who_order_chocolate_get_fruit_of_any_kind_that_is_coated) {
    TestBoard b("C#g");
    b.whereRecord('C', R"({"type": "match_object", "color": "red", "modifierType": "chocolate_modifier"})");
    // The goal names no colour, so the coat is what counts. The plain green fruit that is hit
    // afterwards adds nothing to the 2.
    b.set("goals", R"([{"type": "chocolate_modifier", "object_type": "chocolate_modifier", "value": 9}])");
    EXPECT_EQ(b.hit(0, 0).hit(2, 0)->goals[0].current, 2) << "a coated fruit counts twice";
}

TEST(Customers, react_to_rainbows_the_last_moves_the_loss_and_more_moves) {
    TestBoard b("rrgr_bbyb/#########/**~~~~~~~");
    Counter counter(b);
    b.moves(5).swap(3, 2, Left);
    EXPECT_TRUE(counter.reactions.empty());
    b.swap(0, 0, Right);
    EXPECT_EQ(counter.reactions.count("rainbow"), 2u);
    EXPECT_TRUE(counter.reactions.contains("nervous"));
    b->matchManager().forceLose();
    b->matchManager().keepPlaying(5);
    EXPECT_EQ(counter.reactions.count("failedLevel"), 1u);
    EXPECT_EQ(counter.reactions.count("keepPlaying"), 1u);
}

TEST(Customers, the_fanfare_waits_until_the_last_has_left_but_not_for_ever) {
    for (const bool leaves : {true, false}) {
        TestBoard b("rrgr");
        const Counter counter(b);
        b.goal("match_object", 3, "red").goal("crate", 0).options({.ceremonies = true, .shuffles = false});
        // At 14 the fanfare is still held back. The report that a customer has left releases it,
        // or else the clock does at 15, so a report that fails to come cannot hang the level.
        b.swap(3, 0, Left)->advanceTime(14);
        EXPECT_EQ(counter.fanfares, 0);
        if (leaves)
            ordersOf(b).customerRemoved();
        else
            b->advanceTime(1);
        EXPECT_EQ(counter.fanfares, 1);
    }
}

TEST(Progress, is_the_mean_of_the_orders) {
    TestBoard b("rrgr");
    b.goal("match_object", 6, "red").goal("crate", 4).swap(3, 0, Left);
    // Red is 3 of 6 and crates are 0 of 4: (0.5 + 0) / 2 = 0.25. Adding up the units first would
    // give 3 / 10.
    EXPECT_DOUBLE_EQ(ordersOf(b).calculateGoalsRemainingRatio(), 0.25);
    EXPECT_EQ(ordersOf(b).requirementGoalsLeft(),
              (IObjectiveManager::Counts{{"crate", 4}, {"match_object_red", 3}}));
}

TEST(Progress, of_buried_targets_is_the_share_of_their_cover_that_is_gone) {
    TestBoard b("rrgr");
    b.set("mode", R"("collect_target")")
        .where('T', "target", {}, "2x1")
        .where('I', "ice", {}, 1)
        .goal("target", 1);
    EXPECT_EQ(ordersOf(b.tiles("T...").tiles("IIII")).calculateGoalsRemainingRatio(), 0);
    // Ice of value 1 has two layers, so the target's two cells carry four, and the match takes two
    // of them. Counting the ice beside the target as well would give 3 of 8.
    EXPECT_EQ(ordersOf(b.swap(3, 0, Left)).calculateGoalsRemainingRatio(), 0.5);

    TestBoard bare("r");
    // With no target there is no cover to divide by. The answer must still be 0, and a NaN would
    // fail the comparison.
    EXPECT_EQ(ordersOf(bare.set("mode", R"("collect_target")")).calculateGoalsRemainingRatio(), 0);
}

// ---- what the automatic player thinks ----

TEST(Weights, of_a_match_follow_the_order) {
    const struct {
        const char* name;
        const char* picture;
        const char* tiles;
        const char* goal;
        // Handed to the calculator as it stands, not worked out from the picture. That is how
        // "ggg" can be weighed as two rainbows.
        MatchType type;
        // Written as a sum, so that each source can be seen. Ordered fruit gives (3 + 4) * 2.5 =
        // 17.5: three matched pieces, plus four meetings with a neighbour, two for the middle one
        // and one for each end. For the piece to avoid, -5 is the whole result: the ordered crate
        // above it, worth 1 + 2.5 in another row, adds nothing.
        double weight;
    } MATCHES[]{
        {"nothing that is ordered", "~~~/ggg", ".../...", "crate", MatchType::MATCH_3, 0},
        {"ordered fruit, also as neighbours", "~~~/ggg", ".../...", "match_object", MatchType::MATCH_3,
         (3 + 4) * 2.5},
        {"a shape, for an order of special pieces", "~~~/ggg", ".../...", "powerups", MatchType::MATCH_4_ROW,
         2 + 2},
        {"ordered tiles", "~~~/ggg", "t../tt.", "clearable", MatchType::MATCH_3, 2 * 2.5},
        {"a crate in the way", "C~~/ggg", ".../...", "clearable", MatchType::MATCH_3, 1},
        {"an ordered crate", "C~~/ggg", ".../...", "crate", MatchType::MATCH_3, 1 + 2.5},
        {"a doubler under ordered fruit", "~~~/ggg", ".../2..", "match_object", MatchType::MATCH_3,
         7 * 2.5 + 2},
        {"an ice cube beside ordered fruit", "I~~/ggg", ".../...", "match_object", MatchType::MATCH_3,
         7 * 2.5 + 1 + 1},
        {"a pie that lacks the colour", "P~~/ggg", ".../...", "crate", MatchType::MATCH_3, 1 + 1},
        {"a seed, which should be left to ripen", "S~~/ggg", ".../...", "crate", MatchType::MATCH_3, 1 - 1},
        {"a bee, for an order of honey", "B~~/ggg", ".../...", "honey", MatchType::MATCH_3, 2 + 2 * 1.5},
        {"two rainbows", "~~~/ggg", ".../...", "crate", MatchType::MATCH_RAINBOW_RAINBOW, 8 + 6},
        {"a rainbow, a special piece and a fruit", "~~~/*-g", ".../...", "crate", MatchType::MATCH_RAINBOW,
         8 + 15 + 15 + 5},
        {"a vine between two of its fruit", "~~~/ggg", ".../.v.", "crate", MatchType::MATCH_3, 1},
        {"what a line and a bomb reach", "C~C/ggg", ".../...", "crate", MatchType::MATCH_LINEBREAKER_BOMB,
         8 + 2 * (0.5 + 2.5)},
        {"a piece to avoid", "C~~/Ngg", ".../...", "crate", MatchType::MATCH_3, -5},
        {"what two lines reach", "~C~/ggg", ".../...", "crate", MatchType::MATCH_LINEBREAKER_LINEBREAKER,
         8 + 0.5 + 2.5},
    };
    for (const auto& [name, picture, tiles, goal, type, weight] : MATCHES) {
        TestBoard b(picture);
        b.define("nettle", R"({"type": "nettle", "aiWeight": -5})")
            .where('N', "nettle")
            .where('C', "crate")
            .where('t', "clearable");
        b.where('2', "match_doubler")
            .where('I', "ice_cube")
            .where('P', "color_pie")
            .where('S', "seed")
            .where('B', "bee");
        b.whereRecord('v', R"({"type": "vine", "data": {"direction": ["left"]}})");
        Board& board = b.tiles(tiles).goal(goal, 10).load().game().board();
        // Holds pointers into the board, so `b` must be loaded before this and live until the
        // score is read.
        const MatchCombo match{
            .type = type, .matches = {&b.at(0, 0), &b.at(1, 0), &b.at(2, 0)}, .matchPieceTarget = {1, 0}};
        EXPECT_DOUBLE_EQ(board.objectiveManager().aiMatchCalculator().getScoreOfMatch(board.goals[0], match),
                         weight)
            << name;
    }
}

TEST(Weights, a_special_piece_is_a_good_target_unless_it_would_waste_a_rainbow) {
    const auto weigh = [](const char* picture) {
        TestBoard b(picture);
        b.goal("match_object", 10, "green").start();
        return b->objectiveManager().aiMatchCalculator().getScoreOfTarget(b->goals[0], b.at(0, 0));
    };
    // The arrow has two greens in its row. The second picture has the same two, but the rainbow
    // among them brings the weight down to 0.
    EXPECT_DOUBLE_EQ(weigh("-g~g"), 2 * 2.5);
    EXPECT_DOUBLE_EQ(weigh("-g*g"), 0);
}

TEST(Weights, of_a_target_follow_its_reach_its_layers_and_what_is_still_missing) {
    const struct {
        const char* name;
        const char* picture;
        int served;
        // With 10 ordered, a fruit weighs 2.5 when none is served and 1.6 when nine are. The X
        // inside has three greens on its diagonals; on the rim it gets 0 despite two greens at its
        // lower corners. The bomb counts the two greens next to it, not the two a column further
        // on.
        double weight;
    } TARGETS[]{
        {"an untouched order", "~~~/~g~/~~~", 0, 2.5}, {"the last of an order", "~~~/~g~/~~~", 9, 1.6},
        {"an X inside", "g~g/~x~/g~~", 0, 3 * 2.5},    {"an X on the rim", "~xg/g~g", 0, 0},
        {"a bomb", "~g~g/~@~g/~~g~", 0, 2 * 2.5},      {"a whole crate", "~~~/~C~/~~~", 0, 3 * 0.5 + 2},
    };
    for (const auto& [name, picture, served, weight] : TARGETS) {
        TestBoard b(picture);
        b.where('C', "crate", {}, 2).goal("match_object", 10, "green")->goals[0].current = served;
        EXPECT_DOUBLE_EQ(b->objectiveManager().aiMatchCalculator().getScoreOfTarget(b->goals[0], b.at(1, 1)),
                         weight)
            << name;
    }
}

TEST(Weights, the_last_piece_of_creep_has_a_finite_one) {
    TestBoard b("Y");
    b.where('Y', "yogurt").goal("yogurt", 1).start();
    // One piece for an order of one leaves nothing over after it. isfinite refuses infinity as
    // well as NaN.
    EXPECT_TRUE(
        std::isfinite(b->objectiveManager().aiMatchCalculator().getScoreOfTarget(b->goals[0], b.at(0, 0))));
}

}  // namespace
}  // namespace test
