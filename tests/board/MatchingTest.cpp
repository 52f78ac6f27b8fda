/*
 * Plays small boards drawn as text and checks how matches are found, named, scored and turned into
 * special pieces, and which swaps are accepted. A picture lists its rows from the top, but y
 * counts from the bottom, so swap(1, 1, Down) on two rows moves a piece of the top row. load()
 * stops before the opening cascade, which leaves the matches in place to be counted; start(),
 * swap() and the arrow operator set the round going. Pieces drawn ~ match nothing and are also
 * what the default refill drops in.
 */
#include "data/formats/Json.h"
#include "support/TestBoard.h"

namespace test {
namespace {

using namespace game;

std::string matchesIn(TestBoard& level) {
    std::vector<MatchCombo> matches;
    level.load().game().board().boardMatcher().getAllMatchesOnBoard(matches);
    std::string text;
    for (const MatchCombo& match : matches)
        text += (text.empty() ? "" : ", ") + std::string(nameOf(match.type)) + " of " +
                std::to_string(match.matches.size());
    return text;
}

TEST(Matching, a_piece_knows_its_group_and_its_match) {
    TestBoard level("rgg/rbb/rry");
    const BoardMatcher& matcher = level.load().game().board().boardMatcher();
    // The red at the top left is joined to two below it and to one beside the lowest, 4 in all,
    // though they are not in one line. The lone yellow at (2, 0) gets an empty group, and the pair
    // of blues at (1, 1) is too short for a match.
    EXPECT_EQ(matcher.getConnectedObjects(level.at(0, 2)).size(), 4);
    EXPECT_TRUE(matcher.getConnectedObjects(level.at(2, 0)).empty());
    EXPECT_FALSE(matcher.getMatchOnObject(level.at(1, 1)));

    // The match is only the column of 3; the fourth red hangs on at the side and is left out. The
    // target is the piece that was asked about, not an end of the line.
    const std::optional<MatchCombo> match = matcher.getMatchOnObject(level.at(0, 1));
    ASSERT_TRUE(match);
    EXPECT_EQ(match->matches.size(), 3);
    EXPECT_EQ(match->matchPieceTarget, (Cell{0, 1}));
}

TEST(Matching, each_shape_has_its_name_and_its_pieces) {
    // Touching is not enough to belong to a match: in ~r~/rrr the upper red is left out. The two
    // corners of 7 are mirror images and yet have different names. In the last picture the end of
    // the bottom row and the start of the row above must not be taken for neighbours.
    const std::pair<const char*, const char*> cases[]{
        {"rr~r", ""},
        {"rr/r~", ""},
        {"~r~/rrr", "match_3 of 3"},
        {"rrr/rrr", "match_3 of 6"},
        {"r-r", "match_3 of 3"},
        {"rrrr", "match_4_row of 4"},
        {"r/r/r/r", "match_4_column of 4"},
        {"rr/rr", "match_4_square of 4"},
        {"rr~/rrr", "match_4_square of 5"},
        {"r~~/r~~/rrr", "match_L of 5"},
        {"~r~/~r~/rrr", "match_T of 5"},
        {"~r~/rrr/~r~", "match_T of 5"},
        {"rrr/rrr/rrr", "match_T of 9"},
        {"r~~~~/rrrrr", "match_5 of 5"},
        {"~~r~~/rrrrr", "match_7 of 6"},
        {"rrrrrr", "match_7 of 6"},
        {"~~r/~~r/~~r/~~r/rrr", "match_7 of 7"},
        {"r~~/r~~/r~~/r~~/rrr", "match_5 of 7"},
        {"gggg~/~~~~~/rrr~~", "match_3 of 3, match_4_row of 4"},
        {"r~~~~~~~~/~~~~~~~rr", ""},
    };
    for (const auto& [picture, expected] : cases) {
        TestBoard level(picture);
        EXPECT_EQ(matchesIn(level), expected) << picture;
    }
}

TEST(Matching, a_caged_piece_breaks_the_line) {
    TestBoard level("rCrr");
    // The cage holds a red piece, so by colour alone there would be four in a row. It splits them
    // into one and two.
    level.whereRecord(
        'C', R"({"type": "match_object", "color": "red", "modifierType": "timelock", "modifierData": 3})");
    EXPECT_EQ(matchesIn(level), "");
}

TEST(Matching, a_special_piece_appears_where_the_player_swapped) {
    // A row of four gives | and a column of four gives -. The picture is taken after the fall: in
    // the second board - is made at (0, 1), where the swap ended, and drops to (0, 0) once the red
    // below it is cleared.
    board("~r~~/rgrr").withoutRefill().swap(1, 1, Down).becomes(".g../~|~~");
    board("r~/r~/gr/r~").withoutRefill().swap(1, 1, Left).becomes("../.~/~g/-~");
    board("~~r~~/rrgrr").withoutRefill().swap(2, 1, Down).becomes("..g../~~*~~");
    board("rgr/rr~").withoutRefill().swap(2, 1, Left).becomes("..g/.^~");
    board("~r~~/~r~~/rgrr").withoutRefill().swap(0, 0, Right).becomes("..../~~~~/g@~~");
    board("~r~/rgr/~r~/~r~").withoutRefill().swap(1, 3, Down).becomes(".../~.~/~g~/~x~");
}

TEST(Matching, five_with_an_arm_earn_a_magnet_only_where_magnets_are_on) {
    board("~~r~~/rrgrr/~~r~~").withoutRefill().swap(2, 2, Down).becomes("...../~~g~~/~~*~~");
    board("~~r~~/rrgrr/~~r~~")
        .withoutRefill()
        .features({.magnetOn = true})
        .swap(2, 2, Down)
        .becomes("...../~~g~~/~~m~~");
}

TEST(Matching, of_two_special_pieces_the_right_one_carries_the_combination) {
    // carrier is the x of the piece that carries the match. The x piece does so on either side of
    // a rainbow: 1 in *x, 0 in x*. Where no match is expected, the check below falls back to 0 and
    // the number tells nothing.
    const struct {
        const char *pair, *type;
        int carrier;
    } cases[]{
        {"r*", "match_rainbow", 0},
        {"*r", "match_rainbow", 0},
        {"*x", "match_rainbow_x", 1},
        {"x*", "match_rainbow_x", 0},
        {"-m", "match_magnet_linebreaker", 1},
        {"^^", "match_rocket_rocket", 1},
        {"^|", "match_rocket_columnbreaker", 0},
        {"*^", "match_rocket_rainbow", 1},
        {"@|", "match_linebreaker_bomb", 0},
        {"D^", "match_rainbow_double", 1},
        {"^m", "", 0},
        {"^r", "", 0},
        {"D~", "", 0},
    };
    for (const auto& [pair, type, carrier] : cases) {
        TestBoard level(pair);
        level.where('D', "rainbow_double");
        const auto match = level->boardMatcher().getSwappedObjectsMatch(level.at(0, 0), level.at(1, 0));
        EXPECT_STREQ(match ? nameOf(match->type).text() : "", type) << pair;
        EXPECT_EQ(match ? match->matchPiece->cell().x : 0, carrier) << pair;
    }
}

TEST(Swapping, a_swap_without_a_match_bounces_and_costs_nothing) {
    TestBoard level("rgb/gbr");
    level.swap(0, 0, Right).becomes("rgb/gbr");
    EXPECT_EQ(level->matchManager().moveLeft(), 20);
    EXPECT_EQ(level.stage().all<happened::SwapFailed>().size(), 2u);
    EXPECT_TRUE(level->interactable());
}

TEST(Swapping, only_a_wall_between_the_two_is_in_the_way) {
    // The edge between the first two pieces can be closed from both sides: by right on the first
    // or left on the second. A wall to the right of the second lies on another edge, and vine_path
    // lies on the edge in question but lets the pieces pass.
    const struct {
        const char *walls, *type, *side;
        bool swaps;
    } cases[]{
        {"W...", "thin_wall", "right", false}, {".W..", "thin_wall", "left", false},
        {".W..", "vine", "left", false},       {".W..", "thin_wall", "right", true},
        {"W...", "vine_path", "right", true},
    };
    for (const auto& [walls, type, side, swaps] : cases) {
        TestBoard level("rgrr");
        level.tiles(walls).where('W', type, {}, rt::Value::array({side})).swap(0, 0, Right);
        EXPECT_EQ(level->matchManager().move(), int(swaps)) << walls << ' ' << type << ' ' << side;
    }
}

TEST(Swapping, special_pieces_need_no_match_unless_an_obstacle_is_their_partner) {
    const std::pair<const char*, int> cases[]{{"^m", 1}, {"*r", 1}, {"r*", 1}, {"-g", 0}, {"*O", 0}};
    for (const auto& [pair, moves] : cases) {
        TestBoard level(pair);
        level.define("stone", R"({"type": "stone", "flags": 200})").where('O', "stone");
        EXPECT_EQ(level.swap(0, 0, Right)->matchManager().move(), moves) << pair;
    }
}

TEST(Swapping, a_rainbow_takes_the_colour_of_any_fruit_and_is_not_wasted_on_what_has_none) {
    const std::tuple<const char*, const char*, const char*> cases[]{
        {"bee", "", "yellow"},           {"peanut", "", "orange"},
        {"dragon_fruit", "", "red"},     {"extinguisher", "blue", "blue"},
        {"snail_shell", "blue", "blue"}, {"stone", "", ""},
    };
    for (const auto& [type, color, cleared] : cases)
        for (const char* special : {"rainbow", "rainbow_double", "magnet"}) {
            SCOPED_TRACE(std::string(special) + " and " + type);
            TestBoard level("*F~r~b/~y~o~#");
            level.define("stone", R"({"type": "stone", "flags": 192})");
            level.where('*', special).where('F', type, color);
            // The first letter of a colour is also its letter in the picture. An empty text begins
            // with its terminating zero, which reads as false, so no move is expected there.
            const bool isMove = *cleared;
            EXPECT_EQ(level->boardMoveMaker().hasValidMove(), isMove);
            EXPECT_EQ(level.swap(0, 1, Right)->matchManager().move(), isMove);
            if (isMove && special != std::string("rainbow_double")) {
                EXPECT_EQ(level.picture().find(*cleared), std::string::npos);
            }
        }
}

TEST(Swapping, a_rainbow_may_be_offered_to_what_spawns_but_not_to_a_crate) {
    EXPECT_TRUE(board("*K").where('K', "honeycomb").start().game().swipe({0, 0}, Right));
    EXPECT_FALSE(board("*K").where('K', "crate").start().game().swipe({0, 0}, Right));
}

TEST(Swapping, a_developers_free_move_needs_no_match_and_is_not_counted) {
    TestBoard level("rg");
    level->freeMove = true;
    EXPECT_EQ(level.swap(0, 0, Right).becomes("gr")->matchManager().move(), 0);
}

TEST(Swapping, waits_for_a_booster_and_for_a_shuffle) {
    TestBoard level("rgrr");
    level->boosterPlaying = true;
    EXPECT_FALSE(level->interactable());
    level->boosterPlaying = false;
    level->noMoves();
    EXPECT_FALSE(level->interactable());
    level.game().advanceTime();
    EXPECT_TRUE(level->interactable());
}

TEST(Swapping, the_board_takes_one_swipe_at_a_time) {
    TestBoard level("rgrr/bybb");
    EXPECT_FALSE(level.load().game().swipe({0, 0}, Right));
    EXPECT_TRUE(level.start().game().swipe({0, 0}, Right));
    // The top row would give a match too, so this swipe is refused only because the first is still
    // running. The last swipe comes after that one has ended and is refused because it leads off
    // the board.
    EXPECT_FALSE(level.game().swipe({0, 1}, Right));
    level.game().advanceTime();
    EXPECT_FALSE(level.game().swipe({0, 0}, Left));
    EXPECT_EQ(level->matchManager().move(), 1);
}

// Each fruit is worth 10, and a line of three another 30.
TEST(Scoring, each_match_of_a_cascade_is_worth_more_than_the_one_before) {
    TestBoard level("~~bb/rgrr");
    level.swap(0, 0, Right);
    EXPECT_EQ(level->score(), 60);

    // The reds at x 1 to 3 go, and two blues fall in beside the blue on the right. This second
    // match counts double: 60 + 120 = 180.
    TestBoard twice("~~bb~/rgrrb");
    twice.swap(0, 0, Right).becomes("~~~~~/g~~~~");
    EXPECT_EQ(twice->score(), 60 + 2 * 60);
}

TEST(Scoring, an_entry_of_nought_means_the_default) {
    const BoardConfig config({}, rt::parseJson(R"({"match_score": {"default": 7, "match_5": 0, "match_L": 9},
                                                   "customer_score_bonus": {"default": 5, "1": 0, "2": 8}})"));
    EXPECT_EQ(config.scores().match_score[std::size_t(MatchType::MATCH_5)], 7);
    EXPECT_EQ(config.scores().match_score[std::size_t(MatchType::MATCH_L)], 9);
    EXPECT_EQ(config.scores().customerBonus(1), 5);
    EXPECT_EQ(config.scores().customerBonus(2), 8);
}

TEST(Scoring, a_doubler_and_chocolate_each_count_once_in_a_match) {
    // Two doublers or two chocolates in one match still give 2, but one of each gives 2 * 2 = 4,
    // which moves the goal by 3 * 4 = 12. In the last case the doubler lies under the green piece,
    // outside the match. The target of 99 is out of reach, so the round does not end.
    const std::tuple<const char*, const char*, int> cases[]{
        {"rgrr", "..DD", 2}, {"rgCC", "....", 2}, {"rgCr", "...D", 4}, {"rgrr", "D...", 1}};
    for (const auto& [pieces, tiles, multiplier] : cases) {
        TestBoard level(pieces);
        level.tiles(tiles).where('D', "match_doubler").goal("match_object", 99, "red");
        level.whereRecord(
            'C', R"({"type": "match_object", "color": "red", "modifierType": "chocolate_modifier"})");
        EXPECT_EQ(level.swap(0, 0, Right)->goals[0].current, 3 * multiplier) << pieces << ' ' << tiles;
    }
}

TEST(Explosions, spread_from_the_piece_that_moved_unless_they_make_a_special_one) {
    const auto hitsOf = [](const char* picture, int x) {
        TestBoard level(picture);
        std::string hits;
        // A digit is the delay in steps of EXPLODE_DELAY_DURATION, a dash is a hit without an
        // effect. Dashes sort before digits, so ---0 means three hits without one and a single hit
        // at time 0.
        for (const auto& [time, hit] : level.swap(x, 1, Down).stage().all<happened::Hit>())
            hits += hit.playEffect ? std::to_string(std::lround(time / EXPLODE_DELAY_DURATION)) : "-";
        std::ranges::sort(hits);
        return hits;
    };
    EXPECT_EQ(hitsOf("r~~/grr", 0), "012");
    EXPECT_EQ(hitsOf("~r~~/rgrr", 1), "---0");
}

TEST(Explosions, the_report_counts_fours_and_fives_but_no_corner) {
    // No swap is made: what counts here is the opening cascade. A square goes down as a four,
    // while a row of six counts neither as a four nor as a five.
    const std::tuple<const char*, int, int> cases[]{
        {"rrrr", 1, 0}, {"rr/rr", 1, 0}, {"rrrrr", 0, 1}, {"rrrrrr", 0, 0}, {"r~~/r~~/rrr", 0, 0}};
    for (const auto& [picture, fours, fives] : cases) {
        TestBoard level(picture);
        EXPECT_EQ(level->tally.comboTrack.match_4, fours) << picture;
        EXPECT_EQ(level->tally.comboTrack.match_5, fives) << picture;
    }
}

TEST(Explosions, a_frozen_neighbour_does_not_keep_the_others_from_being_hit) {
    TestBoard level("FrK");
    level.whereRecord(
        'F',
        R"({"type": "match_object", "color": "blue", "modifierType": "cryo_chamber", "modifierData": "open"})");
    level.tiles(".T.").where('T', "clearable").where('K', "crate").hit(1, 0, GameObjectType::ROCKET);
    level.becomes("F~K").becomes("...", 10);
}

}  // namespace
}  // namespace test
