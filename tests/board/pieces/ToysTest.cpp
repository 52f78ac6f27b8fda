// The pieces that count moves, throw things, hatch, or hold other pieces.
#include "../Hits.h"
#include "board/pieces/classes/CherryBombObject.h"
#include "board/pieces/classes/ColorPieObject.h"
#include "board/pieces/classes/SpinachCannonObject.h"
#include "board/pieces/classes/TransMachineObject.h"
#include "board/pieces/components/MoleculeComponent.h"
#include "data/formats/Json.h"

namespace test {
namespace {

using namespace game;

// The fillers ('~') of this board can be swapped, so `pass` can make a move that matches nothing.
struct Waiting : TestBoard {
    explicit Waiting(std::string_view picture) : TestBoard(picture) {
        define("filler", R"({"type": "filler", "color": "any", "flags": 208})");
    }
};

TestBoard& pass(TestBoard& b, int moves = 1) {
    b->freeMove = true;
    while (moves-- > 0) b.swap(0, b->height() - 1, Right);
    b->freeMove = false;
    return b;
}

int count(TestBoard& b, char letter) {
    return int(std::ranges::count(b.picture(), letter));
}

int chargeAt(TestBoard& b, int x, int y = 0) {
    return b.at(x, y).look().moleculeState;
}

// ---- shells ----

TEST(Shells, hatch_after_their_moves_and_the_snail_goes_where_it_faced) {
    for (int seed = 0; seed < 6; ++seed) {
        Waiting b("~~#gSb");
        b.where('S', "snail_shell", "any", 3).where('H', "snail_head").where('T', "snail_tail").seed(seed);
        pass(b, 2).hit(0, 0).becomes("~~#gSb");
        const Direction facing = pass(b).becomes("~~#gHb").at(4, 0).look().facing;
        pass(b).becomes(facing == Left ? "~~#HTb" : "~~#gTH");
        EXPECT_EQ(hitsOnType(b, GameObjectType::SNAIL_SHELL), 0);
    }
}

TEST(Shells, break_only_by_what_suits_their_colour) {
    const struct {
        const char* before;
        bool byMatch, plainBreaks, blueBreaks;
    } HITS[]{{"Srrgr", true, true, false},
             {"Sbbgb", true, true, true},
             {"S@###", false, false, true},
             {"S-###", false, true, true},
             {"S^###", false, true, true}};
    for (const auto& [before, byMatch, plainBreaks, blueBreaks] : HITS) {
        for (const auto& [color, breaks] : {std::pair("any", plainBreaks), std::pair("blue", blueBreaks)}) {
            std::string picture = before;
            if (picture == "Sbbgb" && color == std::string("blue")) picture = "#Sbgb";
            TestBoard b(picture);
            b.where('S', "snail_shell", color, 9);
            byMatch ? b.swap(4, 0, Left) : b.hit(1, 0);
            EXPECT_EQ(count(b, 'S'), !breaks) << before << ' ' << color;
        }
    }
}

TEST(Shells, come_from_a_spawner_while_there_are_too_few_snails) {
    Waiting b("~~#g#b#y#");
    b.where('S', "snail_shell").where('H', "snail_head").where('X', "snail_spawn_blocker").tiles(".......X.");
    b.whereRecord('N',
                  R"({"type": "snail_shell_spawner", "data": {"turnsToSpawn": 2, "maxSnailAmount": [1]}})");
    b.tiles("..N......");
    EXPECT_EQ(count(pass(b), 'S'), 0);
    EXPECT_EQ(count(pass(b), 'S'), 1);
    EXPECT_EQ(count(pass(b), 'H'), 1);
    EXPECT_EQ(count(pass(b, 4), 'S'), 0);
    b.hit(int(b.picture().find('H')), 0);
    EXPECT_EQ(count(pass(b), 'S'), 1);
    EXPECT_EQ(pass(b).hit(int(b.picture().find('H')), 0).picture(), "~~#~#~#y#");
    pass(b, 3).becomes("~~#~#~#y#");
}

// ---- under the fruit ----

TEST(DiscoSquares, light_up_and_count_once_under_what_can_be_matched) {
    struct Ear : BoardListener {
        void onDiscoSquareTriggered() override { ++lit; }
        int lit = 0;
    } ear;
    TestBoard b("g#~#b#y");
    b.where('d', "disco_square").where('D', "disco_square", {}, "1").tiles("d.d.D.d").refill("o");
    b.goal("disco_square", 9);
    ear.listenTo(b->bus());
    b.hit(0, 0).hit(0, 0).hit(2, 0).hit(4, 0);
    EXPECT_EQ(ear.lit, 1);
    EXPECT_EQ(b->goals[0].current, 1);
    for (const auto& [x, lit] : {std::pair(0, 1), {2, 0}, {4, 1}, {6, 0}})
        EXPECT_EQ(b.at(x, 0, 1).look().variant, lit);
}

TEST(Swappers, exchange_all_that_lies_on_them_at_the_start_and_once_in_every_move) {
    Waiting b("~~r#b#y");
    b.where('1', "piece_swapper", {}, 1)
        .where('2', "piece_swapper", {}, "1")
        .where('3', "piece_swapper", {}, 3);
    b.where('i', "ice").tiles("..1.2.3").tiles("..i....");
    b.becomes("~~b#r#y").becomes("....i..", Layer::OBSTRUCTIONS);
    pass(b).becomes("~~r#b#y").becomes("..i....", Layer::OBSTRUCTIONS);
    pass(b).becomes("~~b#r#y");
}

TEST(Swappers, what_they_line_up_matches_and_a_block_stays_whole) {
    board("ggb#g").where('1', "piece_swapper", {}, 1).tiles("..1.1").becomes("~~~#b");
    TestBoard b("Dd~/ddg");
    b.where('D', "donut", {}, 2)
        .where('d', "donut", {}, 0)
        .where('1', "piece_swapper", {}, 1)
        .tiles(".../1.1");
    b.becomes("DD~/DDg");
}

TEST(RocketPops, fire_in_their_direction_when_they_are_freed) {
    for (const auto& [direction, after] :
         {std::pair("row", "gby/~~~"), {"column", "~by/~op"}, {"x", "g~y/~op"}}) {
        TestBoard b("gby/rop");
        b.where('i', "ice")
            .whereRecord('P', R"({"type": "rocket_pop", "data": {"index": "1x1", "direction": [")" +
                                  std::string(direction) + R"("]}})");
        b.tiles(".../i..").tiles(".../P..").at(0, 0).explode();
        std::string hit = "gby/rop";
        for (std::size_t i = 0; i < hit.size(); ++i)
            if (b.picture()[i] == '.') hit[i] = '~';
        EXPECT_EQ(hit, after);
    }
}

// ---- the machine ----

std::string poolEntry(std::string type, std::string color, int weight) {
    return R"({"gameObject": {"selectedItem": ")" + type + R"("}, "gameObjectColor": {"selectedItem": ")" +
           color + R"("}, "muffinLayer": {"selectedIndex": 1}, "itemScore": {"text": ")" +
           std::to_string(weight) + "\"}}";
}

TestBoard& withMachine(TestBoard& b, std::string settings,
                       std::string pool = poolEntry("rainbow", "any", 1)) {
    b.where('1', "trans_machine_molecule", {}, 1).where('2', "trans_machine_molecule", {}, 2);
    b.where('3', "trans_machine_molecule", {}, 3);
    return b.whereRecord('M', R"({"type": "trans_machine", "data": {)" + settings +
                                  R"(, "gameObjectData": [)" + pool + "]}}");
}

TEST(TransMachines, throw_on_their_beat_and_a_spared_molecule_converts_its_piece) {
    for (const auto& [startAt, firstThrow] : {std::pair("0", 4), {"3", 1}}) {
        Waiting b("~~Mg");
        withMachine(b, R"("fireMolecule": "4", "startTransMachineAt": )" + std::string(startAt));
        EXPECT_EQ(chargeAt(pass(b, firstThrow - 1).hit(2, 0).hit(0, 0), 3), 0);
        EXPECT_EQ(b.at(2, 0).look().variant, 3);
        for (const int charge : {1, 2, 3}) EXPECT_EQ(chargeAt(pass(b), 3), charge);
        pass(b).becomes("~~M*");
    }
}

TEST(TransMachines, throw_each_molecule_at_another_piece_and_none_at_what_is_covered) {
    Waiting b("~~Mg-bC^");
    b.whereRecord('C', R"({"type": "match_object", "modifierType": "cryo_chamber"})");
    b.where('B', "bush_blocker").tiles(".....B..");
    pass(withMachine(b, R"("fireMolecule": 1, "moleculesToSpawn": 5, "startMoleculeAt": 2)"));
    for (int x = 0; x < 8; ++x) EXPECT_EQ(chargeAt(b, x), x == 3 || x == 4 ? 2 : 0) << x;
}

TEST(TransMachines, draw_by_weight_and_never_what_the_piece_is_already) {
    TestBoard b("Mr");
    withMachine(b, R"("fireMolecule": 4)",
                poolEntry("bee", "any", 1) + "," + poolEntry("rainbow", "any", 0) + "," +
                    poolEntry("match_object", "red", 1));
    std::map<std::string, int> drawn;
    for (int i = 0; i < 400; ++i) ++drawn[TransMachineObject::setConvertedPiece(b.at(0, 0))->id.text()];
    EXPECT_NEAR(drawn["bee"], 200, 40);
    EXPECT_EQ(drawn["bee"] + drawn["match_object_red"], 400);
    for (int i = 0; i < 20; ++i) {
        MoleculeComponent::putOn(b.at(1, 0), 1, 4);
        EXPECT_EQ(b.at(1, 0).look().convertedPiece->type, GameObjectType::BEE);
    }
}

TEST(TransMachines, a_lesson_makes_them_throw_once_without_a_move) {
    TestBoard b("Mg#b");
    GameObject& machine = withMachine(b, R"("fireMolecule": 2, "moleculesToSpawn": 2)").at(0, 0);
    EXPECT_FALSE(TransMachineObject::fireMoleculeFTUE(machine));
    EXPECT_EQ(chargeAt(b, TransMachineObject::fireMoleculeFTUE(machine).value().x), 1);
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(TransMachineObject::fireMoleculeFTUE(machine));
    EXPECT_EQ(chargeAt(b, 1) + chargeAt(b, 3), 1);
}

TEST(Molecules, shield_their_piece_at_the_cost_of_a_charge) {
    const struct {
        const char* name;
        const char* before;
        const char* molecules;
        const char* after;
        int charge;  // the left molecule's charge after the move
    } MOVES[]{
        {"beside a match", "brrgrM", "2.....", "b~~~gM", 1},
        {"with its last charge", "brrgrM", "1.....", "b~~~gM", 0},
        {"in a match", "#rrgrM", ".3....", "#r~~gM", 2},
        {"in a match of nothing but molecules", "#rrgrM", ".33.3.", "#~~~gM", 0},
        {"under a line", "b#-rgrM", "3......", "b#~~~~M", 2},
    };
    for (const auto& [name, before, molecules, after, charge] : MOVES) {
        SCOPED_TRACE(name);
        TestBoard b(before);
        withMachine(b, R"("fireMolecule": 4)").tiles(molecules).swap(b->width() - 2, 0, Left).becomes(after);
        EXPECT_EQ(chargeAt(b, before[0] == '#'), charge);
    }
}

TEST(Molecules, grow_again_in_the_move_after_a_hit) {
    Waiting b("~~M#g");
    withMachine(b, R"("fireMolecule": 9)").tiles("....2").hit(4, 0);
    EXPECT_EQ(chargeAt(pass(b), 4), 1);
    EXPECT_EQ(chargeAt(pass(b), 4), 2);
}

TEST(Molecules, move_to_the_special_piece_of_their_match_but_not_to_a_rainbow) {
    for (const auto& [before, charge] : {std::pair("##r#M/rrgr#", 2), {"##r#M/rrgrr", 0}}) {
        TestBoard b(before);
        withMachine(b, R"("fireMolecule": 4)").tiles("..3../.....").swap(2, 1, Down);
        EXPECT_TRUE(b.at(2, 0).definition().isPowerup);
        EXPECT_EQ(chargeAt(b, 2), charge);
    }
}

TEST(Molecules, a_conversion_in_the_last_move_may_still_win_the_level) {
    TestBoard b("rrgrMbby");
    withMachine(b, R"("fireMolecule": 4)", poolEntry("match_object", "blue", 1)).tiles(".......3");
    EXPECT_TRUE(b.moves(1).goal("match_object", 3, "blue").swap(3, 0, Left)->matchManager().complete());
}

TEST(Molecules, make_muffins_of_the_pools_thickness_and_nothing_of_an_empty_pool) {
    Waiting b("~~Mg");
    EXPECT_EQ(pass(withMachine(b, R"("fireMolecule": 4)", poolEntry("muffin", "any", 1)).tiles("...3"))
                  .at(3, 0)
                  .layerCount(),
              1);
    Waiting empty("~~Mg");
    EXPECT_EQ(chargeAt(pass(withMachine(empty, R"("fireMolecule": 4)", "").tiles("...3")).becomes("~~Mg"), 3),
              0);
}

// ---- the cannon ----

int leavesOn(TestBoard& b) {
    return int(std::ranges::count_if(b->objects(),
                                     [](auto* piece) { return piece->hasModifier(ModifierType::SPINACH); }));
}

TEST(Cannons, count_every_cascade_and_rock_before_they_shoot) {
    const struct {
        const char* record;
        int leavesAfterOneMove, afterThree;
        bool rocksAtTheStart;
    } CANNONS[]{
        {R"("id": 9)", 1, 2, false},
        {R"("id": "2", "turns_to_shoot": 2, "splats_per_shot": 2)", 2, 3, true},
        {R"("id": 2, "turns_to_shoot": 6, "splats_per_shot": 1)", 0, 1, false},
        {R"("id": 2, "splats_per_shot": 1)", 0, 0, false},
    };
    for (const auto& [record, afterOne, afterThree, rocks] : CANNONS) {
        SCOPED_TRACE(record);
        Waiting b("~~Cgby-");
        b.where('C', "spinach_cannon", {}, 2)
            .set("data", R"([{"type": "spinach_cannon", )" + std::string(record) + "}]");
        EXPECT_EQ(SpinachCannonObject::isAboutToFire(b.at(2, 0).look()), rocks);
        EXPECT_EQ(leavesOn(pass(b)), afterOne);
        EXPECT_EQ(leavesOn(pass(b, 2)), afterThree);
    }
}

TEST(Cannons, their_leaves_unwrap_a_special_piece_in_the_fruits_colour) {
    for (const bool byMatch : {true, false}) {
        TestBoard b("Cb-|g-");
        b.where('C', "spinach_cannon", {}, 1)
            .where('g', "row_breaker", "green")
            .where('B', "bomb_breaker", "blue");
        b.where('-', "path_gems", "red").where('|', "path_gems", "red");
        b.set(
            "data",
            R"([{"type": "spinach_cannon", "id": 1, "turns_to_shoot": 1, "splats_per_shot": 1, "spawn_bomb": true}])");
        (byMatch ? b.swap(5, 0, Left) : b.hit(1, 0)).becomes("CB????");
    }
}

// ---- bombs, boxes, splashers ----

TEST(CherryBombs, show_another_entry_after_each_move_and_throw_it_at_the_third_hit) {
    Waiting b("~~B#g#b#y/#######o#");
    b.where('B', "cherry_bomb", {}, 0).where('G', "path_gems").goal("cherry_bomb", 2);
    EXPECT_EQ(CherryBombObject::entryOnShow(pass(b, 12).at(2, 1).look(), *b).types,
              GameObjectType::PATH_GEMS);
    EXPECT_EQ(count(b.hit(2, 1).hit(2, 1), 'G'), 0);
    EXPECT_EQ(count(b.hit(2, 1).becomes("~~~??????/?????????"), 'G'), 3);
    EXPECT_EQ(b->goals[0].current, 1);
}

TEST(CherryBombs, take_one_hit_from_a_match_and_their_list_from_the_level) {
    TestBoard b("r###y/rB###/grr##/r####");
    b.where('B', "cherry_bomb", {}, 2).where('X', "x_breaker", "yellow").where('Y', "x_breaker", "green");
    b.set("data", R"([{"type": "cherry_bomb", "id": 2, "objects": [{"types": "bee"}]},
                      {"type": "cherry_bomb", "id": "2", "objects": [{"types": "x_breaker,x_breaker"}]},
                      {"type": "cherry_bomb", "id": 2, "objects": []}])");
    EXPECT_EQ(b.swap(0, 0, Up).at(1, 2).layerCount(), 2);  // hit once, though the match touches two sides
    b.hit(1, 2).hit(1, 2).becomes("????X/?????/?????/Y####");
}

TEST(CherryBombs, throw_bees_that_keep_their_own_colour) {
    TestBoard b("B#e#g");
    b.where('B', "cherry_bomb", {}, 1).where('e', "bee");
    b.set("data", R"([{"type": "cherry_bomb", "id": 1, "objects": [{"types": "bee"}]}])");
    b.hit(0, 0).hit(0, 0).hit(0, 0).becomes("~#e#e");
    EXPECT_EQ(b.at(4, 0).color(), b.at(2, 0).color());
}

TEST(SurpriseBoxes, leave_a_piece_of_their_list_with_or_without_a_stage) {
    const struct {
        const char* record;
        int hits;
        const char* after;
    } BOXES[]{
        {R"("objects": [{"type": "rainbow"}])", 3, "*"},
        {R"("layer": 0, "objects": [{"type": "match_object", "color": "blue"}])", 1, "b"},
        {R"("layer": 1, "objects": [])", 2, "~"},
    };
    for (const auto& [record, hits, after] : BOXES) {
        for (const bool seen : {true, false}) {
            TestBoard b("S");
            b.where('S', "surprise_box", {}, 7)
                .set("data", R"([{"type": "surprise_box", "id": 7, )" + std::string(record) + "}]");
            if (!seen) b.game().setStage(nullptr);
            for (int hit = 0; hit < hits; ++hit) b.becomes("S").hit(0, 0);
            b.becomes(after);
        }
    }
}

TEST(Splashers, paint_their_diagonals_when_the_cascade_is_over_and_leave_no_gap) {
    TestBoard b("g~*###/#Srrgr/-#y###");
    b.where('S', "splasher", "blue").where('B', "row_breaker", "blue").swap(5, 1, Left);
    b.becomes("b~????/#~????/B#b###");
    const auto isSplash = [](const auto& sound) {
        return sound.second.name == rt::Name("hm_sfx_explode_splasher");
    };
    EXPECT_EQ(std::ranges::count_if(b.stage().all<happened::Sound>(), isSplash), 1);
    EXPECT_EQ(b.stage().all<happened::Flight>().size(), 3u);
}

TEST(Splashers, splash_at_once_when_they_are_hit_but_not_through_a_leaf) {
    TestBoard b("g#L/#S#");
    b.whereRecord('L', R"({"type": "match_object", "color": "yellow", "modifierType": "spinach"})");
    b.where('S', "splasher", "blue").at(1, 0).explode();
    EXPECT_EQ(b.becomes("b#L/#.#").at(2, 1).color(), Color::YELLOW);
}

TEST(Pies, in_a_cage_catch_up_on_the_hits_that_it_took) {
    TestBoard b("Pg");
    b.whereRecord('P', R"({"type": "color_pie_5", "modifierType": "timelock", "modifierData": 1})");
    for (const Color color : {Color::RED, Color::GREEN, Color::BLUE, Color::YELLOW, Color::ORANGE})
        ColorPieObject::explodeWithColor(b.at(0, 0), color);
    EXPECT_EQ(b.at(0, 0).layerCount(), 1);
    b->advanceTime();
    b.becomes("~~");
}

TEST(DragonFruit, counts_when_it_is_matched_in_time_and_goes_bad_otherwise) {
    for (const auto& [movesBefore, collected] : {std::pair(4, 1), {5, 0}}) {
        Waiting b("~~Drgr");
        pass(b.where('D', "dragon_fruit").goal("dragon_fruit", 9), movesBefore).swap(5, 0, Left);
        EXPECT_EQ(std::pair(count(b, 'D'), b->goals[0].current), std::pair(0, collected));
    }
}

}  // namespace
}  // namespace test
