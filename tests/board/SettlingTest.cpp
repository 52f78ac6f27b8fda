#include "board/gravity/BoardMerger.h"
#include "support/TestBoard.h"

namespace test {
namespace {

using namespace game;

const rt::Value TOP = rt::Value::array({"top"}), BOTTOM = rt::Value::array({"bottom"});

TEST(Settling, a_line_of_three_falls_and_refills) {
    board("grb/"
          "rgr")
        .refill("yoy")
        .swap(1, 0, Up)
        .becomes("yoy/ggb");
}

TEST(Settling, pieces_fall_straight_before_any_slides) {
    const std::pair<const char*, const char*> cases[]{
        {"r/_/.", "./_/r"},
        {"r/#/.", "r/#/."},
        {".r./.#.", ".../r#."},
        {".r./##.", ".../##r"},
        {"rg/#.", "r./#g"},
        {".r/_#/.#", ".r/_#/.#"},
        {"r../#../##./##.", ".../#../##./##r"},
    };
    for (const auto& [before, after] : cases) board(before).withoutRefill().becomes(after);
}

TEST(Settling, a_gap_under_a_blocker_fills_from_the_side) {
    board("#./#./..").refill("rgby").becomes("#y/#b/gr");
    board("#/.").becomes("#/.");
}

TEST(Settling, a_gap_is_fed_from_the_top_of_a_pile_and_never_over_the_top_row) {
    board("b#/g#/r.").withoutRefill().becomes(".#/b#/rg");
    board("b./g./r.")
        .tiles("../.W/..")
        .where('W', "thin_wall", {}, BOTTOM)
        .withoutRefill()
        .becomes("../.b/rg");
    board("#.").tiles(".W").where('W', "thin_wall", {}, TOP).becomes("#.");
}

TEST(Settling, a_slide_stops_at_a_wall_and_does_not_go_round_a_spawner_or_an_outlet) {
    board("r#/#.").tiles("../.W").where('W', "thin_wall", {}, rt::Value::array({"left"})).becomes("r#/#.");
    board("r#/g.").tiles("../S.").where('S', "spawner").becomes("r#/g.");
    board("r##/g.#")
        .tiles("..I/O..")
        .where('I', "portal_inlet")
        .where('O', "portal_outlet")
        .becomes("r##/g.#");
}

TEST(Settling, one_step_of_sliding_is_no_landslide) {
    const std::pair<const char*, const char*> cases[]{
        {"r.g/#.b/#.#", "..g/#.b/#r#"},  // no piece crosses the path of an earlier one
        {".r./.g#/.#.", ".../.g#/r#."},  // once a piece has left its pile, the rest waits
        {"rg/#b/.#", "r./#g/b#"},        // a piece right above a gap goes first
        {"r#/_.", ".#/_r"},              // pieces slide round a hole like round anything else
    };
    for (const auto& [before, after] : cases) {
        TestBoard level(before);
        BoardMerger(level.load().game().board()).merge(GravityPass::Diagonal);
        EXPECT_EQ(level.picture(), after);
    }
}

TEST(Settling, what_lies_beyond_a_portal_makes_room_first) {
    TestBoard level("#g/r.");
    level.tiles(".O/I.").where('I', "portal_inlet").where('O', "portal_outlet");
    BoardMerger(level.load().game().board()).merge(GravityPass::Straight);
    EXPECT_EQ(level.picture(), "#r/.g");
}

TEST(Settling, a_wall_shuts_both_its_sides_and_a_vine_only_its_own_cell) {
    const rt::Value right = rt::Value::array({"right"});
    board("r#/#.").tiles("../W.").where('W', "thin_wall", {}, right).withoutRefill().becomes("r#/#.");
    board("r#/#.").tiles("../W.").where('W', "vine", {}, right).withoutRefill().becomes(".#/#r");
}

TEST(Settling, walls_hold_pieces_up) {
    board("#r/#.").tiles(".W/..").where('W', "thin_wall", {}, BOTTOM).becomes("#r/#.");
    board("#r/#.").tiles("../.W").where('W', "thin_wall", {}, TOP).becomes("#r/#.");
    board("#r/#.").tiles("../.W").where('W', "vine_path", {}, TOP).becomes("#~/#r");
}

TEST(Settling, pieces_pass_a_caged_one) {
    board("r/C/.")
        .whereRecord(
            'C',
            R"({"type": "match_object", "color": "blue", "modifierType": "timelock", "modifierData": 5})")
        .becomes("~/C/r");
}

TEST(Settling, a_portal_carries_pieces_in_their_order) {
    TestBoard level("b##/g#./r#.");
    level.tiles(".../..O/I..").where('I', "portal_inlet", {}, 2).where('O', "portal_outlet", {}, 2);
    level.becomes("~##/~#g/b#r");

    const Path path = level.stage().all<happened::Moved>().front().second.path;
    ASSERT_EQ(path.size(), 2);
    EXPECT_TRUE(path[0].fromPortalOutlet);
    EXPECT_EQ(path[1].cell(), (Cell{2, 0}));
}

TEST(Settling, an_inlet_without_an_outlet_is_no_portal) {
    board("r/.").tiles("I/.").where('I', "portal_inlet", {}, 1).becomes("~/r");
}

TEST(Refilling, pieces_of_one_column_follow_each_other) {
    TestBoard level("./././r");
    level.refill("gby").becomes("y/b/g/r");
    std::vector<int> distances;
    for (const auto& [time, moved] : level.stage().all<happened::Moved>())
        distances.push_back(moved.distance);
    EXPECT_THAT(distances, testing::ElementsAre(0, 1, 2));
}

TEST(Refilling, with_spawners_only_they_release_pieces_each_by_its_own_rules) {
    board(".#.#r/.#.#./.#.#.")
        .tiles("..N../....S/.....")
        .where('S', "spawner")
        .whereRecord('N', R"({"type": "spawner", "data": {"name": "a", "colors": {"blue": 1},
                              "forced_spawn_queue": [{"type": "rainbow"}, {"type": "match_object", "color": "yellow"}]}})")
        .refill("g")
        .becomes(".#b#./.#*#g/.#y#r");
}

TEST(Refilling, the_spawn_table_gives_its_shares_and_the_rest_is_fruit) {
    TestBoard level("........./........./........./.........");
    level.randomRefill("rgbypo").set("spawn_table", R"([{"type": "timelock", "percent": 0.25}])");
    int caged = 0, all = 0;
    for (int seed = 0; seed < 50; ++seed) {
        level.load().game().resetForReplay(seed);
        for (const auto& [time, added] : level.start().stage().all<happened::Added>()) {
            all += added.arrival.kind == Arrival::Refill;
            caged += added.piece.modifier == ModifierType::CAGE &&
                     added.piece.type() == GameObjectType::MATCH_OBJECT;
        }
    }
    EXPECT_NEAR(double(caged) / all, 0.25, 0.04);
}

TEST(Refilling, after_a_win_only_fruit_comes_and_in_all_six_colours) {
    TestBoard level("rgrr");
    level.randomRefill("bp").refill("***").goal("match_object", 3, "red").moves(1).load();
    std::set<Color> colors;
    for (int seed = 0; seed < 20; ++seed) {
        level.game().resetForReplay(seed);
        for (const auto& [time, added] : level.swap(0, 0, Right).stage().all<happened::Added>())
            colors.insert(added.piece.color);
    }
    EXPECT_THAT(colors, testing::UnorderedElementsAreArray(ColorConfig::MATCH_COLORS));
}

TEST(Refilling, a_queued_piece_replaces_fruit_but_never_the_character_of_a_path) {
    TestBoard level("rP");
    level.where('P', "path_character");
    level->queueObjectSpawn({.type = GameObjectType::RAINBOW, .cell = {0, 0}});
    level->queueObjectSpawn({.type = GameObjectType::RAINBOW, .cell = {1, 0}});
    level->resettle();
    level.game().advanceTime();
    level.becomes("*P");
}

TEST(Refilling, a_queued_piece_spares_what_has_come_to_its_cell_since) {
    TestBoard level("rIg");
    level.where('I', "ice_cube");
    level->queueObjectSpawn({.type = GameObjectType::RAINBOW, .cell = {0, 0}});
    level->exchange(level.at(0, 0), level.at(1, 0));
    level->resettle();
    level.game().advanceTime();
    level.becomes("I*g");
}

TEST(Settling, a_level_of_one_colour_comes_to_rest_too) {
    TestBoard level(R"(???/???)");
    EXPECT_TRUE(level.randomRefill("r")->interactable());
}

}  // namespace
}  // namespace test
