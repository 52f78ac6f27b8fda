/*
 * Plays each booster through a Hand, which takes it, taps cells and keeps count of those used and
 * cancelled. The boards are pictures with the top row first, while cells count from the bottom
 * left, and '~' appears where cleared cells are filled again. Most tests let the effects run at
 * once; those about a booster in flight ask for StepByStep and advance it themselves, so that the
 * state in between can be seen.
 */
#include "support/Hand.h"
#include "support/TestBoard.h"

#include <gmock/gmock.h>

namespace test {
namespace {

using namespace game;
using namespace BoosterType;

// Each row is the one above shifted by one, so no colour repeats within a row or column. Nothing
// matches and no single swap can make a match, which leaves the booster as the cause of what
// breaks.
constexpr std::string_view FIELD = "rgbyp/gbypr/byprg/yprgb/prgby";

TEST(Boosters, each_breaks_its_own_shape_and_costs_no_move) {
    // The row breaker at {1, 2} takes the whole row "byprg"; the two rows above drop by one and
    // '~' fills the top. The bomb in the corner takes the five pieces within two steps of the
    // tapped red, which itself falls from row 4 to row 2.
    const struct {
        rt::Name type;
        Cell tapped;
        std::string_view after;
    } cases[] = {
        {SINGLE_BLOCK_BREAKER, {2, 4}, "rg~yp/gbypr/byprg/yprgb/prgby"},
        {ROW_BREAKER, {1, 2}, "~~~~~/rgbyp/gbypr/yprgb/prgby"},
        {COLUMN_BREAKER, {1, 2}, "r~byp/g~ypr/b~prg/y~rgb/p~gby"},
        {BOMB_BREAKER, {0, 4}, "~~~yp/~~ypr/ryprg/yprgb/prgby"},
    };
    for (const auto& [type, tapped, after] : cases) {
        SCOPED_TRACE(type.text());
        TestBoard level(FIELD);
        Hand hand(*level);
        hand.take(type).tap(tapped.x, tapped.y);
        level.becomes(after);
        EXPECT_EQ(hand.used, 1);
        EXPECT_EQ(level->matchManager().move(), 0);
        EXPECT_TRUE(level->interactable());
    }
}

TEST(Boosters, the_tug_starts_at_the_last_real_piece_and_the_lighthouse_at_the_lowest) {
    for (const auto& [type, first, last, seconds] :
         {std::tuple(ROW_BREAKER, Cell{1, 1}, Cell{0, 1}, 0.83 / 9),
          std::tuple(COLUMN_BREAKER, Cell{0, 1}, Cell{0, 2}, 1.57 / 8)}) {
        // The row through (0, 1) has pieces at x 0 and 1 and a hole at x 2, so the hits run from x
        // 1 leftwards. The column has its hole at the bottom, so they run from y 1 upwards. The
        // first comes at 0.6 seconds and the next one step later.
        TestBoard level("ybg/rg_/_yb");
        Hand(*level).take(type).tap(0, 1);
        const auto hits = level.stage().all<happened::Hit>();
        ASSERT_EQ(hits.size(), 2u);
        EXPECT_EQ(hits[0].second.piece.cell, first);
        EXPECT_DOUBLE_EQ(hits[0].first, 0.6);
        EXPECT_EQ(hits[1].second.piece.cell, last);
        EXPECT_DOUBLE_EQ(hits[1].first, 0.6 + seconds);
    }
}

TEST(Boosters, the_mallet_clears_a_cell_through_all_its_layers_and_counts_it_once) {
    for (
        const char* piece :
        {R"({"type": "crate", "data": 2})", R"({"type": "muffin", "data": 3})",
         R"({"type": "match_object", "color": "red", "modifierType": "timelock", "modifierData": 4})",
         R"({"type": "match_object", "color": "red", "modifierType": "cryo_chamber", "modifierData": "closed"})"}) {
        SCOPED_TRACE(piece);
        TestBoard level("gXb");
        level.whereRecord('X', piece)
            .where('C', "clearable", {}, 1)
            .tiles(".CC")
            .goal("match_object", 9, "red");
        // Just the two covered fruits can serve the red order, so this decides whether the goal
        // should rise, and by one in spite of the cover.
        const bool isFruit = level.at(1, 0).is(GameObjectType::MATCH_OBJECT);
        ASSERT_EQ(level.at(1, 0).hasModifier(), isFruit);
        Hand(*level).take(SINGLE_BLOCK_BREAKER).tap(1, 0);
        // The tile under the broken piece goes with it although it was laid with data 1; its
        // neighbour at x 2 stays and shows that the blow does not spread.
        level.becomes("g~b").becomes("..C", GameObjectType::getLayerIdFromType(GameObjectType::CLEARABLE));
        EXPECT_EQ(level->goals.back().current, isFruit ? 1 : 0);
    }
}

TEST(Boosters, the_mallet_breaks_thick_ice_under_its_piece_but_only_one_layer_of_a_donut) {
    TestBoard level("Ddg/ddb");
    level.where('D', "donut", {}, 3)
        .where('d', "donut", {}, 0)
        .where('I', "obstruction", {}, 2)
        .tiles("..I/...");
    Hand hand(*level);
    hand.take(SINGLE_BLOCK_BREAKER).tap(0, 1);
    // The donut goes from three layers to two, whereas below one blow removes ice that was laid
    // with data 2.
    EXPECT_EQ(level.at(0, 1).layerCount(), 2);
    ASSERT_TRUE(level->getObject({2, 1}, Layer::OBSTRUCTIONS));
    hand.take(SINGLE_BLOCK_BREAKER).tap(2, 1);
    EXPECT_FALSE(level->getObject({2, 1}, Layer::OBSTRUCTIONS));
}

TEST(Boosters, the_mallet_fills_one_slice_of_a_pie_which_the_bomb_cannot_aim_at) {
    TestBoard level("gPb");
    Hand hand(*level.where('P', "color_pie"));
    // The bomb stays in the hand and is not counted, so the single use at the end belongs to the
    // mallet.
    EXPECT_TRUE(hand.take(BOMB_BREAKER).tap(1, 0).holding());
    hand.take(SINGLE_BLOCK_BREAKER).tap(1, 0);
    EXPECT_EQ(level.at(1, 0).explodeCount, 1);
    EXPECT_EQ(hand.used, 1);
}

TEST(Boosters, the_mallet_takes_the_whole_cover_off_a_pie) {
    // Each text starts in the middle of a JSON record and is completed where the letter 'P' is
    // defined.
    for (const char* cover :
         {R"("timelock", "modifierData": 9)", R"("cryo_chamber", "modifierData": "closed")"}) {
        SCOPED_TRACE(cover);
        TestBoard level("gPb");
        level.whereRecord('P', R"({"type": "color_pie", "modifierType": )" + std::string(cover) + "}");
        ASSERT_TRUE(level.at(1, 0).hasModifier());
        Hand(*level).take(SINGLE_BLOCK_BREAKER).tap(1, 0);
        EXPECT_FALSE(level.at(1, 0).hasModifier());
        // The blow is spent on the cover: even a timelock of 9 goes at once, but no slice is
        // filled.
        EXPECT_EQ(level.at(1, 0).explodeCount, 0);
    }
}

TEST(Boosters, one_in_hand_ignores_holes_bricks_and_a_second_target) {
    TestBoard level("r_#gb");
    Hand hand(*level, Hand::Effects::StepByStep);
    // A hole, a brick and a cell outside the five columns: none of them sets the booster off.
    hand.take(SINGLE_BLOCK_BREAKER).tap(1, 0).tap(2, 0).tap(7, 7);
    EXPECT_FALSE(hand.activated());

    // The second tap comes while the first is still under way and is ignored, so the green at x 3
    // survives.
    hand.tap(0, 0).tap(3, 0);
    EXPECT_TRUE(hand.activated());
    EXPECT_FALSE(level->interactable());
    hand.step().step();
    level->advanceTime();
    level.becomes("~_#gb");
}

TEST(Boosters, one_that_is_called_off_in_flight_breaks_nothing_and_frees_the_board) {
    TestBoard level(FIELD);
    Hand hand(*level, Hand::Effects::StepByStep);
    hand.take(ROW_BREAKER).tap(0, 0).putBack();
    EXPECT_TRUE(level->canHint());

    hand.take(ROW_BREAKER).tap(0, 0);
    // The level is lost between the tap and the blow. The remaining steps still run, but must
    // leave the field whole and count the booster as cancelled, not used.
    level->matchManager().forceLose();
    hand.step().step();
    level.becomes(FIELD);
    EXPECT_EQ(hand.used, 0);
    EXPECT_EQ(hand.cancelled, 1);
}

TEST(Boosters, the_hand_swaps_any_two_pieces_and_a_second_tap_lets_the_first_go) {
    TestBoard level("rrgbCr");
    Hand hand(*level.where('C', "crate", {}, 0));
    hand.take(SWAP_ANYWHERE).tap(3, 0);
    EXPECT_TRUE(hand.marking);
    hand.tap(3, 0);
    EXPECT_FALSE(hand.marking || hand.activated());

    // The green at x 2 stays marked when the crate refuses the swap. The tap on x 5 then exchanges
    // it with the red there, which gives "rrrbCg", and the three reds break.
    hand.tap(2, 0).tap(4, 0);
    EXPECT_TRUE(hand.marking) << "a crate cannot be moved";
    hand.tap(5, 0);
    level.becomes("~~~bCg");
    EXPECT_EQ(hand.used, 1);
}

TEST(Boosters, those_with_nothing_to_do_are_cancelled) {
    TestBoard level(FIELD);
    Hand hand(*level.options({.undo = true, .shuffles = false}));
    // The field holds no special piece and no move has been made, so neither booster has anything
    // to act on.
    hand.take(BONUS_DETONATOR).take(UNDO_MOVE_SPAM);
    EXPECT_EQ(hand.cancelled, 2);
    EXPECT_EQ(hand.used, 0);
}

TEST(Boosters, moves_come_back_by_undo_and_are_added_by_five) {
    TestBoard level("grb/rgr");
    // The green goes up and the red comes down to complete three reds in the bottom row; this is
    // the move that is taken back.
    level.options({.undo = true, .shuffles = false}).swap(1, 0, Up);
    Hand hand(*level);
    hand.take(UNDO_MOVE_SPAM);
    level.becomes("grb/rgr");
    hand.take(PLUS_EXTRA_MOVES);
    // The undo leaves 20 moves, and the booster adds five.
    EXPECT_EQ(level->matchManager().moveLeft(), 25);
    EXPECT_EQ(hand.used, 2);
}

TEST(Boosters, the_detonator_sets_off_every_special_piece) {
    TestBoard level("-gb/gby/by-");
    Hand(*level).take(BONUS_DETONATOR);
    // The two line breakers clear the top and the bottom row, and the middle row falls to the
    // bottom.
    level.becomes("~~~/~~~/gby");
}

TEST(Boosters, a_shuffle_is_used_up_also_when_it_loses_the_level) {
    // Two by two cells cannot hold three in a line, so no shuffle can help there and the level is
    // lost. The booster is used up all the same.
    for (const auto& [picture, state] :
         {std::pair(FIELD, GameState::GAME_PLAYING), {"rg/by", GameState::SHUFFLE_FAIL}}) {
        TestBoard level(picture);
        Hand hand(*level);
        hand.take(SHUFFLE_BOOSTER);
        EXPECT_EQ(hand.used, 1);
        EXPECT_EQ(level->matchManager().gameState(), state);
        EXPECT_EQ(level->boardMoveMaker().hasValidMove(), state == GameState::GAME_PLAYING);
    }
}

}  // namespace
}  // namespace test
