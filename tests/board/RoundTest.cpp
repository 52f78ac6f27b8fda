/*
 * Follows rounds from the opening cascade to a win, a loss or an undo, mostly by writing down what
 * the board announces and comparing the order of the words. A Diary joins the bus of the level's
 * game and hears only what comes after that, so the place where a test creates it matters. A
 * SlowStage holds the board inside a pass until the test calls the stored callback, which makes it
 * possible to leave or fail a round in the middle of a move; advanceTime then lets the board go
 * on.
 */
#include "support/TestBoard.h"

namespace test {
namespace {

using namespace game;

// Writes down what a round announces.
struct Diary : BoardListener {
    explicit Diary(TestBoard& level) { listenTo(level.game().bus()); }
    std::string take() { return std::exchange(text, {}); }
    void note(const std::string& event) { text += (text.empty() ? "" : " ") + event; }

    std::string text;
};

struct MoveDiary : Diary {
    using Diary::Diary;
    void onChange() override { note("change"); }
    void onSwap() override { note("swap"); }
    void onSwapBack() override { note("swapBack"); }
    void onBlocksMatch(int tier) override { note("blocksMatch" + std::to_string(tier)); }
    void onReduceComplete() override { note("reduceComplete"); }
    void onFinalizeMove() override { note("finalizeMove"); }
    void onBoardSetupComplete() override { note("setupComplete"); }
    void onBoardReady() override { note("ready"); }
};

struct EndDiary : Diary {
    using Diary::Diary;
    void onFirstMove() override { note("firstMove"); }
    void onGoalsMet() override { note("goalsMet"); }
    void onWinCallout() override { note("callout"); }
    void onPlayFanfare() override { note("fanfare"); }
    void onEndGameBonusComplete() override { note("bonusComplete"); }
    void onBeforeFailGame() override { note("outOfMoves"); }
    void onEndLevel() override { note("endLevel"); }
    void onLevelCompleted() override { note("completed"); }
    void onDirectFail() override { note("directFail"); }
    void onLevelFailed() override { note("failed"); }
};

// Keeps each pass open until the test reports it as shown.
struct SlowStage final : BoardStage {
    void showBoard(const Board&) override {}
    void show(std::span<const Happening>, PassShown done) override { passes.push_back(done); }
    std::vector<PassShown> passes;
};

constexpr const char* TWO_MOVES = "bybb/rgrr";  // in each row, swap the first piece to the right

TEST(AMove, announces_its_steps_in_order) {
    TestBoard level("~~bb~/rgrrb");
    MoveDiary diary(level);
    level.start();
    EXPECT_EQ(diary.take(), "ready reduceComplete finalizeMove setupComplete ready");
    level.swap(3, 0, Right);
    EXPECT_EQ(diary.take(), "change swapBack finalizeMove ready");
    // The reds are match 1, and the blues that fall together are match 2. reduceComplete comes
    // twice and only after both matches, so it is finalizeMove that marks the end of the cascade.
    level.swap(0, 0, Right);
    EXPECT_EQ(diary.take(),
              "change swap blocksMatch1 blocksMatch2 reduceComplete reduceComplete finalizeMove ready");
}

TEST(AMove, waits_for_the_stage_but_not_for_ever) {
    TestBoard level("rgrr");
    SlowStage stage;
    level.start().game().setStage(&stage);
    level.swap(0, 0, Right).game().advanceTime(5);
    level.becomes("grrr");

    stage.passes[0]();
    level.game().advanceTime();
    // This is the first callback again, not that of the second pass: a stage that reports twice
    // must not release the pass that is open now. The reds are gone, but nothing drops in until
    // the wait of 100 has run out.
    stage.passes[0]();
    level.game().advanceTime();
    level.becomes("g...");

    level.game().advanceTime(100);
    level.becomes("g~~~");
}

TEST(AMove, comes_to_an_end_when_a_listener_throws) {
    struct Clumsy : Diary {
        using Diary::Diary;
        void onSwap() override { throw std::runtime_error("oops"); }
    };
    TestBoard level("rgrr");
    const Clumsy listener(level);
    EXPECT_THROW(level.swap(0, 0, Right), std::runtime_error);
    level.game().advanceTime();
    EXPECT_TRUE(level->interactable());
}

TEST(AMove, is_not_lost_while_a_cage_that_has_just_opened_may_still_win_it) {
    // The row of # keeps the top row from falling. The last move opens the cage, whose count is 1,
    // and three blues then stand in line, so goalsMet has to come in place of outOfMoves.
    TestBoard level("bCb~/####/~~~~/rgrr");
    level.whereRecord(
        'C', R"({"type": "match_object", "color": "blue", "modifierType": "timelock", "modifierData": 1})");
    level.goal("match_object", 3, "blue").moves(1);
    EndDiary diary(level);
    level.swap(0, 0, Right);
    EXPECT_THAT(diary.take(), testing::StartsWith("firstMove goalsMet"));
}

TEST(Winning, the_bonus_pays_for_the_moves_that_are_left) {
    TestBoard level("rgrr");
    EndDiary diary(level);
    // One move of six is used and the other 5 pay at least 300 each: 60 + 1500 = 1560 passes the
    // second threshold but not the third.
    level.goal("match_object", 3, "red").moves(6).set("scores", "[10, 1500, 999999]").swap(0, 0, Right);
    EXPECT_EQ(diary.take(), "firstMove goalsMet fanfare bonusComplete endLevel completed");
    EXPECT_EQ(level->matchManager().finalMovesLeft(), 5);
    EXPECT_EQ(level->matchManager().moveLeft(), 0);
    EXPECT_GE(level->score(), 60 + 5 * 300);
    EXPECT_EQ(level->getStars(), 2);

    level.game().resetForReplay(1);
    EXPECT_EQ(level->getStars(), 0);
}

TEST(Winning, on_screen_it_waits_for_the_customers_and_for_the_fanfare) {
    TestBoard level("rgrr");
    EndDiary diary(level);
    level.goal("match_object", 3, "red").options({.ceremonies = true}).swap(0, 0, Right);
    EXPECT_EQ(diary.take(), "firstMove goalsMet callout");

    // With ceremonies on, the round stops until this is reported, and later until the end of the
    // animation is. A second report must not bring a second fanfare or a second endLevel.
    for (int twice = 0; twice < 2; ++twice) level->matchManager().setObjectiveViewCleared();
    level.game().advanceTime();
    EXPECT_EQ(diary.take(), "fanfare bonusComplete");

    for (int twice = 0; twice < 2; ++twice) level->matchManager().endGameAnimationComplete();
    level.game().advanceTime();
    EXPECT_EQ(diary.take(), "endLevel completed");
}

TEST(Winning, skipping_the_fanfare_wins_once) {
    TestBoard level("rgrr");
    level.goal("match_object", 3, "red").options({.ceremonies = true}).swap(0, 0, Right);
    // Joins after the swap, so goalsMet and callout are not in its text. Skipping leaves out
    // bonusComplete, and failGame after the win must add nothing.
    EndDiary diary(level);
    level->matchManager().setObjectiveViewCleared();
    level->matchManager().skipFanfare();
    level->matchManager().endGameAnimationComplete();
    level->matchManager().failGame();
    level.game().advanceTime();
    EXPECT_EQ(diary.take(), "fanfare endLevel completed");
}

TEST(Winning, by_the_opening_cascade_costs_no_life) {
    TestBoard level("rrr");
    EndDiary diary(level);
    level.goal("match_object", 3, "red").start();
    // There is no firstMove, because the player has not moved yet; that announcement is the one
    // this win must not make.
    EXPECT_EQ(diary.take(), "goalsMet fanfare bonusComplete endLevel completed");
}

TEST(Winning, a_special_piece_that_cannot_be_hit_does_not_hold_up_the_end) {
    TestBoard level("rgrrF");
    // The chamber keeps the breaker from being set off. An end that went on until no special piece
    // was left would go round again and again, which the bound on totalMatches would show.
    level.whereRecord('F', R"({"type": "row_breaker", "color": "blue", "modifierType": "cryo_chamber"})");
    level.goal("match_object", 3, "red").moves(1).swap(0, 0, Right);
    EXPECT_TRUE(level->matchManager().ended());
    EXPECT_LT(level->tally.totalMatches, 10);
}

TEST(Winning, a_forced_win_waits_for_the_move_to_end) {
    TestBoard level("rgrr");
    level.set("scores", "[1000, 2000, 3000]").start().game().swipe({0, 0}, Right);
    EndDiary diary(level);
    // The argument counts from nought: 1 stands for the second threshold and ends in two stars,
    // which the 60 points of the match could not earn.
    level->matchManager().forceStarWin(1);
    level->matchManager().forceWin();
    EXPECT_EQ(diary.take(), "");
    level.game().advanceTime();
    EXPECT_EQ(diary.take(), "firstMove goalsMet endLevel completed");
    EXPECT_EQ(level->getStars(), 2);
}

TEST(Winning, a_forced_fanfare_waits_for_no_customer_and_pays_the_bonus) {
    TestBoard level(TWO_MOVES);
    level.moves(3).options({.ceremonies = true, .shuffles = false}).start();
    EndDiary diary(level);
    level->matchManager().forceFanfare();
    level.game().advanceTime();
    // The fanfare comes before the callout here, the reverse of an ordinary win, and
    // setObjectiveViewCleared is not needed. The end of the animation still has to be reported.
    EXPECT_EQ(diary.take(), "goalsMet fanfare callout bonusComplete");
    EXPECT_GE(level->score(), 3 * 300);

    level->matchManager().endGameAnimationComplete();
    level.game().advanceTime();
    EXPECT_EQ(diary.take(), "endLevel completed");
}

TEST(Losing, a_forced_loss_makes_the_offer_once_with_moves_to_spare) {
    TestBoard level(TWO_MOVES);
    EndDiary diary(level);
    for (int twice = 0; twice < 2; ++twice) level->matchManager().forceLose();
    level->resettle();
    level.game().advanceTime();
    EXPECT_EQ(diary.take(), "outOfMoves");
    EXPECT_FALSE(level->interactable());
}

TEST(Losing, a_round_that_is_put_away_in_the_middle_of_a_move_keeps_only_its_result) {
    TestBoard level("~~bb~/rgrrb");
    SlowStage stage;
    level.goal("match_object", 9, "red").start().game().setStage(&stage);
    Board& board = *level.swap(0, 0, Right);
    stage.passes[0]();
    board.advanceTime();
    board.matchManager().failGame();
    board.resetForSkip();

    // This callback belongs to a round that has been put away, so it must not carry the cascade
    // on: there is no third pass, and the score stays at the 60 of the reds, without the 120 of
    // the blues. The goals, unlike the score, are back at 0.
    stage.passes[1]();
    board.advanceTime(1);
    EXPECT_EQ(stage.passes.size(), 2u);
    EXPECT_TRUE(board.objects().empty());
    EXPECT_EQ(board.goals[0].current, 0);
    EXPECT_EQ(board.score(), 60);
}

TEST(Losing, out_of_moves_the_player_may_play_on_without_paying_again) {
    TestBoard level(TWO_MOVES);
    EndDiary diary(level);
    MatchManager& match = level.moves(1).swap(0, 1, Right)->matchManager();
    EXPECT_EQ(diary.take(), "firstMove outOfMoves");
    EXPECT_FALSE(level->interactable());

    // Buys one more move. The next text then has outOfMoves but no firstMove, which shows that the
    // player does not pay for a start again.
    match.keepPlaying(1);
    level.game().advanceTime();
    level.swap(0, 0, Right);
    EXPECT_EQ(diary.take(), "outOfMoves");
    EXPECT_EQ(match.numFails(), 2);

    for (int twice = 0; twice < 2; ++twice) match.failGame();
    match.keepPlaying(5);
    EXPECT_EQ(diary.take(), "endLevel failed");
    EXPECT_EQ(match.gameState(), GameState::GAME_OVER);
    EXPECT_EQ(match.numFails(), 0);
}

TEST(Losing, playing_on_with_no_moves_offers_again_up_to_the_last_price) {
    TestBoard level(TWO_MOVES);
    level.moves(1).swap(0, 1, Right);
    // With no moves granted the round is out of moves again each time. One fail before the loop
    // and nine in it could make 10, but the count stops at the cap.
    for (int offer = 0; offer < 9; ++offer) {
        level->matchManager().keepPlaying(0);
        level.game().advanceTime();
    }
    EXPECT_EQ(level->matchManager().numFails(), MatchManager::NUM_FAILS_CAP);
}

TEST(Losing, leaving_in_the_middle_of_a_winning_move_stays_a_loss) {
    TestBoard level("rgrr");
    SlowStage stage;
    level.goal("match_object", 3, "red").start().game().setStage(&stage);
    level.swap(0, 0, Right)->matchManager().failGame();
    // Without a stage nothing holds the pass open, so the winning match can run to its end. The
    // loss that was already declared has to stand.
    level.game().setStage(nullptr);
    level.game().advanceTime();
    EXPECT_EQ(level->matchManager().gameState(), GameState::GAME_OVER);
}

TEST(Limits, gifts_and_hard_days_change_the_moves_of_one_round_only) {
    // From the default of 20, a gift of 3 makes 23 and a cut of 3 makes 17, while a cut of 50
    // stops at 1. The replay starts from 20 again; adding to the round before it would make 26.
    const std::pair<RoundOptions, int> cases[]{
        {{.extraMoves = 3}, 23}, {{.movesToReduce = 3}, 17}, {{.movesToReduce = 50}, 1}};
    for (const auto& [options, moves] : cases) {
        TestBoard level(TWO_MOVES);
        level.options(options).load().game().resetForReplay(1);
        EXPECT_EQ(level->matchManager().moveLeft(), moves);
    }
}

TEST(Stars, each_threshold_that_is_reached_is_one) {
    TestBoard level(TWO_MOVES);
    level.set("scores", "[1000, 2000, 3000]");
    for (const auto& [score, stars] : {std::pair{999, 0}, {1000, 1}, {2000, 2}, {5000, 3}}) {
        level->scoreManager().setScore(score);
        level->updateThreshold();
        EXPECT_EQ(level->getStars(), stars) << score;
    }
}

TEST(Boosters, that_were_chosen_wait_until_the_opening_cascade_is_over) {
    TestBoard level("rrr");
    // Has to come between load and start. A rainbow laid down before the cascade would replace one
    // of the three reds, and the other two would then stay on the board.
    level.refill("gby").load().game().pregameBoosters().add({GameObjectType::RAINBOW});
    EXPECT_EQ(std::ranges::count(level.start().picture(), '*'), 1);
    EXPECT_EQ(level.picture().find('r'), std::string::npos);
}

TEST(Limits, a_level_without_one_is_out_of_moves_at_once) {
    EXPECT_EQ(board(TWO_MOVES).set("limit", "[]")->matchManager().gameState(), GameState::GAME_OVER);
}

TEST(Shuffling, a_board_without_a_move_gets_one_and_only_fruit_changes_places) {
    TestBoard level("rgrr#/#####/ybp|y/poyob");
    // options({}) leaves shuffling on, and once the reds are gone there is no move left. In the
    // picture below ? accepts any fruit, while the breaker, the bricks and the ~ pieces must be
    // where they were.
    level.options({}).swap(0, 3, Right);
    EXPECT_EQ(level->getShuffles(), 1);
    EXPECT_TRUE(level->interactable());
    EXPECT_TRUE(level->boardMoveMaker().hasValidMove());
    EXPECT_FALSE(level->boardMatcher().hasMatchesOnBoard());
    level.becomes("?~~~#/#####/???|?/?????");
}

TEST(Shuffling, a_layout_without_a_move_is_mixed_unseen_and_never_into_a_match) {
    TestBoard level("rgbr/gbrg/ypoy");
    level.options({}).load();
    for (int seed = 0; seed < 40; ++seed) {
        level.game().resetForReplay(seed);
        // These checks go through game().board() because the arrow would start the round, and the
        // layout has to be playable before that. Mixing at this stage does not count as a shuffle.
        EXPECT_TRUE(level.game().board().boardMoveMaker().hasValidMove());
        EXPECT_FALSE(level.game().board().boardMatcher().hasMatchesOnBoard());
        EXPECT_EQ(level->getShuffles(), 0);
    }
}

TEST(Shuffling, when_nothing_helps_the_level_ends_once) {
    TestBoard level("rgrr");
    EndDiary diary(level);
    level.options({}).swap(0, 0, Right)->matchManager().failGame();
    EXPECT_EQ(diary.take(), "firstMove endLevel directFail failed");
}

TEST(Shuffling, a_hopeless_layout_is_lost_when_it_starts) {
    TestBoard level("rgb");
    EndDiary diary(level);
    level.options({}).load();
    // Loading announces nothing. The arrow in the next line starts the round and brings the loss
    // with it, so these three checks depend on their order.
    EXPECT_EQ(diary.take(), "");
    EXPECT_EQ(level->matchManager().gameState(), GameState::SHUFFLE_FAIL);
    EXPECT_EQ(diary.take(), "endLevel directFail");
}

TEST(Undo, brings_back_every_layer_and_the_move_but_costs_no_second_life) {
    TestBoard level("K~~~/rgrr");
    level.tiles("..../..T.")
        .where('T', "clearable")
        .where('K', "crate", {}, 1)
        .options({.undo = true, .shuffles = false});
    EndDiary diary(level);
    EXPECT_FALSE(level->undoMove());
    level.swap(1, 0, Left).becomes("..../....", 10);

    EXPECT_TRUE(level->undoMove());
    level.game().advanceTime();
    level.becomes("K~~~/rgrr").becomes("..../..T.", 10);
    EXPECT_EQ(level->matchManager().moveLeft(), 20);
    level.swap(1, 0, Left).becomes("K~~~/g~~~");
    // The diary has not been emptied since the start, so this single firstMove covers the swap
    // before the undo and the one after it.
    EXPECT_EQ(diary.take(), "firstMove");
}

TEST(Undo, takes_the_pieces_out_of_the_glass_again_unless_it_has_been_emptied) {
    TestBoard level("rgrr");
    // Four reds are asked for and three will come, so the round stays open and the move can be
    // taken back.
    level.goal("match_object", 4, "red").goal("clearable", 1).tiles("..T.").where('T', "clearable");
    level.refill("*yo").options({.undo = true, .shuffles = false}).swap(1, 0, Left).becomes("g*yo");
    const int score = level->score();
    EXPECT_EQ(level->goals[0].current, 3);

    EXPECT_TRUE(level->undoMove());
    // The reds leave the count again, but the clearable goal was already complete and stays so,
    // although its tile was part of the same move.
    EXPECT_EQ(level->goals[0].current, 0);
    EXPECT_TRUE(level->goals[1].isComplete());
    EXPECT_LT(level->score(), score);
    level.swap(1, 0, Left).becomes("g*yo");  // after the undo, the same refill drops in again
    EXPECT_EQ(level->goals[0].current, 3);
    EXPECT_EQ(level->score(), score);
}

}  // namespace
}  // namespace test
