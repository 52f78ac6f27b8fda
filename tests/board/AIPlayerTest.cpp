/*
 * Checks the automatic player at two levels. The first tests lay out tiny boards with two or more
 * tempting moves, ask the move maker for one and tell the choice by the row it starts from. The
 * later ones play whole games through AIPlayer or AIBatch and compare the reported results, also
 * between thread counts. The last one counts memory allocations during play.
 */
#include "board/ai/AIBatch.h"
#include "data/formats/Json.h"
#include "support/Allocations.h"
#include "support/ModeLevels.h"
#include "support/PieceLevels.h"
#include "support/ShippedLevels.h"
#include "support/TestBoard.h"

namespace test {
namespace {

using namespace game;

std::vector<std::shared_ptr<const LevelPlan>> firstWorld() {
    std::vector<std::shared_ptr<const LevelPlan>> levels;
    for (int id = 1; id <= 20; ++id) levels.push_back(LevelPlan::of(shippedLevel(id), boardConfig()));
    return levels;
}

// A fresh generator for each call makes the choice depend on the board and the seed alone. The
// result is empty when the board offers no move.
std::optional<Move> choiceIn(TestBoard& level, std::uint64_t seed) {
    rt::Random random(seed);
    return level->boardMoveMaker().getAIMove(random);
}

TEST(ThePlayer, prefers_what_is_ordered_then_the_better_shape_then_a_combination) {
    // Rows count from the bottom, so row 0 is the last part of the picture. With red ordered, the
    // reds of row 0 win; with blue ordered, those of row 2. Orange is on neither board, so there
    // the shape decides: the blue in row 2 that moves up to complete five beats three reds, and
    // the pair of '^' in row 0 beats the five.
    const struct {
        const char *picture, *wanted;
        int row;
    } cases[]{
        {"bybb~/~~~~~/rgrr~", "red", 0},
        {"bybb~/~~~~~/rgrr~", "blue", 2},
        {"bbybb/~~b~~/~~~~~/rgrr~", "orange", 2},
        {"bbybb/~~b~~/~~~~~/^^~~~", "orange", 0},
    };
    for (const auto& [picture, wanted, row] : cases) {
        TestBoard level(picture);
        level.goal("match_object", 9, wanted);
        // Several seeds show that the preference does not hang on a lucky roll.
        for (int seed = 0; seed < 8; ++seed)
            EXPECT_EQ(choiceIn(level, seed)->from.y, row) << picture << ' ' << wanted;
    }
}

TEST(ThePlayer, sees_the_tile_on_which_a_moved_piece_lands) {
    TestBoard level("bybb~/~~~~~/rgrr~");
    // The tile lies at x 1 of the bottom row. The red from x 0 changes places with the green there
    // and completes the match on it, while the equal move in the top row clears no tile.
    level.tiles("...../...../.T...").where('T', "clearable", {}, 0).goal("clearable", 1);
    for (int seed = 0; seed < 8; ++seed) EXPECT_EQ(choiceIn(level, seed)->from.y, 0);
}

TEST(ThePlayer, looks_for_the_dark_part_of_a_dance_floor) {
    TestBoard level("bybb~/~~~~~/rgrr~");
    // Both rows offer the same shape over disco squares. Those laid with data 1 at the bottom no
    // longer attract the player, so it must choose the top.
    level.where('d', "disco_square").where('L', "disco_square", {}, 1).tiles("dddd./...../LLLL.");
    level.goal("disco_square", 4);
    for (int seed = 0; seed < 8; ++seed) EXPECT_EQ(choiceIn(level, seed)->from.y, 2);
}

TEST(ThePlayer, serves_only_the_first_three_customers_who_still_wait) {
    // With 9 reds open, the first three waiting are red, crate and muffin, and blue is out of
    // reach in fourth place. With 0 the red order is already filled, so the three are crate,
    // muffin and blue, and the choice moves to row 2.
    for (const int firstOrder : {9, 0}) {
        TestBoard level("bybb~/~~~~~/rgrr~");
        level.goal("match_object", firstOrder, "red").goal("crate", 9).goal("muffin", 9);
        level.goal("match_object", 9, "blue").goal("match_object", 9, "blue");
        for (int seed = 0; seed < 8; ++seed) EXPECT_EQ(choiceIn(level, seed)->from.y, firstOrder > 0 ? 0 : 2);
    }
}

TEST(ThePlayer, finds_no_move_behind_a_wall_or_with_a_brick) {
    // The only match needs the first two pieces to change places, and the wall stands between
    // them.
    EXPECT_EQ(
        choiceIn(board("rgrr").tiles("W...").where('W', "thin_wall", {}, rt::Value::array({"right"})), 1),
        std::nullopt);
    EXPECT_EQ(choiceIn(board("r#rr").start(), 1), std::nullopt);
}

TEST(ThePlayer, reports_what_a_lost_game_left_undone) {
    TestBoard level("rgrr");
    level.goal("match_object", 3, "red").goal("match_object", 4, "blue").moves(1).load();
    // The single move completes the three reds and leaves all four blues. One of the two orders
    // stays open, which goalsLeft reports as 50, and the numbered entries list just the unfinished
    // order.
    EXPECT_EQ(AIPlayer(level.game(), AIStyle::Weighing).aiPlayOneGame().toValue(), rt::parseJson(R"({
        "level": 0, "state": false, "movesLeft": 0, "shuffleCount": 0, "goalsLeft": 50, "score": 560,
        "goalDetails": {"ordersLeft": {"match_object_red": 0, "match_object_blue": 4},
                        "object_type_1": "match_object", "color_1": "blue", "numLeft_1": 4}})"));
}

TEST(ThePlayer, reports_how_many_runners_got_away) {
    // A limit of one move makes the game end with every runner still to be served, so the report
    // must equal the sum of all goal values.
    const rt::Value level =
        rt::Value(runnerLevel()).set("limit", rt::parseJson(R"([{"type": "move", "value": 1}])"));
    const AIGameResult lost =
        AIBatch{.level = LevelPlan::of(level, boardConfig()), .games = 1}.play().front();
    ASSERT_FALSE(lost.state);
    int runners = 0;
    for (const rt::Value& goal : level["goals"].elements()) runners += goal["value"].toInt();
    EXPECT_EQ(lost.toValue()["goalDetails"]["krzdLeft"], runners);
}

TEST(ThePlayer, plays_the_same_games_on_one_thread_and_on_eight) {
    for (const auto& level : firstWorld()) {
        const std::vector<AIGameResult> alone = AIBatch{.level = level, .games = 16}.play();
        // The lists are compared in order, so the number of threads may not change which game
        // comes where. The extra parentheses keep the commas inside the braces from splitting the
        // macro's arguments.
        EXPECT_TRUE((alone == AIBatch{.level = level, .games = 16, .threads = 8}.play()))
            << "level " << level->numericId;
        // Without this, a batch that repeated one game sixteen times would pass as well.
        EXPECT_FALSE(alone[0] == alone[1]);
    }
}

TEST(ThePlayer, needs_no_memory_from_the_first_move_to_the_end_of_the_bonus) {
    // One controller serves all levels and seeds, so each load also follows a game that has been
    // played out.
    const auto game = std::make_unique<GameController>();
    auto levels = firstWorld();
    for (const auto& [name, level] : pieceLevels()) levels.push_back(LevelPlan::of(level, boardConfig()));
    for (const rt::Value& level : {bossLevel(), fireLevel(), runnerLevel(), pathLevel()})
        levels.push_back(LevelPlan::of(level, boardConfig()));
    for (const auto& level : levels) {
        for (std::uint64_t seed = 0; seed < 5; ++seed) {
            game->loadLevel(level, {.seed = seed});
            AIPlayer player(*game, AIStyle::Weighing);
            // Counting begins after the level is loaded and the player is built; those two may
            // allocate, play itself may not.
            const Allocations allocations;
            game->board().start();
            // Time is advanced before the first move and again after each one, so the effects of
            // the last move are counted too.
            do game->advanceTime();
            while (player.makeMove());
            ASSERT_EQ(allocations.count(), 0) << "level " << level->numericId << ", seed " << seed;
        }
    }
}

}  // namespace
}  // namespace test
