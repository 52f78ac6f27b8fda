#include "../Hits.h"
#include "board/breaks/MolotovTargetFinder.h"
#include "board/breaks/ObjectBreakerUtil.h"
#include "board/pieces/classes/ColorPieObject.h"

namespace test {
namespace {

using namespace game;
using namespace ObjectBreakerUtil;

constexpr double STEP = EXPLODE_DELAY_DURATION;
constexpr double EXACT = 1e-9;

std::string breakerDefinition(std::string_view shape) {
    return R"({"type": "charge", "flags": 208, "components": {"breaker": {"shape": ")" + std::string(shape) +
           "\"}}}";
}

TEST(SpecialPieces, each_shape_breaks_its_cells) {
    const std::pair<const char*, const char*> SHAPES[]{
        {"row", "......./......./......./xxxxxxx/......./......./......."},
        {"rowBreakerBoost", "......./......./......./xxxxxxx/......./......./......."},
        {"column", "...x.../...x.../...x.../...x.../...x.../...x.../...x..."},
        {"cross", "...x.../...x.../...x.../xxxxxxx/...x.../...x.../...x..."},
        {"bigCross", "..xxx../..xxx../xxxxxxx/xxxxxxx/xxxxxxx/..xxx../..xxx.."},
        {"x", "x.....x/.x...x./..x.x../...x.../..x.x../.x...x./x.....x"},
        {"smallX", "......./.x...x./..x.x../...x.../..x.x../.x...x./......."},
        {"eightDirection", "x..x..x/.x.x.x./..xxx../xxxxxxx/..xxx../.x.x.x./x..x..x"},
        {"smallBomb", "......./......./...x.../..xxx../...x.../......./......."},
        {"bomb", "......./...x.../..xxx../.xxxxx./..xxx../...x.../......."},
        {"bigBomb", "...x.../..xxx../.xxxxx./xxxxxxx/.xxxxx./..xxx../...x..."},
        {"bombX", "x..x..x/.xxxxx./.xxxxx./xxxxxxx/.xxxxx./.xxxxx./x..x..x"},
        {"doubleRainbow", "xxxxxxx/xxxxxxx/xxxxxxx/xxxxxxx/xxxxxxx/xxxxxxx/xxxxxxx"},
        {"unheard_of", "......./......./......./...x.../......./......./......."},
    };
    for (const auto& [shape, cells] : SHAPES) {
        TestBoard b(field("C"));
        b.define("charge", breakerDefinition(shape)).where('C', "charge").hit(3, 3);
        EXPECT_EQ(pictureOfFirstWave(b), cells) << shape;
    }
}

TEST(SpecialPieces, waves_run_outwards) {
    const struct {
        const char* shape;
        Cell cell;
        double time;
    } HITS[]{
        {"row", {0, 3}, 3 * STEP},      {"column", {3, 5}, 2 * STEP},
        {"cross", {3, 4}, 0.2 + STEP},  {"eightDirection", {5, 5}, 0.3 + 2 * STEP},
        {"bomb", {4, 4}, 2 * STEP},     {"rowBreakerBoost", {6, 3}, 0.2},
        {"doubleRainbow", {4, 3}, 0.3}, {"doubleRainbow", {5, 4}, 0.305},
    };
    for (const auto& [shape, cell, time] : HITS) {
        TestBoard b(field("C"));
        b.define("charge", breakerDefinition(shape)).where('C', "charge").hit(3, 3);
        EXPECT_NEAR(timeOfHit(b, cell), time, EXACT) << shape;
    }
}

TEST(SpecialPieces, a_match_sets_off_a_special_piece_and_that_the_next) {
    TestBoard b("~~~~~/"
                "r~~~~/"
                "g-r~G/"
                "~~~~~");
    b.where('G', "column_breaker", "green").swap(0, 2, Down);
    EXPECT_EQ(pictureOfFirstWave(b), "....x/....x/xxxxx/....x");
    EXPECT_GT(timeOfHit(b, {4, 3}), timeOfHit(b, {4, 1}));
}

TEST(SpecialPieces, lines_cross_holes_and_bricks_and_a_bomb_stays_on_the_board) {
    TestBoard line("-_#~");
    EXPECT_EQ(pictureOfFirstWave(line.hit(0, 0)), "x..x");
    TestBoard corner("~~~~/~~~~/~~~~/@~~~");
    EXPECT_EQ(pictureOfFirstWave(corner.hit(0, 0)), "..../x.../xx../xxx.");
}

TEST(SpecialPieces, an_ice_cube_stops_a_line_but_not_a_booster) {
    TestBoard b("~I~-~~");
    EXPECT_EQ(pictureOfFirstWave(b.where('I', "ice_cube").hit(3, 0)), ".xxxxx");

    TestBoard boosted("~I~~~~");
    ObjectList struck;
    breakRow(boosted.where('I', "ice_cube").at(5, 0), 1,
             {.by = BreakBy::Booster, .explodedObjects = &struck});
    boosted->advanceTime();
    EXPECT_EQ(pictureOfFirstWave(boosted), "xxxxxx");
    EXPECT_EQ(firstWave(boosted).size(), 6u);
}

TEST(SpecialPieces, a_booster_hits_again_what_was_just_hit_but_a_pie_only_once) {
    TestBoard b("PC");
    b.where('P', "color_pie").where('C', "crate", {}, 2).at(1, 0).explode();
    ObjectList struck;
    breakColumn(b.at(0, 0), 1, {.by = BreakBy::Booster, .explodedObjects = &struck});
    breakRow(b.at(1, 0), 1, {.by = BreakBy::Booster, .explodedObjects = &struck});
    EXPECT_EQ(b.at(0, 0).layerCount(), 6 - 2);
    EXPECT_EQ(b.at(1, 0).layerCount(), 2 - 2);
}

TEST(SpecialPieces, a_line_leaves_its_own_match_to_hit_what_stands_beside_it) {
    board("##C#/-rgr").where('C', "crate").swap(3, 0, Left).becomes("##~#/????");
}

TEST(SpecialPieces, an_ice_cube_ends_one_ring_of_a_bomb) {
    TestBoard b("~~~~~/~~I~~/~~@~~/~~~~~/~~~~~");
    b.where('I', "ice_cube").hit(2, 2);
    EXPECT_EQ(pictureOfFirstWave(b), "..x../.xxx./xxx.x/.x.x./..x..");
}

TEST(SpecialPieces, a_square_breaks_all_round) {
    TestBoard b(field("~", 5));
    breakSquare(b.at(2, 2), 2);
    b->advanceTime();
    EXPECT_EQ(pictureOfFirstWave(b), "...../.xxx./.xxx./.xxx./.....");
}

TEST(SpecialPieces, a_rainbow_takes_the_colour_of_what_hits_it) {
    TestBoard b("g~r~g/"
                "~~~~r/"
                "G~*~~");
    b.where('G', "row_breaker", "green").hit(0, 0);
    EXPECT_EQ(pictureOfFirstWave(b), "x...x/...../xxxxx");
    EXPECT_NEAR(timeOfHit(b, {0, 2}), 2 * STEP + std::sqrt(8) * 0.125, EXACT);
    EXPECT_EQ(b.stage().all<happened::Effect>().back().second.preset, rt::Name("colorburst_green"));
}

TEST(SpecialPieces, a_rainbow_hit_by_something_colourless_still_takes_a_colour) {
    TestBoard b("g~g/C*~");
    b.define("charge", breakerDefinition("row"))
        .where('C', "charge")
        .set("colors", R"({"green": 1})")
        .hit(0, 0);
    EXPECT_EQ(pictureOfFirstWave(b), "x.x/xxx");
}

TEST(Magnets, pull_their_colour_onto_the_nearest_fruit_and_clear_the_tiles_that_it_leaves) {
    TestBoard b("r~~~r/"
                "~~~g~/"
                "~mrb~");
    b.where('t', "clearable").tiles("t.t../...../.....").swap(1, 0, Right);
    EXPECT_EQ(pictureOfFirstWave(b), "x...x/...x./.xxx.");
    b.becomes("..t../...../.....", 10);
}

TEST(Magnets, clear_the_spots_first_and_a_pulled_piece_breaks_when_it_has_arrived) {
    TestBoard b("R~~~R/"
                "~yog~/"
                "~~mbr");
    magnetizeTheSameColor(b.where('R', "row_breaker", "red").at(2, 0), Color::RED, {}, 1);
    b->advanceTime();

    std::vector<Cell> spots;
    for (const auto& [time, move] : b.stage().all<happened::Moved>())
        if (move.motion == Motion::Pulled) spots.push_back(move.path.back().cell());
    EXPECT_EQ(spots, (std::vector<Cell>{{3, 0}, {3, 1}, {2, 1}}));
    for (const Cell spot : spots) EXPECT_NEAR(timeOfHit(b, spot), 1, EXACT);
    EXPECT_NEAR(timeOfHit(b, {0, 2}), 1.75, EXACT);
    EXPECT_NEAR(timeOfHit(b, {1, 2}), 1.75 + STEP, EXACT);
    EXPECT_NEAR(timeOfHit(b, {4, 2}), 1.79, EXACT);
    EXPECT_NEAR(timeOfHit(b, {2, 0}), 1.81, EXACT);
}

TEST(Magnets, pull_a_fruit_out_of_its_open_chamber) {
    TestBoard b("mg#C");
    b.whereRecord(
        'C',
        R"({"type": "match_object", "color": "red", "modifierType": "cryo_chamber", "modifierData": "open"})");
    magnetizeTheSameColor(b.at(0, 0), Color::RED);
    b->advanceTime();
    b.becomes("..#.");
}

TEST(Magnets, a_double_one_sorts_the_fruit_by_colour_and_leaves_rainbows_alone) {
    TestBoard b("mpyr*");
    magnetizeAllColors(b.at(0, 0), 0);
    b->advanceTime();
    std::vector<std::pair<int, int>> pulls;
    for (const auto& [time, move] : b.stage().all<happened::Moved>())
        if (move.motion == Motion::Pulled) pulls.emplace_back(move.from.x, move.path.back().x);
    EXPECT_EQ(pulls, (std::vector<std::pair<int, int>>{{3, 1}, {2, 2}, {1, 3}}));
    b.becomes("....*");
}

TEST(SpecialPieces, a_line_fills_a_pie_with_its_colour_and_goes_on) {
    TestBoard b("-P~");
    const GameObject& pie = b.where('P', "color_pie").hit(0, 0).at(1, 0);
    EXPECT_FALSE(ColorPieObject::lacksSlice(pie, Color::RED));
    EXPECT_EQ(pie.layerCount(), 5);
    EXPECT_NEAR(timeOfHit(b, {2, 0}), 2 * STEP, EXACT);
}

TEST(SpecialPieces, a_line_frees_what_waits_for_a_countdown_except_in_a_seed) {
    const char* egg = R"({"type": "egg", "flags": 24, "components": {
        "countdown": {"activate_component_type": "spawn_on_explode"}, "spawn_on_explode": {"types": ["rainbow"]}}})";
    board("-ES")
        .refill("gby")
        .define("egg", egg)
        .where('E', "egg")
        .where('S', "seed", {}, 0)
        .hit(0, 0)
        .becomes("g*y");
}

// ---- rockets ----

TEST(Rockets, fly_to_what_is_ordered) {
    const struct {
        const char* goal;
        const char* color;
        Cell target;
    } ORDERS[]{
        {"match_object", "blue", {4, 2}},
        {"crate", "", {0, 2}},
        {"clearable", "", {4, 0}},
        {"target", "", {2, 0}},
    };
    for (const auto& [goal, color, target] : ORDERS)
        for (int seed = 0; seed < 8; ++seed) {
            TestBoard b("C~g~b/~y~p~/^~~og");
            b.where('C', "crate")
                .where('t', "clearable")
                .where('i', "ice", {}, 1)
                .where('T', "target", {}, "2x2");
            b.tiles("...../...../....t").tiles("...../...../..i..").tiles("...../..T../.....");
            b.goal(goal, 5, color).seed(seed).hit(0, 0);
            EXPECT_NEAR(timeOfHit(b, target), target.distanceTo({0, 0}) * 0.2, EXACT) << goal << seed;
            EXPECT_EQ(firstWave(b).size(), 2u);
        }
}

TEST(Rockets, leave_alone_what_is_ordered_only_by_whoever_still_queues) {
    for (int seed = 0; seed < 8; ++seed) {
        TestBoard b("~p~g~/~~p~~/^~~~p");
        b.goal("cow", 5).goal("crate", 5).goal("match_object", 5, "green").goal("match_object", 5, "purple");
        EXPECT_GT(timeOfHit(b.seed(seed).hit(0, 0), {3, 2}), 0) << seed;
    }
}

TEST(Rockets, of_a_pair_hit_the_only_piece_that_is_ordered) {
    for (int seed = 0; seed < 8; ++seed) {
        TestBoard b("C~g~C/~C~p~/^^~~C");
        b.where('C', "crate", {}, 2).goal("match_object", 5, "purple").seed(seed).swap(0, 0, Right);
        EXPECT_GT(timeOfHit(b, {3, 1}), 0) << seed;
    }
}

TEST(Rockets, prefer_a_blocker_when_nothing_is_ordered_and_never_share_a_target) {
    TestBoard b("C~g~D/~y~p~/^~-~A");
    b.where('C', "crate", {}, 2).where('D', "crate", {}, 1).where('A', "butterfly", "blue").hit(2, 0);
    EXPECT_EQ(pictureOfFirstWave(b), "x...x/...../xxxxx");
}

TEST(Rockets, three_of_them_share_the_ice_over_one_suitcase) {
    for (int seed = 0; seed < 8; ++seed) {
        TestBoard b("rgbCC/ypoCC/^^#CC");
        b.where('C', "crate", {}, 2).where('T', "popsicle", {}, "3x2").where('i', "ice", {}, 1);
        b.define("crate", R"({"type": "crate", "flags": 24, "molotovOffset": 99})");
        b.tiles("T..../...../.....").tiles("iii../iii../.....").goal("popsicle", 1).seed(seed);
        const auto flights = b.swap(0, 0, Right).stage().all<happened::Flight>();
        ASSERT_EQ(flights.size(), 3u);
        for (const auto& [time, flight] : flights) EXPECT_LT(flight.to.x, 3) << "seed " << seed;
    }
}

TEST(Rockets, fly_to_the_ice_that_is_left_over_a_buried_rocket) {
    for (int seed = 0; seed < 8; ++seed) {
        TestBoard b("^#gbyo");
        b.whereRecord('R', R"({"type": "rocket_pop", "data": {"index": "3x1", "direction": ["row"]}})");
        b.where('i', "ice", {}, 1).tiles("..R...").tiles("....i.").goal("rocket_pop", 1);
        EXPECT_GT(timeOfHit(b.seed(seed).hit(0, 0), {4, 0}), 0) << seed;
    }
}

TEST(Rockets, prefer_gems_the_tiles_of_the_boss_and_fruit_with_a_molecule) {
    const struct {
        const char* goal;
        const char* color;
        int target;
    } ORDERS[]{{"path_end", "", 1}, {"controllable_tile", "", 3}, {"match_object", "red", 4}};
    for (const auto& [goal, color, target] : ORDERS) {
        TestBoard b("gGrbr");
        b.where('G', "path_gems", "blue").where('u', "controllable_tile", {}, "user");
        b.where('B', "controllable_tile", {}, "boss").tiles("u..B.").goal(goal, 1, color);
        b.at(4, 0).addComponent(ComponentType::MOLECULE);
        ObjectList candidates = b->objects();
        MolotovTargetFinder(*b, candidates).findMolotovTarget(1);
        EXPECT_EQ(candidates.front()->cell().x, target) << goal;
    }
}

TEST(Rockets, fly_to_a_block_first_and_each_of_them_counts) {
    TestBoard b("Dd#CC/dd#CC/^~-~A");
    b.where('D', "donut", {}, 5).where('d', "donut", {}, 0).where('C', "crate", {}, 2);
    b.where('A', "butterfly", "blue").hit(2, 0);
    EXPECT_EQ(b.at(0, 2).layerCount(), 3);
}

TEST(Rockets, without_a_target_they_just_go) {
    board("#^_").hit(1, 0).becomes("#~_");
}

// ---- morphs, attacks and moves ----

TEST(Boosters, need_more_fruit_than_the_minimum) {
    TestBoard b("rgb-y");
    b.features({.minTargetForMorph = 3});
    EXPECT_TRUE(morphWithBooster(*b, GameObjectType::RAINBOW));
    EXPECT_FALSE(morphWithBooster(*b, GameObjectType::RAINBOW));
    EXPECT_EQ(std::ranges::count(b.picture(), '*'), 1);
    b.becomes("???-?");
}

TEST(Boosters, morph_only_fruit_of_their_own_colour) {
    TestBoard b("rgrbr");
    EXPECT_EQ(morphRandomOfTheSameColor(b.at(0, 0), {&GameObjectType::BOMB_BREAKER, 1}, 5).size(), 2);
    b.becomes("rg@b@");
}

TEST(Boosters, the_detonator_sets_off_every_special_piece) {
    TestBoard b("~~~/|~G");
    b.where('G', "column_breaker", "green");
    EXPECT_TRUE(breakAllBonuses(*b));
    EXPECT_FALSE(canBreakAllBonuses(*b));
    b->advanceTime();
    EXPECT_EQ(pictureOfFirstWave(b), "x.x/x.x");
}

TEST(Boosters, the_detonator_uncovers_a_special_piece_and_sets_it_off_too) {
    TestBoard b("S~");
    b.whereRecord('S', R"({"type": "row_breaker", "color": "red", "modifierType": "spinach"})");
    EXPECT_TRUE(breakAllBonuses(*b));
    b->advanceTime();
    EXPECT_EQ(pictureOfFirstWave(b), "xx");
}

TEST(Attacks, break_a_band_or_a_square) {
    const struct {
        rt::Name style;
        int size;
        std::size_t hits;
    } ATTACKS[]{{"column", 3, 21}, {"row", 1, 7}, {"2x2", 1, 4}, {"bomb", 1, 0}};
    for (const auto& [style, size, hits] : ATTACKS) {
        TestBoard b(field("~"));
        EXPECT_EQ(runAttackLogic(*b, attackStyleNamed(style), size) > 0, hits > 0);
        b->advanceTime();
        EXPECT_EQ(firstWave(b).size(), hits) << style.text();
    }
}

TEST(Shifting, turns_one_line_round_by_one_cell) {
    TestBoard b("rgb/ypo");
    shiftBoard(*b, {1, 1}, Right);
    b.becomes("brg/ypo");
    shiftBoard(*b, {0, 0}, Down);
    b.becomes("yrg/bpo");
}

}  // namespace
}  // namespace test
