// The levels that ship, played by the game's own player.
#include "board/ai/AIBatch.h"
#include "support/ShippedLevels.h"
#include "support/TestBoard.h"

#include <fstream>

namespace test {
namespace {

using namespace game;

constexpr int GAMES = 300;

std::shared_ptr<const LevelPlan> planOf(int id) {
    return LevelPlan::of(shippedLevel(id), boardConfig());
}

std::optional<double> promisedWinRate(int id) {
    std::ifstream table("content/levels/README.md");
    for (std::string row; std::getline(table, row);) {
        int level = 0;
        int percent = 0;
        if (std::sscanf(row.c_str(), "| %d | %d%%", &level, &percent) == 2 && level == id)
            return percent / 100.0;
    }
    return std::nullopt;
}

class World1 : public testing::TestWithParam<int> {};

TEST_P(World1, a_level_is_won_as_often_as_promised_and_every_win_has_a_star) {
    const std::optional<double> promised = promisedWinRate(GetParam());
    ASSERT_TRUE(promised) << "content/levels/README.md has no row for it";

    const std::vector<AIGameResult> games = AIBatch{.level = planOf(GetParam()), .games = GAMES}.play();
    const double rate = double(std::ranges::count(games, true, &AIGameResult::state)) / GAMES;
    // Any change to the rules deals other games, so leave room for chance.
    const double chance = 3 * std::sqrt(*promised * (1 - *promised) / GAMES);
    EXPECT_NEAR(rate, *promised, chance + 0.01);
    EXPECT_EQ(std::ranges::count(games, true, &AIGameResult::directFail), 0);
    EXPECT_TRUE(
        std::ranges::none_of(games, [](const AIGameResult& game) { return game.state && game.stars == 0; }));
}

INSTANTIATE_TEST_SUITE_P(Levels, World1, testing::Range(1, 21), testing::PrintToStringParamName());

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
            rt::Random ties(seed);
            const Move hint = game.board().boardMoveMaker().getAIMove(ties).value();
            EXPECT_THAT((std::array{hint.from, hint.to()}),
                        testing::UnorderedElementsAre(move.from, move.to()))
                << "level " << level << ", seed " << seed;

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
