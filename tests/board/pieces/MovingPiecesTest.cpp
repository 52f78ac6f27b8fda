#include "../Hits.h"
#include "board/pieces/classes/ColorPieObject.h"
#include "board/pieces/managers/PathChaseManager.h"

namespace test {
namespace {

using namespace game;

constexpr int WALLS = Layer::WALLS;

TestBoard& withTracks(TestBoard& b, std::string_view type = "conveyor_belt") {
    return b.where('>', type, {}, "right")
        .where('<', type, {}, "left")
        .where('A', type, {}, "up")
        .where('V', type, {}, "down");
}

// Lets a manager do what it does after a move, without a move.
TestBoard& act(TestBoard& b, rt::Name manager) {
    b.start().game().doPostMoveEffect(manager);
    b->advanceTime();
    return b;
}

// Makes a whole move that matches nothing: two pieces change places at the top left.
TestBoard& passTurn(TestBoard& b) {
    b->freeMove = true;
    return b.swap(0, b->height() - 1, Right);
}

// ---- belts and springs ----

TEST(Belts, carry_everything_one_tile_on_and_lose_nothing) {
    const struct {
        const char* name;
        const char* tracks;
        const char* markers;
        const char* after;
    } BELTS[]{
        {"a loop", ">V./A<.", ".../...", "yrb/pgo"},
        {"a wrap", ">>>/...", "E.S/...", "brg/ypo"},
        {"a dead end", ">>>/...", ".../...", "rgb/ypo"},
        {"a spring", "J<</...", "..T/...", "gbr/ypo"},
        {"a spring without a target", "J<</...", ".../...", "rgb/ypo"},
        {"a belt that joins a loop", ">V</A<.", ".../...", "yrb/pgo"},
        {"one that joins it from below", ".>V/>A<", ".../...", "rpg/yob"},
        {"a spring that aims at a full loop", ">VJ/A<.", "T../...", "yrb/pgo"},
    };
    for (const auto& [name, tracks, markers, after] : BELTS) {
        SCOPED_TRACE(name);
        TestBoard b("rgb/ypo");
        withTracks(b)
            .where('S', "conveyor_belt_wrap_start", {}, 1)
            .where('E', "conveyor_belt_wrap_end", {}, 1);
        b.where('J', "spring", {}, 4).where('T', "spring_target", {}, 4).tiles(tracks).tiles(markers);
        act(b, SpecialObjectManager::CONVEYOR_BELT).becomes(after);
    }
}

TEST(Belts, take_tiles_and_small_targets_along_and_wait_for_a_spring) {
    TestBoard b("rgb");
    withTracks(b).where('J', "spring", {}, 1).where('T', "spring_target", {}, 1).tiles("J<<").tiles("..T");
    b.where('i', "ice").where('s', "target", {}, "1x1").tiles(".ii").tiles("..s");
    act(b, SpecialObjectManager::CONVEYOR_BELT)
        .becomes("ii.", Layer::OBSTRUCTIONS)
        .becomes(".s.", Layer::TARGETS);
    for (const auto& [time, move] : b.stage().all<happened::Moved>())
        EXPECT_DOUBLE_EQ(time, move.motion == Motion::Thrown ? 0 : 0.49);
    b.hit(0, 0).becomes(".s.", Layer::TARGETS).hit(1, 0).becomes("...", Layer::TARGETS);
}

TEST(Belts, run_after_a_move_and_what_they_line_up_matches) {
    TestBoard b("yp~~/rrgr");
    passTurn(withTracks(b).tiles("..../..><")).becomes("~~~~/py~g");
}

// ---- spinners ----

TEST(Spinners, turn_each_ring_by_one_cell) {
    const struct {
        const char* data;
        const char* before;
        const char* after;
    } SPINNERS[]{
        {"{}", "rg/by", "br/yg"},
        {R"("counter_clockwise")", "rg/by", "gy/rb"},
        {R"({"index": "3x3"})", "rgb/~*y/~op", "~rg/~*b/opy"},
        {R"({"index": "3x3", "direction": ["counter_clockwise"]})", "rgb/~*y/~op", "gby/r*p/~~o"},
        {R"({"index": "4x4"})", "r~~g/~yp~/~~~~/~~~b", "~r~~/~~yg/~~p~/~~b~"},
        {R"({"index": "5x5"})", "r~~~~/~g~~~/~~b~~/~~~~~/~~~~y", "~r~~~/~~g~~/~~b~~/~~~~~/~~~y~"},
        {R"({"index": "4x4"})", "r~~~/~Dd~/~dd~/~~~~", "~r~~/~DD~/~DD~/~~~~"},
        {R"({"index": "3x3"})", "rg/by", "rg/by"},
    };
    for (const auto& [data, before, after] : SPINNERS) {
        SCOPED_TRACE(data);
        std::string tile = before;
        std::ranges::replace_if(
            tile, [](char letter) { return letter != '/'; }, '.');
        TestBoard b(before);
        b.whereRecord('S', R"({"type": "object_spinner", "data": )" + std::string(data) + "}")
            .tiles(tile.replace(0, 1, "S"));
        act(b.where('D', "donut", {}, 2).where('d', "donut", {}, 0), SpecialObjectManager::OBJECT_SPINNER)
            .becomes(after);
    }
}

TEST(Spinners, take_walls_and_ice_along_but_no_spawner_and_no_large_target) {
    TestBoard b("rg/by");
    b.where('S', "object_spinner").where('T', "target", {}, "2x1").where('i', "ice").where('s', "spawner");
    b.whereRecord('W', R"({"type": "thin_wall", "data": ["top"]})");
    b.tiles("S./..").tiles("T./..").tiles("i./..").tiles("s./..").tiles("W./..");
    act(b, SpecialObjectManager::OBJECT_SPINNER).becomes("br/yg").becomes(".W/..", WALLS);
    b.becomes(".i/..", Layer::OBSTRUCTIONS)
        .becomes("T./..", Layer::TARGETS)
        .becomes("s./..", Layer::SPAWNERS);
}

TEST(ColorChangers, paint_fruit_and_special_pieces_but_no_rainbow) {
    TestBoard b("g#-#*");
    act(b.where('c', "color_changer", "blue").where('B', "row_breaker", "blue").tiles("c.c.c"),
        SpecialObjectManager::COLOR_CHANGER)
        .becomes("b#B#*");
}

// ---- creep ----

TEST(Creep, takes_one_fruit_after_a_move_unless_it_is_held_back) {
    const struct {
        const char* name;
        const char* before;
        const char* walls;
        const char* after;
    } CASES[]{
        {"free", "Yg-", "...", "YY-"},
        {"from its cup", "Ug-", "...", "UY-"},
        {"beside no plain fruit", "-YK", "...", "-YK"},
        {"behind its own wall", "Yg-", "R..", "Yg-"},
        {"behind the fruit's wall", "Yg-", ".L.", "Yg-"},
        {"behind a vine that has not grown", "Yg-", ".P.", "YY-"},
        {"in a cage", "Cg-", "...", "Cg-"},
    };
    for (const auto& [name, before, walls, after] : CASES) {
        SCOPED_TRACE(name);
        TestBoard b(before);
        b.where('Y', "yogurt").where('U', "yogurt_cup").tiles(walls);
        b.whereRecord('C', R"({"type": "yogurt", "modifierType": "timelock", "modifierData": 5})");
        b.whereRecord('K', R"({"type": "match_object", "modifierType": "timelock", "modifierData": 5})");
        b.whereRecord('R', R"({"type": "thin_wall", "data": ["right"]})")
            .whereRecord('L', R"({"type": "thin_wall", "data": ["left"]})");
        b.whereRecord('P', R"({"type": "vine_path", "data": {"direction": ["left"]}})");
        act(b, SpecialObjectManager::CREEP).becomes(after);
    }
}

TEST(Creep, rests_after_a_move_that_broke_some) {
    TestBoard b("rrgr_bY/Y######");
    b.where('Y', "yogurt").swap(3, 1, Left).becomes("~~~g_bY/~######");
    act(b, SpecialObjectManager::CREEP).becomes("~~~g_YY/~######");
}

TEST(Creep, only_the_first_hit_on_a_piece_of_the_creep_itself_holds_it_back) {
    const auto spreading = [](std::string type) {
        return R"({"type": ")" + type + R"(", "flags": 24, "components": {"layered": {"explodeNum": 5},
                   "creep": {"spawn_type": "mould"}}})";
    };
    const std::pair<const char*, std::vector<const char*>> HITS[]{{"M#Mg", {"M#Mg", "M#MM"}},
                                                                  {"J#Mg", {"J#MM"}}};
    for (const auto& [before, afterEachHit] : HITS) {
        TestBoard b(before);
        b.define("mould", spreading("mould"))
            .define("jar", spreading("jar"))
            .where('M', "mould")
            .where('J', "jar");
        for (const char* after : afterEachHit) act(b.hit(0, 0), SpecialObjectManager::CREEP).becomes(after);
    }
}

// ---- pumpkins ----

std::string segment(std::string_view type, int index) {
    return R"({"type": ")" + std::string(type) + R"(", "data": {"direction": ["bottom"], "index": )" +
           std::to_string(index) + "}}";
}

TEST(Vines, grow_in_their_order_at_the_end_of_every_cascade) {
    TestBoard b("rg~P");
    b.where('P', "pumpkin").whereRecord('0', segment("vine", 0)).whereRecord('a', segment("vine_path", 10));
    b.whereRecord('c', segment("vine_path", 2)).whereRecord('d', segment("vine_path", 11)).tiles("dac0");
    b.start().becomes("aa00", WALLS);
    passTurn(b).becomes("0000", WALLS);
}

TEST(Vines, fall_back_from_where_a_column_or_a_cross_cuts_them_but_not_for_a_row) {
    const struct {
        const char* before;
        Cell hit;
        const char* vine;
    } SPECIALS[]{{"~~~/~~~/~|P", {1, 0}, "aa0/.../..."},
                 {"~~~/~~~/-|P", {0, 0}, "aa0/.../..."},
                 {"~~~/x~~/~~P", {0, 1}, "aa0/.../..."},
                 {"-~~/~~~/~~P", {0, 2}, "000/.../..."}};
    for (const auto& [before, hit, vine] : SPECIALS) {
        TestBoard b(before);
        b.where('P', "pumpkin")
            .whereRecord('0', segment("vine", 0))
            .whereRecord('a', segment("vine_path", 0));
        b.whereRecord('1', segment("vine", 1)).whereRecord('2', segment("vine", 2));
        b.tiles("210/.../...").hit(hit.x, hit.y).becomes(vine, WALLS);
    }
}

// Three red fruit match beside the vine, or across it. A cut vine grows back by one cell in the same move.
TEST(Vines, are_cut_by_a_match_that_runs_across_them) {
    const struct {
        const char* before;
        int x, y;
        Direction swipe;
        const char* vine;
    } MATCHES[]{{"rgyP/#ryo/#rgo/#oyg", 0, 3, Right, ".0../.0../.0../...."},
                {"royP/grro/yogo/goyg", 0, 3, Down, ".0../.0../.a../...."}};
    for (const auto& [before, x, y, swipe, vine] : MATCHES) {
        TestBoard b(before);
        const auto part = [](std::string_view type, int index) {
            return R"({"type": ")" + std::string(type) + R"(", "data": {"direction": ["right"], "index": )" +
                   std::to_string(index) + "}}";
        };
        b.where('P', "pumpkin").whereRecord('0', part("vine", 0)).whereRecord('a', part("vine_path", 0));
        b.whereRecord('1', part("vine", 1)).whereRecord('2', part("vine", 2));
        b.tiles(".0../.1../.2../....").swap(x, y, swipe).becomes(vine, WALLS);
    }
}

// ---- snails ----

TestBoard& withSnails(TestBoard& b) {
    return b.where('H', "snail_head").where('B', "snail_body").where('T', "snail_tail");
}

// A snail that has eaten its way along the bottom row. Each move has made it one cell longer.
class GrownSnail : public TestBoard {
public:
    explicit GrownSnail(int moves = 4) : TestBoard("*m____/######/Hgbgb#") {
        withSnails(*this);
        while (moves-- > 0) wait();
    }
    GrownSnail& wait() {
        (*this)->tellPieces(Moment::Swap);
        (*this)->resettle();
        (*this)->advanceTime();
        return *this;
    }
};

TEST(Snails, eat_one_fruit_with_each_move_but_not_after_a_booster) {
    TestBoard b("rg#/##b/~~H");
    passTurn(withSnails(b)).becomes("gr#/##H/~~T");
    EXPECT_EQ(b->score(), 0);

    TestBoard boosted("rg#/##b/~~H");
    withSnails(boosted).hit(0, 2).becomes("~g#/##b/~~H");
}

TEST(Snails, keep_off_belts_walls_blockers_molecules_and_chambers) {
    for (const char* record :
         {R"({"type": "conveyor_belt"})", R"({"type": "thin_wall", "data": ["top"]})",
          R"({"type": "snail_blocker"})", R"({"type": "trans_machine_molecule", "data": 1})"}) {
        TestBoard b("rg#bH");
        passTurn(withSnails(b).whereRecord('X', record).tiles("...X.")).becomes("gr#bH");
    }
    TestBoard b("rg#CH");
    withSnails(b).whereRecord('C', R"({"type": "match_object", "modifierType": "cryo_chamber"})");
    passTurn(b).becomes("gr#CH");
}

TEST(Snails, fall_with_their_head_and_live_on_when_cut) {
    const std::pair<int, const char*> CUTS[]{
        {4, ".....#"}, {3, "TBH.H#"}, {2, "TH.TH#"}, {1, "H.TBH#"}, {0, ".TBBH#"},
    };
    for (const auto& [x, after] : CUTS) {
        GrownSnail b;
        b.becomes("??????/??????/TBBBH#").hit(x, 0).becomes("??????/??????/" + std::string(after));
    }
}

TEST(Snails, miss_the_meal_of_the_move_that_cut_them) {
    GrownSnail b(2);
    b->tellPieces(Moment::Swap);
    b.hit(0, 0).becomes("??????/??????/.THgb#");
    b.wait().becomes("??????/??????/.TBHb#");
}

TEST(Snails, are_not_torn_by_a_spinner) {
    TestBoard b("op##/####/Hb##/rygr");
    b.whereRecord('X', R"({"type": "snail_blocker"})").tiles("..../..../..../XX..");
    passTurn(withSnails(b).where('S', "object_spinner").tiles("..../..../S.../...."));
    b.becomes("????/????/TH##/rygr");
}

TEST(Snails, a_line_goes_on_through_them) {
    TestBoard b("rg~~~/####~/-#Hb~");
    passTurn(withSnails(b)).becomes("?????/?????/-#TH~").hit(0, 0);
    EXPECT_EQ(pictureOfFirstWave(b), "...../...../x.xxx");
}

TEST(Snails, a_match_beside_head_and_tail_takes_the_whole_snail) {
    TestBoard b("op##/####/Hb##/rrgr");
    b.whereRecord('X', R"({"type": "snail_blocker"})").tiles("..../..../..../XX..");
    passTurn(withSnails(b)).becomes("????/????/TH##/rrgr").swap(3, 0, Left);
    EXPECT_EQ(b->specialObjectsInBoard(GameObjectType::SNAIL_HEAD), 0);
    EXPECT_EQ(hitsOnType(b, GameObjectType::SNAIL_TAIL) + hitsOnType(b, GameObjectType::SNAIL_HEAD), 2);
}

TEST(Snails, a_thick_head_that_is_hit_shields_the_tail_in_that_step) {
    TestBoard b("op##/####/Hb##/rrgr");
    withSnails(b).where('H', "snail_head", {}, 2);
    b.whereRecord('X', R"({"type": "snail_blocker"})").tiles("..../..../..../XXXX");
    passTurn(b).swap(3, 0, Left).becomes("????/????/TH##/????");
    EXPECT_EQ(b.at(1, 1).layerCount(), 1);
    EXPECT_EQ(hitsOnType(b, GameObjectType::SNAIL_TAIL), 0);
}

TEST(Snails, have_the_layers_that_the_level_gives_their_number) {
    TestBoard b("H#K");
    b.where('H', "snail_head", {}, 1).where('K', "snail_head", {}, 2);
    b.set("data",
          R"([{"type": "snail_head", "id": 1, "layer": 9}, {"type": "snail_head", "id": 2, "layer": 0}])");
    EXPECT_EQ(b.at(0, 0).layerCount(), 2);
    EXPECT_EQ(b.at(2, 0).layerCount(), 0);
}

// ---- blocks and pies ----

TEST(Blocks, take_one_hit_a_pass_on_any_cell_and_go_as_a_whole) {
    for (const char* type : {"donut", "brownie_plate"}) {
        TestBoard b("rrgr/Dd~~/dd-~");
        b.where('D', type, {}, 3).where('d', type, {}, 0);
        EXPECT_EQ(b.swap(3, 2, Left).at(0, 1).layerCount(), 2);
        EXPECT_EQ(b.hit(2, 0).at(0, 1).layerCount(), 1);
        b.hit(1, 0).becomes("~~??/~~??/~~??");
    }
}

TEST(Blocks, a_donut_makes_a_special_fruit_at_every_bite) {
    TestBoard b("rrgr#gby/Dd~~#byg/dd~~#ygb");
    b.where('D', "donut", {}, 3).where('d', "donut", {}, 0).swap(3, 2, Left);
    for (int bites = 1; bites <= 3; ++bites) {
        const std::string picture = b.picture();
        EXPECT_EQ(std::ranges::count(picture, '-') + std::ranges::count(picture, '|'), bites) << picture;
        if (bites < 3) b.hit(1, 0);
    }
}

TEST(Pies, fill_one_slice_for_each_colour_and_burst_with_the_last) {
    TestBoard b("~Prrgr");
    GameObject& pie = b.where('P', "color_pie_5").swap(5, 0, Left).at(1, 0);
    for (const Color color :
         {Color::RED, Color::PURPLE, Color::ANY, Color::GREEN, Color::RANDOM, Color::RANDOM})
        ColorPieObject::explodeWithColor(pie, color);
    EXPECT_EQ(pie.layerCount(), 1);
    ColorPieObject::explodeWithColor(pie, Color::RANDOM);
    b.becomes("......");
}

// ---- the path ----

class Path : public TestBoard {
public:
    explicit Path(std::string_view road) : TestBoard("GGbG/" + std::string(road)) {
        withTracks(*this, "path_chase").tiles("..../>>>>").where('G', "path_gems", "red");
        where('P', "path_character").where('E', "path_end").set("mode", R"("path")");
        set("goals",
            R"([{"type": "path", "object_type": "path_end", "value": 1, "path_movement": "path_gems"}])");
    }
};

TEST(Paths, three_gems_take_the_character_to_the_end) {
    Path b("PgyE");
    b.swap(3, 1, Left);
    EXPECT_TRUE(b->matchManager().complete());
    const auto arrives = [](const auto& hit) {
        return hit.second.piece.type() == GameObjectType::PATH_CHARACTER &&
               hit.second.piece.cell == Cell{3, 0};
    };
    EXPECT_TRUE(std::ranges::any_of(b.stage().all<happened::Hit>(), arrives));
    const auto soundOf = [](const auto& sound) { return sound.second.name; };
    EXPECT_EQ(std::ranges::count(b.stage().all<happened::Sound>(), rt::Name("hm_pathmode_sfx_isotope_move"),
                                 soundOf),
              1);
}

TEST(Paths, a_blocker_costs_a_step_for_each_hit) {
    Path b("PgCE");
    b.where('C', "crate", {}, 2).swap(3, 1, Left).becomes("????/gP~E");
    EXPECT_EQ(PathChaseManager::of(*b).totalStepsTaken(), 3);
    EXPECT_DOUBLE_EQ(b->objectiveManager().calculateGoalsRemainingRatio(), 1.0 / 3);
}

TEST(Paths, doubled_gems_give_two_steps_each) {
    Path b("PCCE");
    b.where('C', "crate", {}, 2).where('D', "match_doubler").tiles("D.../....").swap(3, 1, Left);
    EXPECT_EQ(PathChaseManager::of(*b).totalStepsTaken(), 6);
}

TEST(Paths, the_character_breaks_even_a_closed_chamber) {
    Path b("PCyE");
    b.whereRecord('C', R"({"type": "match_object", "color": "blue", "modifierType": "cryo_chamber"})");
    b.swap(3, 1, Left).becomes("????/byPE");
}

TEST(Paths, a_character_off_the_path_uses_up_its_steps_where_it_stands) {
    Path b("ygyE");
    b->addObject(b->factory().createModel({.type = GameObjectType::PATH_CHARACTER, .cell = {0, 1}}));
    PathChaseManager& path = PathChaseManager::of(*b);
    path.pendingSteps = 3;
    act(b, SpecialObjectManager::PATH_CHASE).becomes("P???/ygyE");
    EXPECT_EQ(std::tuple(path.pendingSteps, path.totalStepsTaken(), path.actualStepsTaken()),
              std::tuple(0, 3, 0));
}

TEST(Paths, steps_that_were_not_taken_do_not_reach_the_replay) {
    Path b("PgyE");
    PathChaseManager::of(*b).pendingSteps = 2;
    b.game().resetForReplay(1);
    b.start().becomes("????/PgyE");
}

}  // namespace
}  // namespace test
