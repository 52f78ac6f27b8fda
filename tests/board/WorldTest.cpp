// The levels that ship, played by the game's AI.
#include "board/ai/AIBatch.h"
#include "board/definitions/LevelDef.h"
#include "board/objectives/runner/KRZDManager.h"
#include "data/formats/Json.h"
#include "support/ShippedLevels.h"
#include "support/TestBoard.h"
#include "support/levels/Explorer.h"
#include "support/levels/LevelRules.h"

#include <fstream>
#include <sstream>

namespace test {
namespace {

using namespace game;

// With this many games, three standard deviations are at most 3 * sqrt(0.25 / 300), about 0.087,
// so a rate near one half is the loosest check.
constexpr int GAMES = 300;

std::shared_ptr<const LevelPlan> planOf(int id) {
    return LevelPlan::of(shippedLevel(id), boardConfig());
}

// The path is relative, so the tests have to run from the directory that holds content/.
rt::Value levelConfig(const std::string& name) {
    std::ostringstream text;
    text << std::ifstream("content/config/level/" + name + ".json").rdbuf();
    return rt::parseJson(text.str());
}

// A lost game may have no stars; state is what tells a win from a loss.
bool isWonWithoutAStar(const AIGameResult& game) {
    return game.state && game.stars == 0;
}

class World1 : public testing::TestWithParam<int> {};

TEST_P(World1, a_level_is_won_as_often_as_promised_and_every_win_has_a_star) {
    const double promised = LevelTable::read().rows().at(GetParam()).careful / 100.0;
    const std::vector<AIGameResult> games = AIBatch{.level = planOf(GetParam()), .games = GAMES}.play();
    const double rate = double(std::ranges::count(games, true, &AIGameResult::state)) / GAMES;
    // Any change to the rules changes the games that are played, so leave room for chance.
    const double chance = 3 * std::sqrt(promised * (1 - promised) / GAMES);
    // For a promise of 0.9 the chance is 3 * sqrt(0.09 / 300), about 0.052, so rates from about
    // 0.838 to 0.962 pass. The extra 0.01 matters at a promise of 1, where the chance is 0: two
    // lost games in 300 are still accepted.
    EXPECT_NEAR(rate, promised, chance + 0.01);
    EXPECT_EQ(std::ranges::count(games, true, &AIGameResult::directFail), 0);
    EXPECT_TRUE(std::ranges::none_of(games, isWonWithoutAStar));
}

// Range leaves out its end, so these are levels 1 to 20, each a test of its own that is named
// after its number.
INSTANTIATE_TEST_SUITE_P(Levels, World1, testing::Range(1, 21), testing::PrintToStringParamName());

// Checks each level against the rules, with its figures from content/levels/README.md. To see all faults, run
// `bench/board --report`.
TEST(AllLevels, are_measured_and_keep_to_the_rules_but_for_the_exceptions) {
    std::set<std::string> exceptions = knownFaults();
    // erase returns how many names it removed. A fault that is not on the list gives 0 and fails,
    // and so does a second fault under a name that was already struck off. What is left in the set
    // afterwards was not found in any level.
    for (const auto& [name, text] : allFaults(shippedLevels(), LevelTable::read()))
        EXPECT_TRUE(exceptions.erase(name)) << name << ": " << text;
    for (const std::string& mended : exceptions)
        ADD_FAILURE() << '"' << mended << "\" is mended: strike it off the exceptions";
}

// A few games of each level are enough to notice one that can no longer be won. The games of all levels
// together also show a small drift.
TEST(AllLevels, open_with_a_move_and_are_won_about_as_often_as_promised) {
    constexpr struct {
        AIStyle style;
        // Picks the column of the level table that this player is measured against, so one loop
        // serves both players.
        int LevelFigures::*percent;
        int games;
    } PLAYERS[]{{AIStyle::Weighing, &LevelFigures::careful, 8},
                {AIStyle::Middling, &LevelFigures::middling, 4}};
    const LevelTable table = LevelTable::read();
    const std::map<int, rt::Value> levels = shippedLevels();
    const auto game = std::make_unique<GameController>();
    for (const auto& [style, percent, games] : PLAYERS) {
        double surplus = 0, variance = 0;
        for (const auto& [id, level] : levels) {
            SCOPED_TRACE("level " + std::to_string(id));
            game->loadLevel(LevelPlan::of(level, boardConfig()));
            int wins = 0;
            for (int seed = 1; seed <= games; ++seed) {
                game->resetForReplay(seed);
                const AIGameResult result = AIPlayer(*game, style).aiPlayOneGame();
                EXPECT_GT(game->board().swapCount(), 0) << "it was over before the first move";
                EXPECT_FALSE(isWonWithoutAStar(result));
                wins += result.state;
            }
            // The wins of a level follow a binomial distribution with mean games * rate and
            // variance spread.
            const double rate = table.rows().at(id).*percent / 100.0, spread = games * rate * (1 - rate);
            const bool isCertain = style == AIStyle::Weighing;  // the careful player wins at least one game
            // Eight games at a rate of 0.9 give 7.2 - 3 * sqrt(0.72) - 2, about 2.65, so three
            // wins are needed. Four games at 0.5 give a negative bound, which max lifts to 0: such
            // a level cannot fail here by itself and counts through the sum below.
            EXPECT_GE(wins, std::max(double(isCertain), games * rate - 3 * std::sqrt(spread) - 2));
            surplus += wins - games * rate;
            variance += spread;
        }
        // Variances of independent games add up, so the sum over all levels has a far narrower
        // spread, relative to its size, than one level has. Surpluses and shortfalls of different
        // levels cancel out, and both directions of drift fail.
        EXPECT_LT(std::abs(surplus), 4 * std::sqrt(variance));
    }
}

// If the picture for a number of layers is missing, the piece looks as if it had no layers left.
TEST(AllLevels, have_a_picture_for_each_layer_of_a_piece) {
    const auto game = std::make_unique<GameController>();
    for (const auto& [id, level] : shippedLevels()) {
        game->loadLevel(LevelPlan::of(level, boardConfig()));
        game->board().forEachObject([id = id](const GameObject& piece) {
            // A piece that looks the same with one layer as with none has no damage to show and is
            // skipped. For the rest, the current picture must differ from the one for zero layers
            // as long as layers remain.
            const bool showsDamage = piece.textureName(1) != piece.textureName(0);
            if (!showsDamage || !piece.isActive(ComponentType::LAYERED) || piece.layerCount() <= 0) return;
            EXPECT_NE(piece.textureName(), piece.textureName(0))
                << "level " << id << ", " << piece.type().text() << " at " << piece.cell().position();
        });
    }
}

// For more games: `bench/board --explore`.
TEST(AllLevels, can_be_won_after_any_moves_and_take_nothing_that_was_not_hit) {
    constexpr int GAMES_A_LEVEL = 4;
    for (const auto& [id, level] : shippedLevels())
        EXPECT_THAT(explore(LevelPlan::of(level, boardConfig()), GAMES_A_LEVEL).faults, testing::IsEmpty())
            << "level " << id;
}

// Everything that a player could see or be paid for.
std::string accountOf(const Board& board) {
    std::ostringstream account;
    account << board.matchManager().moveLeft() << " moves, " << board.score() << " points, done to "
            << board.objectiveManager().calculateGoalsRemainingRatio() << ';';
    for (const LevelRequirementDef& goal : board.goals) account << ' ' << goal.current << '/' << goal.value;
    // An object is written by the id of its definition, not by its own object id, so a piece that
    // is put back under a new id still compares equal. The order in which forEachObject visits the
    // pieces is part of the text.
    board.forEachObject([&](const GameObject& object) {
        account << ' ' << object.definition().id.text() << '@' << object.cell().position() << ':'
                << object.explodeCount << nameOf(object.color()) << object.modifier.explodeCount;
    });
    return account.str();
}

// Counts the goals that are complete. Doubter compares this number before a move and after its
// undo.
int served(const Board& board) {
    return int(std::ranges::count_if(board.goals, &LevelRequirementDef::isComplete));
}

// Lets the game's AI play, and takes every third move back.
struct Doubter : private BoardListener {
    // The game is created by its member initializer before this body runs, so its bus is there to
    // listen to. The listener is registered once and the counters run on over all levels that are
    // played.
    Doubter() { listenTo(game->bus()); }

    void play(const rt::Value& level, std::uint64_t seed) {
        game->loadLevel(LevelPlan::of(level, boardConfig()), {.seed = seed, .undo = true});
        Board& board = game->board();
        AIPlayer player(*game, AIStyle::Weighing);
        board.start();
        game->advanceTime();
        for (int move = 0; board.interactable(); ++move) {
            const std::string before = accountOf(board);
            const int servedBefore = served(board);
            if (!player.makeMove()) break;
            game->advanceTime();
            // Moves 0, 3, 6 and so on up to 30 are taken back, at most eleven in a game. The
            // counter still goes up after an undo, so the next move stands and the game gets on. A
            // refused undo is not counted.
            if (move % 3 != 0 || move > 30 || !board.undoMove()) continue;
            game->advanceTime();
            ++undone;
            // A goal that stays complete after the undo changes the account through its counter,
            // so the two texts are compared only if as many goals are complete as before the move.
            if (served(board) == servedBefore) {
                EXPECT_EQ(accountOf(board), before);
            }
        }
    }

    std::unique_ptr<GameController> game = std::make_unique<GameController>();
    int undone = 0, won = 0, crackersLeft = 0;

private:
    // Runs during the game, when the goals are met, so the board is searched as it is at that
    // moment. A cracker with a layer count of 0 still counts as left.
    void onGoalsMet() override {
        ++won;
        game->board().forEachObject([this](const GameObject& object) {
            crackersLeft += object.is("cracker") && object.layerCount() >= 0;
        });
    }
};

TEST(AllLevels, take_back_with_a_move_all_that_it_brought) {
    Doubter doubter;
    for (const auto& [id, level] : shippedLevels()) {
        SCOPED_TRACE("level " + std::to_string(id));
        doubter.play(level, std::uint64_t(id));
    }
    // Guards against an empty success: if undoMove refused each time, no account would be compared
    // and the loop would pass.
    EXPECT_GT(doubter.undone, 1000);
}

TEST(AllLevels, are_won_only_without_a_cracker_left_that_came_back_with_a_move) {
    Doubter doubter;
    for (int seed = 1; seed <= 200; ++seed) doubter.play(shippedLevel(87), std::uint64_t(seed));
    EXPECT_GT(doubter.won, 50);
    EXPECT_EQ(doubter.crackersLeft, 0);
}

// Checks that the runner's head stays in its place, even when the pieces round him are turned or thrown.
struct HeadWatch : private BoardListener {
    // Keeps a reference to the board over many calls of loadLevel, so the controller has to go on
    // using the same Board object.
    explicit HeadWatch(GameController& game) : _board(game.board()) { listenTo(game.bus()); }

    int rests = 0, astray = 0;

private:
    void onBoardReady() override {
        // The cast is unchecked and holds only for a level whose mode is "krzd". The test below
        // loads no other.
        const GameObject* runner = static_cast<KRZDManager&>(_board.objectiveManager()).getSkidderRef();
        for (const rt::Name type : {GameObjectType::SKIDDER_HEAD, GameObjectType::SKIDDER_HEAD_SIDEWAYS}) {
            const GameObject* head = _board.getObjectByType(type);
            if (!head) continue;
            ++rests;
            // The missing runner is tested first because Hideout::of needs an object. A head
            // without a runner counts as astray.
            astray += !runner || Hideout::of(*runner).headCell() != head->cell();
        }
    }

    Board& _board;
};

TEST(AllLevels, with_a_runner_leave_his_head_where_he_is) {
    const auto game = std::make_unique<GameController>();
    HeadWatch watch(*game);
    for (const auto& [id, level] : shippedLevels()) {
        if (level["mode"].text() != "krzd") continue;
        const int before = watch.rests;
        game->loadLevel(LevelPlan::of(level, boardConfig()));
        for (int seed = 1; seed <= 40; ++seed) {
            game->resetForReplay(std::uint64_t(seed));
            AIPlayer(*game, AIStyle::Weighing).aiPlayOneGame();
        }
        // rests is a running total, hence the difference. More than 100 rests in 40 games show
        // that heads were really looked at; astray is set back to 0 so that a level answers for
        // itself alone.
        EXPECT_GT(watch.rests, before + 100) << "level " << id;
        EXPECT_EQ(std::exchange(watch.astray, 0), 0) << "level " << id;
    }
}

TEST(AllLevels, that_are_played_again_after_the_last_are_listed_with_their_difficulty_and_colours) {
    // Indexed by difficulty, with anything above 3 cut down to 3: 0 and 1 are easy, 2 is medium,
    // and a 5 lands in hard.
    constexpr const char* LISTS[]{"easy", "easy", "medium", "hard"};
    rt::Value expected;
    for (const auto& [id, record] : shippedLevels()) {
        const LevelDef level = readLevel(record);
        const bool isSpecial =
            level.mode == "boss_battle" || !level.findData("unlimited_booster").isNothing();
        // Levels 21 to 199 are listed, without boss battles and levels that hand out an unlimited
        // booster.
        if (id <= 20 || id >= 200 || isSpecial) continue;
        const char* list = LISTS[std::min(level.difficulty, 3)];
        expected.set(list, rt::Value(expected[list])
                               .add(rt::Value::object({{"levelId", id}, {"colors", record["colors"]}})));
    }
    EXPECT_EQ(levelConfig("LevelDifficultyConfig"), expected);
}

TEST(AllLevels, of_the_worlds_are_announced_as_hard_exactly_when_they_are) {
    const rt::Value announced = levelConfig("HardLevelConfig")["definitions"];
    for (const auto& [id, level] : shippedLevels()) {
        if (id > 200) continue;
        const int difficulty = level["difficulty"].toInt();
        // Difficulty 5 is announced as "Super Hard" and 3 as "Hard". Any other value, 4 included,
        // must come with no treatment text.
        EXPECT_EQ(announced[std::to_string(id)]["treatment"].text(), difficulty == 5   ? "Super Hard"
                                                                     : difficulty == 3 ? "Hard"
                                                                                       : "")
            << id;
    }
}

// The base is public, unlike in the listeners above, because the test itself calls listenTo.
struct MatchLog : BoardListener {
    void onMatch(const MatchCombo& match) override { types.push_back(match.type); }
    std::vector<MatchType> types;
};

TEST(Lessons, the_shape_that_a_level_teaches_is_one_swipe_away_and_the_first_hint_shows_it) {
    const struct {
        int level;
        Move move;
        MatchType earns;
    } LESSONS[]{
        {1, {{3, 3}, Down}, MatchType::MATCH_3},
        {2, {{4, 5}, Down}, MatchType::MATCH_4_ROW},
        {3, {{5, 3}, Left}, MatchType::MATCH_4_SQUARE},
        {5, {{2, 3}, Right}, MatchType::MATCH_L},
        {7, {{4, 6}, Down}, MatchType::MATCH_5},
        {8, {{6, 2}, Right}, MatchType::MATCH_LINEBREAKER_BOMB},
        {12, {{4, 5}, Down}, MatchType::MATCH_T},
        {19, {{3, 5}, Right}, MatchType::MATCH_RAINBOW_LINEBREAKER},
    };
    for (const auto& [level, move, earns] : LESSONS) {
        GameController game;
        game.loadLevel(planOf(level));
        for (int seed = 0; seed < 20; ++seed) {
            game.resetForReplay(seed);
            game.board().start();
            game.advanceTime();
            // The generator is seeded anew for each round, and all 20 seeds must lead to the same
            // hint, so the lesson cannot depend on luck. value() throws if there is no move at
            // all.
            rt::Random ties(seed);
            const Move hint = game.board().boardMoveMaker().getAIMove(ties).value();
            // A swap can be told from either of its two cells, so the pair is compared without
            // regard to order.
            EXPECT_THAT((std::array{hint.from, hint.to()}),
                        testing::UnorderedElementsAre(move.from, move.to()))
                << "level " << level << ", seed " << seed;

            // Made after the board has started, so it holds only what the swipe brings. Later
            // matches of the same swipe may be in it too, hence Contains.
            MatchLog log;
            log.listenTo(game.bus());
            game.swipe(move.from, move.direction);
            game.advanceTime();
            EXPECT_THAT(log.types, testing::Contains(earns)) << "level " << level << ", seed " << seed;
        }
    }
}

}  // namespace
}  // namespace test
