/*
 * Checks what surrounds the ordinary swap: strikes from outside, the bonus after a win, boosters
 * before the first move, hints and taps. A test draws a small board, acts, lets time pass and
 * compares the settled picture, the happenings on the stage or the events from the game's bus.
 * Events counts what the bus reports from its creation on, so it is made before the action.
 * MarkingStage takes the place of the game's stage and keeps hints and selection as plain values.
 */
#include "../Hits.h"
#include "board/breaks/ObjectBreakerUtil.h"

namespace test {
namespace {

using namespace game;

struct Events : BoardListener {
    explicit Events(TestBoard& b) { listenTo(b.game().bus()); }

    void onAddedExtraMovePoints(int points) override { bonus += points; }
    void onLevelCompleted() override { ++completions; }
    void onPregameBoosterUsed(rt::Name type) override { paid.emplace_back(type); }
    void onTruckStart() override { ++trucks; }

    int bonus = 0;
    int completions = 0;
    int trucks = 0;
    std::vector<std::string> paid;
};

struct MarkingStage : BoardStage {
    explicit MarkingStage(TestBoard& b) : board(b.game().board()) { b.game().setStage(this); }

    void showBoard(const Board&) override {}
    // Reports the pass as shown straight away, so no playing time is spent on this stage.
    void show(std::span<const Happening>, PassShown shown) override { shown(); }
    void showHint(ObjectId first, ObjectId second) override {
        // The cells are sorted as text, so a hint reads the same whichever piece is named first.
        // The braces pick the form of minmax that returns copies; the form with two arguments
        // would return references to temporaries that end with this statement. Both pieces must
        // still be on the board, as find is dereferenced.
        const auto [low, high] =
            std::minmax({board.find(first)->cell().position(), board.find(second)->cell().position()});
        hints.push_back(low + " " + high);
    }
    void showSelection(std::optional<Cell> cell) override { selection = cell; }

    Board& board;
    std::vector<std::string> hints;
    std::optional<Cell> selection;
};

TEST(Striking, each_way_takes_its_pieces_and_the_board_settles) {
    using namespace ObjectBreakerUtil;
    const std::pair<void (*)(TestBoard&), const char*> cases[] = {
        {[](TestBoard& b) { breakAll(b.at(0, 0)); }, "~~#~"},
        {[](TestBoard& b) {
             // The null entry is passed over and the brick at x = 2 stays, so only the green piece
             // is replaced.
             breakArray({&b.at(1, 0), &b.at(2, 0), nullptr});
         },
         "r~#r"},
        {[](TestBoard& b) { breakArrayOnNextReduce({&b.at(1, 0)}); }, "r~#r"},
        {[](TestBoard& b) { breakArray(getRandomOnNextReduce(b.at(0, 0), 9)); }, "r~#~"},
        {[](TestBoard& b) { breakTheSameColorOnNextReduce(b.at(1, 0), Color::RED, {}); }, "~g#~"},
        {[](TestBoard& b) { swapObjects(b.at(0, 0), b.at(1, 0)); }, "gr#r"}};
    for (const auto& [strike, after] : cases) {
        TestBoard b("rg#r");
        strike(b);
        // These strikes do not come from a swap, so the board is told to settle before time runs
        // on.
        b->resettle();
        b.game().advanceTime();
        b.becomes(after);
    }
}

// ---- the bonus after a win ----

TEST(EndGameBonus, pays_every_move_and_turns_as_many_fruit_as_there_are) {
    // As many fruit turn as there are moves left, if there are enough. The winning match leaves
    // the green one over: with "b~~~~~~" that makes two fruit for five moves, hence two stars.
    const struct {
        const char* rest;
        int movesLeft;
        std::size_t stars;
    } WINS[]{{"bypobyp", 5, 5}, {"b~~~~~~", 5, 2}, {"byp~~~~", 0, 0}};
    for (const auto& [rest, movesLeft, stars] : WINS) {
        TestBoard b("rrgr~~~/" + std::string(rest));
        const Events events(b);
        // The winning swap costs a move itself, so one more is given than should be left.
        b.withoutRefill().goal("match_object", 3, "red").moves(movesLeft + 1).swap(3, 1, Left);

        const auto flights = b.stage().all<happened::Flight>();
        ASSERT_EQ(flights.size(), stars) << rest;
        // Flights start 0.15 seconds apart, the first at 0.15 and the fifth at 0.75.
        for (std::size_t i = 0; i < stars; ++i) EXPECT_NEAR(flights[i].first, 0.15 * double(i + 1), 1e-9);
        EXPECT_EQ(hitsOnType(b, "row_breaker") + hitsOnType(b, "column_breaker"), int(stars));
        // Each move left pays 300 points, whether or not a fruit was there to turn: five moves
        // give 1500 even with two stars.
        EXPECT_EQ(events.bonus, 300 * movesLeft);
        EXPECT_EQ(b->matchManager().moveLeft(), 0);
        EXPECT_EQ(b->matchManager().finalMovesLeft(), movesLeft);
        EXPECT_EQ(events.completions, 1);
    }
}

TEST(EndGameBonus, makes_bombs_after_a_boss_battle) {
    TestBoard b("rrgr");
    b.set("mode", R"("boss_battle")")
        .where('B', "controllable_tile", {}, "boss")
        .tiles("BBB.")
        .withoutRefill()
        .goal("controllable_tile", 3)
        .moves(2)
        .swap(3, 0, Left);
    // The match covers the three boss tiles and wins with one of two moves left, so one bomb is
    // made, from the green fruit that remains.
    EXPECT_EQ(hitsOnType(b, "generic_bomb_breaker"), 1);
}

TEST(EndGameBonus, ends_although_a_special_piece_is_locked_away) {
    TestBoard b("rrgr_CK");
    const Events events(b);
    b.whereRecord('C', R"({"type": "bomb_breaker", "modifierType": "cryo_chamber"})");
    b.whereRecord('K', R"({"type": "rainbow", "modifierType": "timelock", "modifierData": 9})");
    b.goal("match_object", 3, "red").swap(3, 0, Left);
    EXPECT_EQ(events.completions, 1);
    // Neither the bomb in the chamber nor the caged rainbow may hold up the end. The limit on
    // passes catches a bonus that keeps going round for them.
    EXPECT_LT(b.stage().passes.size(), 60u);
}

// ---- boosters before the first move ----

TEST(PregameBoosters, are_placed_once_and_only_the_players_own_are_paid) {
    TestBoard b("rgbypo");
    const Events events(b);
    PregameBoosters& boosters = b.load().game().pregameBoosters();
    boosters.add({"plus_extra_moves"});
    boosters.add({"rainbow"});
    boosters.add({"banana"});
    // A streak of 4 earns the goal for 3 alone: the goal for 1 is not added on top, so no magnet
    // appears, and 5 is not reached.
    const PregameBoosters::StreakGoal STREAK[]{
        {1, {{"magnet"}}}, {3, {{"rainbow", 2}, {"plus_extra_moves", 2}}}, {5, {{"magnet"}}}};
    boosters.addWinStreakRewards(STREAK, 4);
    b.start()->advanceTime(1);

    // One rainbow of the player's own and two from the streak.
    EXPECT_EQ(std::ranges::count(b.picture(), '*'), 3);
    EXPECT_EQ(std::ranges::count(b.picture(), 'm'), 0);
    // 20 moves to begin with, 5 from the player's own booster and 2 from the streak.
    EXPECT_EQ(b->matchManager().moveLeft(), 27);
    // Neither the unknown "banana" nor the streak's gifts are reported as used.
    EXPECT_EQ(events.paid, (std::vector<std::string>{"plus_extra_moves", "rainbow"}));
    EXPECT_EQ(events.trucks, 1);
}

TEST(PregameBoosters, cost_nothing_without_a_fruit_to_take_their_place) {
    TestBoard b("~~");
    const Events events(b);
    b.load().game().pregameBoosters().add({"rainbow"});
    b.start();
    EXPECT_TRUE(events.paid.empty());
}

TEST(PregameBoosters, wait_for_the_tutorial_but_not_for_the_next_round) {
    for (const bool replayed : {false, true}) {
        TestBoard b("rgb");
        PregameBoosters& boosters = b.load().game().pregameBoosters();
        boosters.add({"plus_extra_moves"});
        boosters.waitForTutorial();
        EXPECT_EQ(b->matchManager().moveLeft(), 20);
        if (replayed) b.game().resetForReplay(1);
        b.start();
        boosters.onTutorialComplete();
        // Without a replay the booster that was held back adds its 5 moves when the tutorial ends.
        // The reset drops it, so the same call then changes nothing.
        EXPECT_EQ(b->matchManager().moveLeft(), replayed ? 20 : 25);
    }
}

// ---- hints ----

using Hints = std::vector<std::string>;

TEST(Hints, show_the_best_move_every_four_seconds_after_the_last_move) {
    TestBoard b("rrgr_bbyb");
    const MarkingStage stage(b);
    b.goal("match_object", 9, "blue")->advanceTime(3.9);
    EXPECT_EQ(stage.hints, Hints{});
    // The clock now stands at 4.1 seconds and at 8.1 after the next step, so one hint falls due in
    // each.
    b->advanceTime(0.2);
    b->advanceTime(4);
    EXPECT_EQ(stage.hints, (Hints{"7_0 8_0", "7_0 8_0"}));

    b->advanceTime(3);
    // The swap starts the four seconds afresh. Without that a third hint would come 12 seconds
    // after the start, within these 3 seconds.
    b.swap(8, 0, Left)->advanceTime(3);
    EXPECT_EQ(stage.hints.size(), 2u);
    b->advanceTime(1);
    EXPECT_EQ(stage.hints.back(), "2_0 3_0");
}

TEST(Hints, when_switched_off_only_a_forced_one_shows) {
    TestBoard b("rrgrb");
    const MarkingStage stage(b);
    BoardHintHelper& hints = b.start().game().hints();
    hints.setHintEnabled(false);
    b->advanceTime(4);
    // Swapping these two makes no match, so this hint cannot be confused with the one the board
    // would find itself, 2_0 3_0.
    hints.addForcedHint(Cell{3, 0}, Cell{4, 0});
    b->advanceTime(4);
    hints.removeForcedHint();
    b->advanceTime(4);
    EXPECT_EQ(stage.hints, Hints{"3_0 4_0"});
}

TEST(Hints, another_is_found_when_a_booster_has_taken_a_piece_of_the_last) {
    TestBoard b("rrgr");
    const MarkingStage stage(b);
    b->advanceTime(4);
    // Hints name pieces by id, and the piece at (3, 0) is exchanged here. The second hint points
    // to the same cells but has to be worked out again.
    ObjectBreakerUtil::morphObjectTo(b.at(3, 0), {&GameObjectType::BOMB_BREAKER, 1});
    b->advanceTime();
    b->advanceTime(4);
    EXPECT_EQ(stage.hints, (Hints{"2_0 3_0", "2_0 3_0"}));
}

// ---- two taps ----

TEST(Taps, on_two_neighbours_swap_them) {
    // A second tap on a neighbour tries the swap and clears the selection, even if the pieces go
    // back for want of a match. A tap farther off or on a diagonal moves the selection there, and
    // a tap on a brick leaves it where it was.
    const struct {
        const char* name;
        std::vector<Cell> taps;
        const char* after;
        std::optional<Cell> selection;
    } CASES[]{
        {"neighbours", {{3, 0}, {2, 0}}, "~~~#/bypg", {}},
        {"neighbours that make no match", {{0, 0}, {0, 1}}, "byp#/rrgr", {}},
        {"two apart", {{0, 0}, {2, 0}}, "byp#/rrgr", Cell{2, 0}},
        {"diagonal", {{0, 0}, {1, 1}}, "byp#/rrgr", Cell{1, 1}},
        {"the same twice", {{0, 0}, {0, 0}}, "byp#/rrgr", Cell{0, 0}},
        {"a brick", {{3, 0}, {3, 1}}, "byp#/rrgr", Cell{3, 0}},
    };
    for (const auto& [name, taps, after, selection] : CASES) {
        SCOPED_TRACE(name);
        TestBoard b("byp#/rrgr");
        const MarkingStage stage(b);
        for (const Cell cell : taps) b.start().game().tap(cell);
        b->advanceTime();
        b.becomes(after);
        EXPECT_EQ(stage.selection, selection);
    }
}

TEST(Taps, a_swipe_ends_their_selection_unless_it_leads_nowhere) {
    TestBoard b("byp#/rrgr");
    const MarkingStage stage(b);
    b.start().game().tap({0, 0});
    // West of (0, 0) is off the board, so the selection stays. The swipe east has a neighbour and
    // ends it, although two red pieces trade places without a match.
    b.game().swipe({0, 0}, Direction::W);
    EXPECT_EQ(stage.selection, Cell(0, 0));
    b.game().swipe({0, 0}, Direction::E);
    EXPECT_EQ(stage.selection, std::nullopt);
}

}  // namespace
}  // namespace test
