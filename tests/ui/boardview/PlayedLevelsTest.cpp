#include "board/ai/AIPlayer.h"
#include "support/PieceLevels.h"
#include "support/RandomLevel.h"
#include "ui/boardview/OnScreen.h"

using namespace game;

namespace {

std::string piecesOf(const Board& board) {
    std::string pieces;
    board.forEachObject([&](const GameObject& piece) {
        pieces += piece.cell().position() + ":" + piece.definition().id.text() +
                  std::to_string(piece.layerCount()) + " ";
    });
    return pieces;
}

// Plays a level twice with the same seed: without graphics, and on screen.
struct PlayedLevels : test::OnScreen {
    void playBothWays(const std::shared_ptr<const LevelPlan>& level, std::uint64_t seed) {
        GameController unseen;
        unseen.loadLevel(level, {.seed = seed});
        const AIGameResult expected = AIPlayer(unseen, AIStyle::Weighing).aiPlayOneGame();
        if (expected.score > 1'000'000)
            return;  // fruit of one colour, whose cascades would take hours on screen
        ++played;

        showLevel(level, seed);
        AIPlayer player(game(), AIStyle::Weighing);
        for (int move = 1; player.makeMove() && !HasFailure(); ++move) {
            settle();
            // The check waits until nothing wobbles. Most moves skip it, so that some come during a wobble.
            if (move % 4 == 0) expectSpritesToAgreeWithTheModel();
        }
        expectSpritesToAgreeWithTheModel();
        EXPECT_EQ(game().matchManager().complete(), expected.state);
        EXPECT_EQ(game().board().score(), expected.score);
        EXPECT_EQ(piecesOf(game().board()), piecesOf(unseen.board()));
    }

    int played = 0;
};

TEST_F(PlayedLevels, the_first_world_is_the_same_game_on_screen_and_shows_what_the_rules_hold) {
    for (int id = 1; id <= 20 && !HasFailure(); ++id) {
        SCOPED_TRACE("level " + std::to_string(id));
        playBothWays(planOf(id), 40 + id);
    }
}

TEST_F(PlayedLevels, so_is_the_small_level_of_every_piece) {
    for (const auto& [name, level] : test::pieceLevels()) {
        SCOPED_TRACE(name);
        playBothWays(LevelPlan::of(level, test::boardConfig()), 1);
    }
}

// PIECE_FILMS=folder writes a picture of each piece's level. With PIECE_FILM=name, it films that level for
// twelve seconds.
TEST_F(PlayedLevels, can_be_filmed) {
    const char *folder = std::getenv("PIECE_FILMS"), *only = std::getenv("PIECE_FILM");
    if (!folder) GTEST_SKIP();
    for (const auto& [name, level] : test::pieceLevels()) {
        if (only && name != only) continue;
        showLevel(LevelPlan::of(level, test::boardConfig()), 1);
        ground.wait(2);
        AIPlayer player(game(), AIStyle::Weighing);
        for (int frame = 1000; frame < (only ? 1060 : 1001); ++frame) {
            ground.savePicture(std::string(folder) + "/" + name + std::to_string(frame) + ".png");
            player.makeMove();
            ground.wait(0.2);
        }
    }
}

TEST_F(PlayedLevels, so_are_levels_that_no_designer_would_make) {
    std::vector<int> seeds{1725};  // with this seed, two pieces are thrown into one cell
    for (int seed = 1; seed <= 40; ++seed) seeds.push_back(seed);
    for (const int seed : seeds) {
        if (HasFailure()) return;
        SCOPED_TRACE("random level " + std::to_string(seed));
        try {
            playBothWays(LevelPlan::of(test::randomLevel(seed), test::boardConfig()), seed);
        } catch (const rt::LoadError&) {  // the level cannot be played at all
        }
    }
    EXPECT_GT(played, 30);
}

}  // namespace
