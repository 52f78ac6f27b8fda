/*
 * Plays special levels on the real screen with AIPlayer and checks that they are won with the
 * score that the same player gets on a GameController without a screen. The unseen game is played
 * first, from the seed of the board on screen, and its result is what the watched game must match.
 * While watching, the test also gathers the states of the rival and reports a board that stays
 * blocked too long.
 */
#include "board/ai/AIPlayer.h"
#include "board/session/GameController.h"
#include "features/level/round/BoardService.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "support/ModeLevels.h"
#include "support/Player.h"
#include "ui/cast/customers/ObjectiveView.h"

#include <gmock/gmock.h>

#include <set>

namespace {

using namespace game;

constexpr int LONGEST_HOLD_FRAMES = 600;

struct ModeCase {
    const char* name;
    // A function rather than a value, so the level is built when the test runs and not when the
    // cases are registered.
    std::function<rt::Value()> level;
    const char* rival;
    // May be left empty, and then the superset check passes whatever was seen.
    std::vector<std::string> statesToSee;
};

// GoogleTest finds this by its name and uses it to print the parameter in messages.
void PrintTo(const ModeCase& mode, std::ostream* out) {
    *out << mode.name;
}

class ModesOnScreen : public testing::TestWithParam<ModeCase> {
protected:
    // Plays until the level is over. Returns the states that the rival went through.
    std::set<std::string> watch() {
        std::set<std::string> states;
        AIPlayer player(Singleton::gameController(), AIStyle::Weighing);
        int heldFor = 0;
        // Runs on every poll and does the playing as well as the checking: it notes the rival's
        // state before the next move can change it.
        const auto isOver = [&] {
            const MatchManager& match = game.board().matchManager();
            if (const auto* rival = dynamic_cast<ObjectiveView*>(game.find(GetParam().rival)))
                states.insert(rival->currentState());
            const bool waitsForCast = !game.board().isShowingPass() && !game.board().interactable();
            // Counts polls in a row, so one free moment starts it again at 0. Testing for equality
            // reports a long hold once, at 600, and not again at 601.
            heldFor = waitsForCast ? heldFor + 1 : 0;
            EXPECT_NE(heldFor, LONGEST_HOLD_FRAMES)
                << "the board waits for " << game.board().getCurrentState();
            player.makeMove();
            // A level that is complete but not ended keeps the watch going, so states shown after
            // the win, such as knockout, can still be seen.
            return match.ended() || !(match.playing() || match.complete());
        };
        EXPECT_TRUE(game.waitUntil(isOver, test::Player::A_LONG_LEVEL));
        return states;
    }

    test::Player game;
};

TEST_P(ModesOnScreen, are_won_by_the_games_own_player_with_the_same_result_as_unseen) {
    LevelDef level = readLevel(GetParam().level());
    level.setMoves(99);
    game.toHub(6);
    test::bus().send(NotificationType::START_GAME, {level});
    // An assertion that stops the test, because all that follows needs the board.
    ASSERT_TRUE(game.waitUntil([this] {
        // The game must not depend on the random numbers that home and the loader have used.
        game.runtime().random() = rt::Random(3);
        return game.shows("board");
    }));
    game.waitForTheBoard();
    GameController unseen;
    // Sharing the seed gives both games the same random start; without it the scores could not be
    // compared.
    unseen.loadLevel(BoardService::instance().planOf(level), {.seed = game.board().options().seed});
    const AIGameResult expected = AIPlayer(unseen, AIStyle::Weighing).aiPlayOneGame();

    // watch() plays the level to its end, so the checks below depend on it running first.
    EXPECT_THAT(watch(), testing::IsSupersetOf(GetParam().statesToSee));
    EXPECT_TRUE(game.board().matchManager().complete());
    EXPECT_EQ(game.board().score(), expected.score);
    EXPECT_TRUE(game.waitFor("PostGameRevampPopup"));
    EXPECT_EQ(game.complaints(), std::vector<std::string>{});
}

INSTANTIATE_TEST_SUITE_P(
    , ModesOnScreen,
    testing::Values(
        ModeCase{"boss",
                 [] { return test::bossLevel().set("movesToTrigger", 1); },
                 "boss",
                 {"telegraph", "attack", "knockout"}},
        ModeCase{
            "boss_who_returns", [] { return test::bossLevel("bossOstrich", "row"); }, "boss", {"returnWait"}},
        ModeCase{"fire", test::fireLevel, "nobody"},
        ModeCase{"runner", test::runnerLevel, "runner", {"chase_01", "run_in_with_pimble", "win"}},
        ModeCase{"path", test::pathLevel, "nobody"}),
    [](const auto& info) { return std::string(info.param.name); });

}  // namespace
