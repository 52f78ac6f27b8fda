#include "app/editor/model/EditorBoard.h"
#include "app/editor/model/LevelGenerator.h"
#include "app/editor/model/LevelValidation.h"
#include "app/editor/model/LevelsTemplate.h"
#include "data/formats/Json.h"
#include "features/level/round/BoardService.h"
#include "services/bus/BoardNotifications.h"
#include "support/Services.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using rt::parseJson;
using rt::Value;

constexpr int TILES = 10;

Brush removal(std::string_view kind, int layer = Brush::OWN_LAYER) {
    return {.type = std::string(kind), .layer = layer};
}

struct Painting : testing::Test {
    Painting() { board->loadLevel(level); }

    // The board, with the top row first. Each cell is the first letter of its type, or '.' if it is empty.
    std::string picture(int layer = Layer::PIECES) const {
        std::string letters;
        for (int y = level.height - 1; y >= 0; --y) {
            for (int x = 0; x < level.width; ++x)
                letters += board->getObject({x, y}, layer)["type"].toString(".")[0];
            if (y > 0) letters += '/';
        }
        return letters;
    }

    test::Services game;
    LevelDef level = LevelsTemplate::createLevel(5, 3, 3);
    rt::Ref<EditorBoard> board = rt::make<EditorBoard>(BoardService::instance().config());
};

TEST_F(Painting, every_edit_is_undone_and_redone_in_one_step) {
    const struct {
        Brush brush;
        Cell cell;
        const char *pieces, *tiles;
    } cases[]{
        {{"crate", "any", "2"}, {1, 1}, "mmm/mcm/mmm", "c../.c./..."},
        {{"empty"}, {1, 1}, "mmm/mem/mmm", "c../.../..."},
        {{"donut", "any", "5"}, {1, 1}, "mmm/mdd/mdd", "c../.c./..."},
        {removal("removeObjects", TILES), {1, 1}, "mmm/mmm/mmm", "c../.../..."},
        {removal("removeObjects", Layer::PIECES), {1, 1}, "mmm/m.m/mmm", "c../.c./..."},
        {removal("removeAllObjects"), {1, 1}, "mmm/m.m/mmm", "c../.../..."},
        {removal("removeAllObjectsLayer", TILES), {2, 0}, "mmm/mmm/mmm", ".../.../..."},
    };
    for (const Cell cell : {Cell{0, 2}, Cell{1, 1}}) board->setObject({"cracker"}, cell);
    for (const auto& [brush, cell, pieces, tiles] : cases) {
        SCOPED_TRACE(brush.type);
        board->setObject(brush, cell);
        board->undo();
        EXPECT_EQ(picture() + " " + picture(TILES), "mmm/mmm/mmm c../.c./...");
        board->redo();
        EXPECT_EQ(picture(), pieces);
        EXPECT_EQ(picture(TILES), tiles);
        board->undo();
    }
}

TEST_F(Painting, what_cannot_be_placed_changes_nothing) {
    board->setObject({"donut", "any", "5"}, {2, 1});
    board->setObject({"donut", "any", "5"}, {0, 0});
    board->setObject({"unicorn"}, {0, 0});
    board->setObject({"crate"}, {3, 0});
    EXPECT_FALSE(board->fillBoardWithObjectOrModifier(removal("removeAllObjectsLayer", 14)));
    EXPECT_EQ(picture(), "mmm/mmm/mmm");
    EXPECT_FALSE(board->isDirty());
}

TEST_F(Painting, the_same_stroke_twice_is_one_edit_and_a_new_edit_leaves_redo) {
    for (int strokes = 0; strokes < 2; ++strokes) board->setObject({"crate", "any", "2"}, {0, 0});
    board->undo();
    EXPECT_EQ(picture(), "mmm/mmm/mmm");
    board->setObject({"bee"}, {2, 2});
    board->redo();
    EXPECT_EQ(picture(), "mmb/mmm/cmm");
}

TEST_F(Painting, a_plate_goes_whole_and_comes_back_whole) {
    board->setObject({"brownie_plate", "any", "8"}, {0, 2});
    EXPECT_EQ(board->getObject({0, 2})["data"], "8");
    EXPECT_FALSE(board->getObject({1, 1}).has("data"));
    board->setObject({"crate"}, {1, 1});
    EXPECT_EQ(picture(), "..m/.cm/mmm");
    board->undo();
    EXPECT_EQ(picture(), "bbm/bbm/mmm");
}

TEST_F(Painting, a_buried_target_drives_out_those_that_it_overlaps) {
    board->setObject({"target", "any", "2x1"}, {0, 1});
    board->setObject({"target", "any", "1x1"}, {0, 0});
    board->setObject({"popsicle", "any", "2x2"}, {1, 2});
    EXPECT_EQ(picture(Layer::TARGETS), ".p./.../t..");
}

TEST_F(Painting, filling_and_clearing_leave_the_holes) {
    board->setObject({"empty"}, {2, 2});
    board->fillBoardWithObjectOrModifier({"crate"}, EditorBoard::Pattern::Checkerboard);
    EXPECT_EQ(picture(), "cme/mcm/cmc");
    board->fillBoardWithObjectOrModifier({"cracker"});
    EXPECT_EQ(picture(TILES), "cc./ccc/ccc");
    board->clearLayers();
    EXPECT_EQ(picture() + " " + picture(TILES), "..e/.../... .../.../...");
    board->undo();
    EXPECT_EQ(picture() + " " + picture(TILES), "cme/mcm/cmc cc./ccc/ccc");
}

TEST_F(Painting, modifiers_lie_on_the_piece_and_come_off_one_or_all) {
    board->fillBoardWithObjectOrModifier({"timelock", "any", "3"});
    board->setObject({"spinach"}, {0, 0});
    EXPECT_EQ(board->getObject({0, 0})["modifierType"], "spinach");
    EXPECT_FALSE(board->getObject({0, 0}).has("modifierData"));
    board->setObject(removal("removeModifiers"), {0, 0});
    EXPECT_FALSE(board->getObject({0, 0}).has("modifierType"));
    EXPECT_EQ(board->getObject({1, 0})["modifierData"], "3");
    board->setObject(removal("removeAllModifiers"), {0, 0});
    EXPECT_FALSE(board->getObject({2, 2}).has("modifierType"));
    board->undo();
    EXPECT_EQ(board->getObject({2, 2})["modifierType"], "timelock");
}

TEST_F(Painting, a_goal_follows_the_count_of_its_pieces_until_the_edits_are_dropped) {
    level.goals = {parseJson(R"({"type": "customer", "object_type": "cracker", "value": 40})"),
                   parseJson(R"({"type": "customer", "object_type": "cow", "value": 1})"),
                   parseJson(R"({"type": "customer", "object_type": "match_object", "value": 30})")};
    board->setObject({"cracker"}, {0, 0});
    EXPECT_EQ(level.goals[0]["value"], 40) << "orders are the designer's own";

    level.mode = "clear_tiles";
    board->setObject({"cracker", "any", "2"}, {1, 0});
    board->setObject({"cow", "any", "2"}, {2, 2});
    EXPECT_EQ(level.goals[0]["value"], 2);
    EXPECT_EQ(level.goals[1]["value"], 3);
    EXPECT_EQ(level.goals[2]["value"], 30) << "and so is fruit everywhere";
    board->setObject({"empty"}, {0, 0});
    EXPECT_EQ(level.goals[0]["value"], 1);
    board->undo();
    EXPECT_EQ(level.goals[0]["value"], 2);
    board->restart();
    EXPECT_EQ(level.goals[0]["value"], 40);

    board->setObject({"cracker"}, {0, 0});
    board->saveToLevel();
    board->restart();
    EXPECT_EQ(level.goals[0]["value"], 1);
}

TEST_F(Painting, a_save_keeps_what_no_brush_can_paint_and_reuses_the_table) {
    level.object_db = {parseJson(R"({"type": "bee"})"), parseJson(R"({"type": "crate", "data": 2})"),
                       parseJson(R"({"type": "unicorn", "horn": true})")};
    level.objects = {{0, 0, 1}, {1, 0, 2}};
    board->restart();
    board->setObject({"crate", "any", "2"}, {2, 0});
    board->setObject({"rocket_pop", "row"}, {2, 0});
    EXPECT_EQ(level.objects.size(), 2u);
    board->saveToLevel();
    EXPECT_FALSE(board->isDirty());
    EXPECT_EQ(level.toJSONObject()["object_db"], parseJson(R"([{"type": "crate", "data": 2},
        {"type": "unicorn", "horn": true}, {"id": "rocket_pop_any", "type": "rocket_pop", "color": "any"}])"));
    EXPECT_EQ(level.toJSONObject()["objects"], parseJson(R"({"0_0": 0, "1_0": 1, "2_0": 0})"));
    EXPECT_EQ(level.toJSONObject()["layers"], parseJson(R"({"4": {"2_0": 2}})"));
}

TEST_F(Painting, machines_take_new_settings_and_keep_the_others) {
    board->setObject({"trans_machine", "", parseJson(R"({"showRandomItem": true})")}, {0, 0});
    board->saveToLevel();
    test::bus().send(NotificationType::EDITOR_UPDATE_ALL_TRANS_MACHINES,
                     parseJson(R"({"fireMolecule": "2"})"));
    EXPECT_EQ(board->getObject({0, 0})["data"],
              parseJson(R"({"showRandomItem": true, "fireMolecule": "2"})"));
    EXPECT_TRUE(board->isDirty());
}

// ---- the generator ----

int countOf(const Value& layout, std::string_view type) {
    return int(std::ranges::count_if(layout.members(),
                                     [&](const auto& cell) { return cell.value["type"] == type; }));
}

TEST(LevelGenerator, mirrors_what_it_grows_and_a_reroll_keeps_the_holes) {
    for (std::uint64_t seed = 0; seed < 20; ++seed) {
        rt::Random random(seed);
        LevelGenerator generator(random);
        LevelGeneratorDef settings;
        settings.obstacleList.add(LevelGeneratorType::OBSTACLE_LIST()["muffin"]);
        const Value layout = generator.createNewLayout(&settings);
        ASSERT_EQ(layout.size(), 72u);
        EXPECT_EQ(layout["0_0"]["type"], "empty");
        for (const auto& [key, piece] : layout.members()) {
            const Cell cell = *Cell::parse(key);
            EXPECT_EQ(piece, (layout[Cell{8 - cell.x, cell.y}.position()]));
            EXPECT_EQ(piece, (layout[Cell{cell.x, 7 - cell.y}.position()]));
        }
        settings.obstacleList.setElement(1, LevelGeneratorType::OBSTACLE_LIST()["sugar"]);
        const Value rerolled = generator.rerollObstacles(&settings);
        EXPECT_EQ(countOf(rerolled, "empty"), countOf(layout, "empty"));
        EXPECT_EQ(countOf(rerolled, "muffin"), 0);
    }
}

TEST(LevelGenerator, fills_as_many_cells_as_it_has_cycles_and_gives_up_where_it_cannot_grow) {
    rt::Random random(3);
    LevelGenerator generator(random);
    LevelGeneratorDef settings{
        .startingValuesArray = {"1_1"}, .xSymmetry = false, .ySymmetry = false, .zSymmetry = false};
    const Value layout = generator.createNewLayout(&settings);
    EXPECT_EQ(countOf(layout, "empty"), 5);
    EXPECT_EQ(layout["0_1"]["type"], "match_object");
    EXPECT_EQ(layout["1_0"]["type"], "match_object");

    settings.obstacleList = parseJson(R"([{"type": "sugar", "cycles": 2000000000}])");
    EXPECT_EQ(countOf(generator.createNewLayout(&settings), "sugar"), 1);
}

// ---- validation ----

TEST(LevelValidation, names_each_mistake_and_nothing_else) {
    const std::pair<const char*, const char*> cases[]{
        {R"({"numericId": 6, "boosters": [], "pregame_boosters": [], "scores": [5000, 7000, 9001]})", ""},
        {R"({"numericId": 7, "boosters": [], "pregame_boosters": []})",
         "Level 7:  missing in-game boosters\n"},
        {R"({"numericId": 21, "pregame_boosters": []})", "Level 21:  missing pre-game boosters\n"},
        {R"({"scores": [5000, 7000, 9000], "goals": [{"value": 1}, {}]})",
         "Level 1:  has default scores\nLevel 1: Goal 1 has no order value\n"},
        {R"({"colors": {"purple": 0}, "object_db": [{"id": "color_pie_5"}]})", ""},
        {R"({"colors": {"purple": 1}, "object_db": [{"id": "color_pie_5"}]})",
         "Level 1:  spawns purple with a 5 color pie\n"},
        {R"({"mode": "clear_tiles", "object_db": [{"type": "cracker"}, {"id": "popsicle"}, {"id": "controllable_tile"}]})",
         "Level 1:  popsicles in a non-popsicle level\nLevel 1:  boss tiles in a non-boss level\n"},
        {R"({"object_db": [{"type": "portal_inlet", "data": "1"}, {"type": "portal_outlet", "data": 1}],
             "layers": {"16": {"2_1": 0, "2_5": 1}}})",
         "Level 1:  portal inlet and outlet 2_1 in the same column\n"},
        {R"({"object_db": [{"type": "portal_inlet", "data": 1}, {"type": "portal_outlet", "data": 1},
             {"type": "invisible_brick"}], "objects": {"2_3": 2}, "layers": {"16": {"2_1": 0, "2_5": 1}}})",
         ""},
        {R"({"object_db": [{"id": "portal_inlet", "data": 4}, {"id": "spring", "data": 2}, {"id": "spring_target", "data": 3}]})",
         "Level 1: Inlet 4 missing corresponding outlet\nLevel 1: Spring 2 missing corresponding spring "
         "target\n"},
        {R"({"object_db": [{"id": "piece_swapper"}, {"id": "piece_swapper"}], "layers": {"3": {"0_0": 0, "1_0": 0, "2_0": 1}}})",
         "Level 1: Swapper 1,1 missing corresponding other swapper\n"},
        {R"({"mode": "collect_target", "object_db": [{"type": "conveyor_belt"}, {"type": "popsicle", "data": "1x2"},
             {"type": "rocket_pop", "data": {"index": "1x1"}}], "layers": {"2": {"0_1": 0, "1_1": 0}, "4": {"0_1": 1, "1_1": 2, "2_1": 1}}})",
         "Level 1:  invalid sized popsicle on a conveyor belt at 0_1\n"},
        {R"({"object_db": [{"id": "empty"}, {"id": "ice"}], "objects": {"3_2": 0}, "layers": {"8": {"3_2": 1, "0_0": 1}}})",
         "Level 1: Invalid piece on empty space at 3_2\n"},
        {R"({"object_db": [{"id": "trans_machine_molecule"}]})",
         "Level 1:  Can't be a Molecule without a Trans Machine\n"},
        {R"({"object_db": [{"id": "trans_machine_molecule"},
             {"id": "trans_machine", "data": {"fireMolecule": "4", "startTransMachineAt": "2", "gameObjectData": [{}]}}]})",
         ""},
        {R"({"object_db": [{"id": "trans_machine", "data": {"fireMolecule": 4, "startTransMachineAt": 4, "startMoleculeAt": 4}}]})",
         "Level 1:  Trans Machine must have at least one object in the Pool Object\n"
         "Level 1:  Trans Machine must have between 1 and 4 on the 'Fire molecule every # turn' option\n"
         "Level 1:  Trans Machine must have between 1 and 4 on the 'Start Molecule at' option\n"
         "Level 1:  Trans Machine must have between 0 and 3 on the 'Start Trans Machine at' option\n"
         "Level 1:  Trans Machine mustn't have 'Start Trans Machine at' option greater than 'Fire Molecule "
         "every # turn' "
         "option\n"},
    };
    for (const auto& [members, findings] : cases) {
        Value record = parseJson(R"({"numericId": 1, "boosters": ["a"], "pregame_boosters": ["b"]})");
        const Value changes = parseJson(members);
        for (const auto& [key, value] : changes.members()) record.set(key, value);
        EXPECT_EQ(validateLevel(rt::readRecord<LevelDef>(record)), findings) << members;
    }
}

}  // namespace
