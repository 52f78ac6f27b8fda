/*
 * Swaps two special pieces on a small board and checks which cells are hit, what is made and when.
 * Boards are drawn from the top row down with a slash between rows, while cell (0, 0) is at the
 * bottom left. The answers are read from the happenings that the stage has kept with their times,
 * so order and delay can be checked after the swap is over.
 */
#include "../Hits.h"

namespace test {
namespace {

using namespace game;

TEST(Combinations, two_shapes_make_a_bigger_one_where_the_swipe_ends) {
    const std::pair<const char*, const char*> PAIRS[]{
        {"-|", "...x.../...x.../...x.../xxxxxxx/...x.../...x.../...x..."},
        {"--", "...x.../...x.../...x.../xxxxxxx/...x.../...x.../...x..."},
        {"@|", "..xxx../..xxx../xxxxxxx/xxxxxxx/xxxxxxx/..xxx../..xxx.."},
        {"@@", "...x.../..xxx../.xxxxx./xxxxxxx/.xxxxx./..xxx../...x..."},
        {"x@", "x..x..x/.xxxxx./.xxxxx./xxxxxxx/.xxxxx./.xxxxx./x..x..x"},
        {"x-", "x..x..x/.x.x.x./..xxx../xxxxxxx/..xxx../.x.x.x./x..x..x"},
        {"xx", "x..x..x/.x.x.x./..xxx../xxxxxxx/..xxx../.x.x.x./x..x..x"},
        {"**", "xxxxxxx/xxxxxxx/xxxxxxx/xxxxxxx/xxxxxxx/xxxxxxx/xxxxxxx"},
        {"gD", "xxxxxxx/xxxxxxx/xxxxxxx/xxxxxxx/xxxxxxx/xxxxxxx/xxxxxxx"},
    };
    for (const auto& [pair, cells] : PAIRS) {
        // The swipe goes from (4, 3) to (3, 3), the middle of the 7 by 7 picture, so each pattern
        // is centred there. For "@|" that means rows 2 to 4 and columns 2 to 4.
        TestBoard b(field(pair));
        EXPECT_EQ(pictureOfFirstWave(b.where('D', "rainbow_double").swap(4, 3, Left)), cells) << pair;
    }
}

TEST(Combinations, a_rainbow_and_a_fruit_clear_that_fruit) {
    board("r~g~r/"
          "b*r~g")
        .swap(1, 0, Right)
        .becomes("~~~~~/b~g~g");
}

TEST(Combinations, a_rainbow_or_a_magnet_turns_a_colour_into_the_other_piece_and_sets_them_off) {
    const struct {
        const char* pair;
        std::vector<rt::Name> made;
    } PAIRS[]{
        {"*-", {"row_breaker", "column_breaker"}},
        {"*@", {"bomb_breaker"}},
        {"*x", {"generic_x_breaker"}},
        {"*^", {"butterfly"}},
        {"m|", {"row_breaker", "column_breaker"}},
        {"m@", {"generic_bomb_breaker"}},
        {"mx", {"generic_x_breaker"}},
    };
    for (const auto& [pair, made] : PAIRS) {
        // Three red fruit stand against one each of green, blue and yellow, so three morphs mean
        // that red was chosen.
        TestBoard b("r~~~~~r/~~~~~~~/~~gby~~/~r~" + std::string(pair) + "~~");
        b.swap(3, 0, Right);

        const auto morphs = b.stage().all<happened::Morphed>();
        EXPECT_EQ(morphs.size(), 3u) << pair;
        for (const auto& [time, morph] : morphs) {
            // A line piece may come out in either direction, so the new type has to be one of
            // those listed.
            EXPECT_EQ(std::ranges::count(made, morph.piece.type()), 1) << pair;
            const auto wentOff = [&](const TimedHit& hit) {
                return hit.second.piece.id == morph.piece.id && hit.second.shape != BreakType::DEFAULT;
            };
            // The same piece must go off exactly once, neither left standing nor set off by two
            // causes.
            EXPECT_EQ(std::ranges::count_if(b.stage().all<happened::Hit>(), wentOff), 1) << pair;
        }
    }
}

TEST(Combinations, what_a_rainbow_has_made_goes_off_from_the_right_and_special_pieces_keep_their_kind) {
    TestBoard b("r###x###r/#########/###*@####");
    b.swap(3, 0, Right);
    std::vector<std::pair<int, BreakType>> blasts;
    // Row 2 holds the two fruit and the x piece; the swapped pair in row 0 is left out. The fruit
    // go off as bombs, the x piece keeps its own shape, and the order is by falling x: 8, 4, 0.
    for (const auto& [time, hit] : b.stage().all<happened::Hit>())
        if (hit.piece.cell.y == 2 && hit.shape != BreakType::DEFAULT)
            blasts.emplace_back(hit.piece.cell.x, hit.shape);
    EXPECT_EQ(blasts, (decltype(blasts){{8, BreakType::BOMB}, {4, BreakType::X}, {0, BreakType::BOMB}}));
}

TEST(Combinations, a_rainbow_makes_nothing_of_a_fruit_in_a_chamber) {
    // The piece in the chamber is the only fruit on the board, so a single morph would already be
    // wrong.
    TestBoard b("*@###C");
    b.whereRecord(
        'C',
        R"({"type": "match_object", "color": "red", "modifierType": "cryo_chamber", "modifierData": "open"})");
    EXPECT_TRUE(b.swap(0, 0, Right).stage().all<happened::Morphed>().empty());
}

TEST(Combinations, two_magnets_take_all_fruit_but_no_blocker) {
    board("rgby/Cmmp").where('C', "crate").swap(1, 0, Right).becomes("~~~~/C~~~");
}

TEST(Combinations, two_rockets_fly_to_three_targets) {
    TestBoard b("C~C~C/~~~~~/C^^~~");
    b.where('C', "crate").goal("crate", 9).swap(1, 0, Right);
    // There are four crates, so a count of 3 means that one was spared. The goal of 9 cannot be
    // met and keeps the level from ending with the swap.
    EXPECT_EQ(b->goals[0].current, 3);
}

TEST(Combinations, a_rocket_carries_the_other_piece_to_its_target) {
    const struct {
        char cargo;
        const char* cells;
        double delay;
    } CARGOES[]{
        {'-', "...../...../xxxxx/...../xx...", 0},
        {'|', "...x./...x./...x./...x./xx.x.", 0},
        {'@', "...x./..xxx/.xxxx/..xxx/xx.x.", 0},
        {'x', ".x.../..x.x/...x./..x.x/xx...", 0.2},
    };
    for (const auto& [cargo, cells, delay] : CARGOES) {
        TestBoard b(std::string("~~~~~/~~~~~/~~~C~/~~~~~/") + cargo + "^~~~");
        b.where('C', "crate").goal("crate", 9).swap(0, 0, Right);
        EXPECT_EQ(pictureOfFirstWave(b), cells) << cargo;
        // The rocket starts from (0, 0), where the swap has put it, and flies 3 cells across and 2
        // up: sqrt(13) cells at five a second, about 0.72 seconds. With the x piece the hit comes
        // 0.2 seconds later.
        EXPECT_NEAR(timeOfHit(b, {3, 2}), std::sqrt(13) / 5 + delay, 1e-9) << cargo;
    }
}

}  // namespace
}  // namespace test
