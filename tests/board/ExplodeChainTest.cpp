// What one hit does to a piece, to what lies over it, and to its neighbours.
#include "board/Hits.h"
#include "board/breaks/ObjectBreakerUtil.h"

namespace test {
namespace {

using namespace game;

// Defines a letter for red fruit under each of these covers, and 'K' for a crate.
TestBoard& covered(TestBoard& level) {
    // The last entry is spliced into the record as raw JSON, which is why the chamber states carry
    // their own quotes and the numbers do not.
    const std::tuple<char, const char*, const char*> covers[]{
        {'C', "timelock", "3"}, {'F', "cryo_chamber", "\"open\""}, {'Z', "cryo_chamber", "\"closed\""},
        {'S', "spinach", "0"},  {'H', "chocolate_modifier", "0"},
    };
    for (const auto& [letter, type, data] : covers)
        level.whereRecord(letter,
                          std::string(R"({"type": "match_object", "color": "red", "modifierType": ")") +
                              type + R"(", "modifierData": )" + data + "}");
    // The order for 99 reds lets a test read from the goal whether a broken fruit was counted.
    return level.where('K', "crate").goal("match_object", 99, "red");
}

TEST(AHit, from_a_special_piece_leaves_the_neighbours_alone) {
    for (const rt::Name powerup : {rt::Name(), GameObjectType::RAINBOW}) {
        // A plain hit on the green opens the chamber beside it; the same hit marked as coming from
        // a rainbow leaves it shut.
        TestBoard level("Fg");
        covered(level).at(1, 0).explodeFromPowerup = powerup;
        EXPECT_EQ(level.hit(1, 0).at(0, 0).hasModifier(), !powerup.empty());
    }
}

TEST(AHit, beside_a_cage_counts_after_a_match_but_not_after_a_combination) {
    for (const bool combination : {false, true}) {
        // The cage starts at 3. A direct match beside it takes it to 2, but when the hit is marked
        // as a combination too, that mark prevails and the cage keeps its 3.
        TestBoard level("Cg");
        covered(level).at(1, 0).explodeFromDirectMatch = true;
        level.at(1, 0).explodeFromSpecialCombo = combination;
        EXPECT_EQ(level.hit(1, 0).at(0, 0).getModifierLayer(), combination ? 3 : 2);
    }
}

TEST(AHit, reaches_a_cage_at_its_time_and_once_in_a_wave) {
    TestBoard level("C");
    // Both hits are only scheduled here, so the cage still shows 3 until time advances. They then
    // belong to one wave and together take a single layer.
    covered(level).at(0, 0).explode(0.5);
    level.at(0, 0).explode(0.7);
    EXPECT_EQ(level.at(0, 0).getModifierLayer(), 3);
    level.game().advanceTime();
    EXPECT_EQ(level.at(0, 0).getModifierLayer(), 2);
}

TEST(AHit, opens_a_closed_chamber_only_with_the_hammer_or_on_a_path) {
    // The empty name is a hit without a source. Neither that nor a line breaker opens the chamber.
    const std::pair<rt::Name, bool> cases[]{{{}, false},
                                            {GameObjectType::ROW_BREAKER, false},
                                            {ExplodeSource::SINGLE_BLOCK_BREAKER, true},
                                            {GameObjectType::PATH_CHARACTER, true}};
    for (const auto& [source, opens] : cases) {
        TestBoard level("Z");
        EXPECT_EQ(covered(level).hit(0, 0, source).at(0, 0).hasModifier(), !opens) << source.text();
    }
}

TEST(AHit, that_spinach_takes_serves_nobody) {
    TestBoard level("S");
    // The fruit breaks together with its spinach, but the red order stays at 0.
    covered(level).hit(0, 0).becomes("~");
    EXPECT_EQ(level->goals[0].current, 0);
}

TEST(AHit, along_its_own_line_turns_a_line_breaker_where_that_is_switched_on) {
    // The piece at the bottom left breaks its row by itself. Hit along the row it turns and breaks
    // its column instead; hit along the column, or with the feature off, it keeps to its row.
    const std::tuple<bool, rt::Name, const char*> cases[]{
        {true, GameObjectType::ROW_BREAKER, "x./x."},
        {true, GameObjectType::COLUMN_BREAKER, "../xx"},
        {false, GameObjectType::ROW_BREAKER, "../xx"},
    };
    for (const auto& [turns, source, broken] : cases) {
        TestBoard level("~~/-~");
        level.features({.powerup_direction_change = turns}).hit(0, 0, source);
        EXPECT_EQ(pictureOfFirstWave(level), broken);
    }
}

TEST(AMatch, under_chocolate_still_breaks_the_crate_beside_it_and_pays_for_the_coating) {
    // The crate touches only the coated fruit at x 1, so it can break only if the chocolate lets
    // the match reach its neighbours.
    TestBoard level("KHrr");
    covered(level).becomes("~~~~");
    // The line, its three fruits (the chocolate doubles them), the chocolate itself, the crate.
    EXPECT_EQ(level->score(), 30 + 3 * 2 * 10 + 30 + 40);
}

TEST(AMatch, that_ends_on_a_frozen_piece_earns_no_special_one) {
    // Four reds lie in a row, but the last merely loses its ice and stays behind as a plain red.
    // No special piece appears among the three that break.
    TestBoard level("rrrF");
    covered(level).becomes("~~~r");
}

TEST(ACombination, on_a_doubler_counts_both_its_pieces_twice) {
    TestBoard level("-|");
    // Only the right cell has a doubler, yet both hits must carry the factor 2. The size is
    // asserted first because the loop would pass on an empty wave.
    level.tiles(".D").where('D', "match_doubler").swap(0, 0, Right);
    ASSERT_EQ(firstWave(level).size(), 2u);
    for (const auto& [time, hit] : firstWave(level)) EXPECT_EQ(hit.multiplier, 2);
}

TEST(ExplodeChain, a_piece_that_two_waves_reach_breaks_with_the_earlier) {
    auto level = board("rgbyp");
    // Forgets what was shown at the start, so that the hits read below come from the two waves
    // alone.
    level.start().stage().passes.clear();
    game::ObjectBreakerUtil::breakRow(level.at(0, 0), 1, {.start = 1, .step = 0.1});
    // This piece is made but not added to the board; it only gives the second wave its origin at
    // the right end.
    game::GameObject& other = level->factory().createModel({.type = "match_object", .cell = {4, 0}});
    game::ObjectBreakerUtil::breakRow(other, 1, {.start = 1, .step = 0.1});
    level.game().advanceTime();

    std::vector<double> times;
    for (const auto& [time, hit] : level.stage().all<game::happened::Hit>()) times.push_back(time);
    // By cell from the left, the first wave would arrive at 1, 1.1, 1.2, 1.3 and 1.4, and the
    // second at the same times from the right. The last two cells therefore break at 1.1 and 1,
    // and each cell is hit once.
    EXPECT_THAT(times, testing::Pointwise(testing::DoubleNear(1e-9), {1., 1.1, 1.2, 1.1, 1.}));
}

TEST(ExplodeChain, every_match_is_counted_for_the_report_of_the_round) {
    auto level = board("grbg/rgrr");
    // The red from the upper row fills the gap in "rgrr" and makes a row of four, which is counted
    // once under that type.
    level.swap(1, 1, Down);
    EXPECT_EQ(level->tally.matchCollector[std::size_t(game::MatchType::MATCH_4_ROW)], 1);
}

}  // namespace
}  // namespace test
