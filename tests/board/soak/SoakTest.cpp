// No level, however odd, may hang, crash, or end as neither won nor lost. And a game must go the same way
// with a stage as without one. The usual run is short. For a long one, best under the sanitizers:
//
//     SOAK_FIRST=1 SOAK_LEVELS=20000 build/check/tests/board --gtest_filter='Soak.*random*'
//
// SOAK_PRINT=1 prints each level before it is played.
#include "board/ai/AIPlayer.h"
#include "board/soak/MirrorStage.h"
#include "data/formats/Json.h"
#include "support/Hand.h"
#include "support/RandomLevel.h"
#include "support/TestBoard.h"

#include <iostream>

namespace test {
namespace {

using namespace game;

std::uint64_t setting(const char* name, std::uint64_t usual) {
    const char* text = std::getenv(name);
    return text ? std::strtoull(text, nullptr, 10) : usual;
}

// How a game ended, and what it left on the board.
std::string outcomeOf(const Board& board) {
    const MatchManager& match = board.matchManager();
    std::string outcome = std::string(nameOf(match.gameState())) + " after " +
                          std::to_string(match.finalMove()) + " moves with " + std::to_string(board.score()) +
                          " points:";
    board.forEachObject(
        [&](const GameObject& object) { outcome.append(" ").append(object.definition().id); });
    return outcome;
}

bool isDecided(const MatchManager& match) {
    return match.complete() ? match.ended() : !match.playing();
}

bool isOver(const Board& board) {
    const MatchManager& match = board.matchManager();
    if (match.wasCutShort()) return match.ended();  // the skip button stops the board where it is
    return isDecided(match) && board.settled() && !board.isShowingPass();
}

// Buys more moves when they have run out, at most twice.
void buyMoves(Board& board) {
    MatchManager& match = board.matchManager();
    if (match.numFails() <= 2 && !match.playing() && isOver(board))
        match.keepPlaying(2, std::array{GameObjectType::RAINBOW, GameObjectType::ROCKET});
}

// Takes, aims and puts back boosters at any moment, also while the board is busy or after the round.
void useBoosters(Hand& hand, const Board& board, rt::Random& whim) {
    constexpr int STOCK = 12;
    if (whim.chance(0.4)) hand.step();
    if (!hand.holding() && hand.used < STOCK && whim.chance(0.08))
        hand.take(whim.chance(0.05) ? BoosterType::PLUS_EXTRA_MOVES
                                    : whim.pick(BoosterType::MID_GAME_BOOSTERS));
    if (whim.chance(0.5)) hand.tap(whim.below(board.width()), whim.below(board.height()));
    if (whim.chance(hand.activated() ? 0.01 : 0.05)) hand.putBack();
}

// Between the AI's moves: an undo, a shuffle, a tap or a swipe at random.
void meddle(GameController& game, rt::Random& whim) {
    Board& board = game.board();
    if (!board.interactable()) return;
    const Cell cell{whim.below(board.width()), whim.below(board.height())};
    switch (whim.below(40)) {
    case 0: board.undoMove(); break;
    case 1: board.noMoves(); break;
    case 2: game.tap(cell); break;
    case 3:
    case 4: game.swipe(cell, whim.pick(SIDES)); break;
    }
}

// What a developer's menu and the skip button may do, at any moment.
void interfere(MatchManager& match, rt::Random& whim) {
    switch (whim.below(1500)) {
    case 0: match.forceWin(); break;
    case 1: match.forceFanfare(); break;
    case 2: match.forceLose(); break;
    case 3: match.failGame(); break;
    case 4: match.plusExtraMoves(); break;
    }
    if (whim.chance(0.005)) match.skipFanfare();
}

enum class Player { OnlySwaps, Meddles };

// Plays a game frame by frame, with hints and ceremonies, on a slow stage. Returns the outcome.
std::string playOnStage(std::shared_ptr<const LevelPlan> level, std::uint64_t seed, AIStyle style,
                        Player kind) {
    constexpr int MOST_FRAMES = 1'000'000;
    MirrorStage stage;
    const auto game = std::make_unique<GameController>();
    game->setStage(&stage);
    game->godModeEnabled = true;
    game->loadLevel(std::move(level), {.seed = seed, .ceremonies = true, .undo = true});
    if (kind == Player::Meddles) game->pregameBoosters().add({GameObjectType::MAGNET, 2, seed % 2 == 0});

    rt::Random pace(seed);
    AIPlayer player(*game, style);
    Hand hand(game->board(), Hand::Effects::StepByStep);
    game->board().start();
    for (int frame = 0; frame < MOST_FRAMES && !isOver(game->board()); ++frame) {
        game->advanceTime(pace.uniform() + 0.01);
        if (pace.chance(0.7)) stage.release();
        if (kind == Player::Meddles) {
            buyMoves(game->board());
            useBoosters(hand, game->board(), pace);
            meddle(*game, pace);
            interfere(game->matchManager(), pace);
        }
        if (!hand.holding() && pace.chance(0.2)) player.makeMove();
        if (game->matchManager().complete() && pace.chance(0.1))
            game->matchManager().endGameAnimationComplete();
    }
    EXPECT_TRUE(isOver(game->board())) << "stuck in " << game->board().getCurrentState();
    EXPECT_EQ(stage.difference(), "");
    return outcomeOf(game->board());
}

struct Tally {
    int games = 0, won = 0, refusedLevels = 0;
    long moves = 0;
};

class Soak : public testing::Test {
protected:
    // Plays three games without a stage, then the third again on a stage, where it must end the same way. The
    // fifth game is on a stage, too, and uses boosters.
    void play(const rt::Value& record, std::uint64_t seed) {
        const auto& config = seed % 2 ? _usual : _withSwitches;
        const std::shared_ptr<const LevelPlan> level = LevelPlan::of(record, config);
        const AIStyle style = seed % 3 ? AIStyle::Weighing : AIStyle::Random;
        _game->loadLevel(level);
        for (std::uint64_t round = seed - 2; round != seed + 1; ++round) {
            _game->resetForReplay(round);
            tally.won += AIPlayer(*_game, style).aiPlayOneGame().state;
            tally.moves += _game->matchManager().finalMove();
            ++tally.games;
            ASSERT_TRUE(isDecided(_game->matchManager())) << "stuck in " << _game->board().getCurrentState();
        }

        EXPECT_EQ(playOnStage(level, seed, style, Player::OnlySwaps), outcomeOf(_game->board()));
        playOnStage(level, seed, style, Player::Meddles);
        tally.games += 2;
    }

    Tally tally;

private:
    std::shared_ptr<const BoardConfig> _usual = boardConfig();
    std::shared_ptr<const BoardConfig> _withSwitches =
        boardConfig({.powerup_direction_change = true, .magnetOn = true, .krzdGreaseSwarm = true});
    std::unique_ptr<GameController> _game = std::make_unique<GameController>();
};

TEST_F(Soak, every_random_level_is_won_or_lost_and_the_same_on_a_stage) {
    const std::uint64_t first = setting("SOAK_FIRST", 1), count = setting("SOAK_LEVELS", 150);
    for (std::uint64_t seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("SOAK_FIRST=" + std::to_string(seed));
        const rt::Value level = randomLevel(seed);
        if (setting("SOAK_PRINT", 0)) std::cout << seed << ' ' << level << std::endl;
        try {
            play(level, seed);
        } catch (const rt::LoadError& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr("would fall for ever"));
            ++tally.refusedLevels;
        }
    }
    std::cout << tally.games << " games; of those without a stage " << tally.won << " won, with "
              << tally.moves << " moves in all; " << tally.refusedLevels << " levels refused\n";
}

}  // namespace
}  // namespace test
