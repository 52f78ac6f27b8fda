/*
 * Plays each level twice from the same seed, first on a bare controller and then through the
 * screen, and expects both games to end in the same state with the same score and pieces.
 */
#include "board/ai/AIPlayer.h"
#include "boardview/OnScreen.h"

using namespace game;

namespace {

struct PlayedLevels : test::OnScreen, testing::WithParamInterface<int> {};

// Spells out place, kind and layers of each piece in the order the board visits them, so two
// boards give equal strings only if that order agrees too.
std::string piecesOf(const Board& board) {
    std::string pieces;
    board.forEachObject([&](const GameObject& piece) {
        pieces += piece.cell().position() + ":" + piece.definition().id.text() +
                  std::to_string(piece.layerCount()) + " ";
    });
    return pieces;
}

TEST_P(PlayedLevels, end_on_screen_as_they_do_without_one_and_show_what_the_rules_hold) {
    const std::uint64_t seed = 40 + GetParam();
    GameController unseen;
    unseen.loadLevel(planOf(GetParam()), {.seed = seed});
    const AIGameResult expected = AIPlayer(unseen, AIStyle::Weighing).aiPlayOneGame();

    showLevel(GetParam(), seed);
    AIPlayer player(game(), AIStyle::Weighing);
    for (int move = 1; player.makeMove() && !HasFailure(); ++move) {
        settle();
        if (move % 4 == 0) expectSpritesToAgreeWithTheModel();  // in between, moves come in mid-wobble
    }
    // The last move need not be a multiple of four, so the final board gets a check of its own.
    expectSpritesToAgreeWithTheModel();
    EXPECT_EQ(game().matchManager().complete(), expected.state);
    EXPECT_EQ(game().board().score(), expected.score);
    EXPECT_EQ(piecesOf(game().board()), piecesOf(unseen.board()));
}

INSTANTIATE_TEST_SUITE_P(World1, PlayedLevels, testing::Range(1, 21));

}  // namespace
