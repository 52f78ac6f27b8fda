#include "app/editor/forms/EditDataPopup.h"
#include "app/editor/model/EditorText.h"
#include "app/editor/model/LevelsTemplate.h"
#include "app/editor/screen/BrushPanel.h"
#include "app/editor/screen/LevelList.h"
#include "data/formats/Json.h"
#include "features/level/round/BoardService.h"
#include "runtime/files/UserFiles.h"
#include "runtime/gl/CloseRequest.h"
#include "runtime/touch/Input.h"
#include "services/ScreenID.h"
#include "services/SessionFlagsVO.h"
#include "services/config/DeltaHandlerManager.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Designer.h"
#include "support/Possessions.h"
#include "support/Services.h"
#include "ui/developer/BaseLoader.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace test::designer;
using rt::parseJson;
using rt::Value;
using testing::ElementsAre;

struct Editor : testing::Test {
    Editor() { enterEditor(game); }

    static const Brush& brush() { return desk().controller().brush; }
    static int openId() { return desk().board().level() ? desk().board().level()->numericId : 0; }

    void expectMessage(std::string_view text) {
        EXPECT_TRUE(game.showsText(text));
        click(game, "InfoPopup/OK");
    }
    void addLevel(const std::string& id, const std::string& width = "5") {
        click(game, "Add");
        type(game, "Level:", id);
        type(game, "Width:", width);
        click(game, "OK");
    }
    void drag(int id, int ontoId, float shareDown) {
        const auto rowOf = [this](int level) {
            return game.find("level " + std::to_string(level))->globalBounds();
        };
        const rt::Rect from = rowOf(id), onto = rowOf(ontoId);
        game.swipe({from.right() - 20, from.center().y}, {onto.center().x, onto.y + shareDown * onto.height});
        game.runtime().step();
    }

    test::Player game{DESK};
};

TEST_F(Editor, the_pickers_say_what_is_painted) {
    const struct {
        std::vector<std::pair<const char*, const char*>> picks;  // {picker, choice}, or a box to click
        const char *type, *color, *data;
    } cases[]{
        {{{"colorPicker", "random"}}, "match_object", "random", "null"},
        {{{"typePicker", "crate"}, {"layerPicker", "1"}}, "crate", "any", R"("1")"},
        {{{"typePicker", "thin_wall"}, {"left", nullptr}}, "thin_wall", "any", R"(["top", "left"])"},
        {{{"typePicker", "vine_path"}, {"layerPicker", "2"}},
         "vine_path",
         "any",
         R"({"direction": ["top"], "index": 2})"},
        {{{"typePicker", "rocket_pop"}, {"column", nullptr}},
         "rocket_pop",
         "column",
         R"({"direction": ["column"], "index": "2x1"})"},
        {{{"typePicker", "snail_shell_spawner"}},
         "snail_shell_spawner",
         "any",
         R"({"maxSnailAmount": ["1"], "turnsToSpawn": 0})"},
        {{{"typePicker", "spawner"}}, "spawner", "any", R"({"name": "empty"})"},
        {{{"typePicker", "REMOVE_ALL"}, {"layerPicker", "modifiers"}}, "removeAllModifiers", "", "null"},
        {{{"typePicker", "REMOVE"}}, "removeObjects", "", "null"},
    };
    for (const auto& [picks, type, color, data] : cases) {
        for (const auto& [control, item] : picks) item ? pick(game, control, item) : click(game, control);
        EXPECT_EQ(brush().type, type);
        EXPECT_EQ(brush().color, color);
        EXPECT_EQ(rt::toJson(brush().data), rt::toJson(parseJson(data)));
    }
    EXPECT_EQ(brush().layer, 14);
    game.press(rt::Key::Down);
    EXPECT_EQ(brush().layer, 15);

    ctrl(game, 'r');
    pick(game, "colorPicker", "random");
    game.the<rt::PickerList>("randomPicker").pick(1);
    EXPECT_EQ(brush().color, "random2");
    for (const std::string type : {"dirt", "disco_square", "yogurt"}) {
        const bool withControl = type[0] == 'y';
        game.runtime().input().keyDown({.key = rt::Key(type[0]), .shift = true, .control = withControl});
        EXPECT_EQ(brush().type, type);
    }
    game.runtime().input().keyDown({.key = rt::Key('z'), .shift = true, .control = true});
    EXPECT_EQ(brush().type, "yogurt") << "redo is no jump";
}

TEST_F(Editor, every_type_on_offer_is_painted_and_makes_a_level_that_loads) {
    addLevel("900");
    desk().openLevel(900);
    auto& panel = dynamic_cast<BrushPanel&>(*game.find("typePicker")->parent());
    for (const std::string& type : LevelsTemplate::pieceTypes()) {
        if (type.starts_with("REMOVE")) continue;
        panel.chooseType(type);
        paint(game, {1, 2});
        desk().board().saveToLevel();
        const auto isIt = [&](const Value& record) {
            return record["type"] == type || record["modifierType"] == type;
        };
        EXPECT_TRUE(std::ranges::any_of(level(900)->object_db, isIt)) << type;
        EXPECT_NO_THROW(BoardService::instance().planOf(*level(900))) << type;
        desk().board().undo();
    }
    EXPECT_THAT(game.complaints(), testing::IsEmpty());
}

TEST_F(Editor, a_drag_paints_each_cell_once_and_a_hidden_layer_shows_what_comes_later) {
    pick(game, "typePicker", "thin_wall");
    game.swipe(placeOf({0, 0}), placeOf({3, 0}), 0.02);
    EXPECT_EQ(desk().board().countObjects(Layer::WALLS), 4);
    ctrl(game, 'z');
    EXPECT_EQ(desk().board().countObjects(Layer::WALLS), 3);
    click(game, "top");
    paint(game, {5, 5});
    EXPECT_EQ(desk().board().countObjects(Layer::WALLS), 3) << "a wall without a side";

    click(game, "14");
    ctrl(game, 'r');
    paint(game, {1, 1});
    EXPECT_TRUE(desk().controller().view().spriteAt({1, 1})->visible());
    EXPECT_FALSE(desk().controller().view().spriteAt({2, 1})->visible());
}

TEST_F(Editor, nothing_drops_unsaved_edits_without_a_word) {
    type(game, "notes", "mine");
    paint(game, {0, 0});
    click(game, "Edit Data (g)");
    click(game, "OK");
    click(game, "Spawners");
    click(game, "Close");
    EXPECT_EQ(game.textOf("currentLevel"), "Current Level: 1*");

    for (const char* button :
         {"Import", "Hoover", "Append", "Add", "Export Range", "Play (p)", "Levels", "Exit"}) {
        click(game, button);
        expectMessage("Please Save");
    }
    for (const char key : {'1', '2', '3'}) {
        ctrl(game, key);
        expectMessage("Please Save");
    }
    drag(3, 1, 0.2f);
    expectMessage("Please Save");
    for (const char* button : {"Save", "Save As", "level 2"}) {
        click(game, button);
        expectMessage("Save or Discard First.");
    }
    EXPECT_EQ(game.the<rt::TextInput>("notes").text(), "mine");

    ctrl(game, 'i');
    EXPECT_EQ(game.textOf("currentLevel"), "Current Level: 1");
    type(game, "notes", "kept");
    ctrl(game, 'c');
    EXPECT_FALSE(game.shows("InfoPopup")) << "the notes keep their keys";
    click(game, "Save (s)");
    EXPECT_EQ(level(1)->notes, "kept");
    click(game, "level 2");
    EXPECT_EQ(openId(), 2);
}

TEST_F(Editor, closing_the_window_asks_until_a_file_holds_the_work) {
    const test::TempFolder folder;
    const auto staysFor = [this](std::string_view question) {
        rt::requestClose();
        ASSERT_FALSE(game.runtime().quitting());
        EXPECT_TRUE(game.showsText(question));
        click(game, "Stay");
    };
    pick(game, "typePicker", "crate");
    paint(game, {0, 0});
    staysFor("Level 1 has changes");
    ctrl(game, 's');
    addLevel("900");
    staysFor("Level 1 and 1 more");

    desk().openLevel(1);
    choose(game, "File (f)", "Export Level");
    answerDialog(game, folder / "one");
    staysFor("Level 900 has changes");
    click(game, "Save");
    answerDialog(game, folder / "all");
    rt::requestClose();
    EXPECT_TRUE(game.runtime().quitting());
}

TEST_F(Editor, other_levels_take_the_place_of_work_that_no_file_holds_only_with_leave) {
    ctrl(game, 'c');
    const int copy = openId();
    for (const char* button : {"Import", "Hoover"}) {
        click(game, button);
        EXPECT_TRUE(game.showsText("that no file holds")) << button;
        click(game, "Stay");
        EXPECT_FALSE(game.shows("FileDialog"));
        click(game, button);
        click(game, "Drop them");
        click(game, "FileDialog/Cancel");
    }
    EXPECT_TRUE(level(copy));
}

TEST_F(Editor, the_window_closes_on_unsaved_work_when_it_is_asked_twice) {
    ctrl(game, 'c');
    game.press("Exit");
    for (const bool quits : {false, true}) {
        rt::requestClose();
        EXPECT_EQ(game.runtime().quitting(), quits);
    }
}

TEST_F(Editor, every_way_to_a_file_validates_all_levels) {
    const std::vector<int> scores = level(9)->scores;
    for (const std::string_view way : {"Save", "Save As", "Export Level"}) {
        for (const bool faulty : {true, false}) {
            level(9)->scores = faulty ? std::vector{5000, 7000, 9000} : scores;
            way == "Export Level" ? choose(game, "File (f)", way) : click(game, way);
            click(game, "FileDialog/Cancel");
            EXPECT_EQ(game.showsText("Validation Issues Found"), faulty) << way;
        }
    }
}

TEST_F(Editor, the_validation_judges_the_board_as_it_is_now) {
    click(game, "Validation");
    EXPECT_TRUE(game.showsText("Level Validation Passed"));
    click(game, "OK");
    pick(game, "typePicker", "trans_machine_molecule");
    paint(game, {0, 0});
    click(game, "Validation");
    EXPECT_THAT(game.the<rt::TextInput>("findings").text(), testing::StartsWith("Level 1: "));
    click(game, "OK");
}

TEST_F(Editor, a_range_exports_its_levels_and_a_star_exports_every_world) {
    const test::TempFolder folder;
    click(game, "Export Range");
    for (const auto& [ranges, name] : {std::pair{"12, 4-5, 3-1", "some"}, {"*", "world"}}) {
        type(game, "exportRanges", ranges);
        click(game, "exportPanel/Export");
        answerDialog(game, folder / name);
    }
    EXPECT_THAT(EditorText::keysOf(FileLoader::readJson(folder / "some.json")), ElementsAre("12", "4", "5"));
    const Value secondWorld = FileLoader::readJson(folder / "world_2.json");
    EXPECT_TRUE(secondWorld.size() == 20 && secondWorld.has("21"));
}

TEST_F(Editor, a_generated_layout_may_follow_another_but_not_a_stroke) {
    for (int times = 0; times < 2; ++times) choose(game, "Tools (o)", "Generate Level");
    EXPECT_FALSE(game.shows("InfoPopup"));
    EXPECT_EQ(desk().board().getObject({0, 0})["type"], "empty");
    EXPECT_TRUE(desk().isDirty());
    paint(game, {0, 0});
    choose(game, "Tools (o)", "Reroll Obstacles");
    expectMessage("Please Save");

    ctrl(game, 'i');
    choose(game, "Tools (o)", "Edit Generator");
    type(game, "Starting Values: ", "2_2");
    EXPECT_EQ(game.the<rt::PickerList>("Layout Style: ").selectedItem(), "Custom");
    type(game, "cycles 0", "1");
    click(game, "Ok");
    choose(game, "Tools (o)", "Generate Level");
    EXPECT_EQ(desk().board().getObject({2, 2})["type"], "empty");
    EXPECT_EQ(desk().board().getObject({0, 0})["type"], "match_object");
}

TEST_F(Editor, dragging_a_row_moves_levels_between_the_numbers_that_show) {
    const std::string first = level(1)->title, second = level(2)->title, third = level(3)->title;
    drag(3, 1, 0.2f);
    EXPECT_THAT((std::vector{level(1)->title, level(2)->title, level(3)->title}),
                ElementsAre(third, first, second));
    EXPECT_EQ(level(1)->numericId, 1);

    const std::size_t count = BootstrapConfig::getLevelDictionary().levels().size();
    level(4)->title = "zz a";
    level(9)->title = "zz b";
    type(game, "search", "zz");
    game.runtime().step();
    drag(4, 9, 0.8f);
    EXPECT_EQ(level(9)->title, "zz a");
    EXPECT_EQ(level(4)->title, "zz b");
    EXPECT_EQ(BootstrapConfig::getLevelDictionary().levels().size(), count);
}

TEST_F(Editor, a_long_list_has_few_rows_and_scrolls_under_a_drag_at_its_edge) {
    for (int id = 300; id < 1300; ++id)
        BootstrapConfig::getLevelDictionary().put(LevelsTemplate::createLevel(id, 1, 1));
    type(game, "search", "0");
    type(game, "search", "");
    game.runtime().step();
    auto& list = game.the<LevelList>("levelList");
    const rt::Rect row = game.find("level 2")->globalBounds();
    game.runtime().input().press({row.right() - 20, row.center().y});
    for (const float y : {row.bottom(), list.globalBounds().bottom() + 20})
        game.runtime().input().move({row.x + 50, y});
    game.wait(2);
    EXPECT_GT(list.scrollPosition().y, 1000);
    game.runtime().input().move(list.globalBounds().center());
    game.wait(0.2);
    const float resting = list.scrollPosition().y;
    game.wait(0.5);
    EXPECT_EQ(list.scrollPosition().y, resting);
    game.runtime().input().release(list.globalBounds().center());
    EXPECT_EQ(level(2)->title, "Lift-Off");

    list.scrollTo(list.maxScrollPosition());
    click(game, "level 1299");
    EXPECT_EQ(openId(), 1299);
    EXPECT_LT(list.content().numChildren(), 20);
}

TEST_F(Editor, levels_are_added_cloned_renamed_and_deleted_but_never_overwritten) {
    const LevelDef second = *level(2);
    const int reached = Singleton::user().unlockedLevelId();
    for (const auto& [id, width] : {std::pair{"2", "5"}, {"", "5"}, {"900", "10"}, {"900", ""}}) {
        addLevel(id, width);
        click(game, "InfoPopup/OK");
    }
    EXPECT_FALSE(level(0) || level(900));
    addLevel("900");
    desk().openLevel(900);
    ctrl(game, 'c');
    EXPECT_EQ(openId(), 901);
    EXPECT_EQ(level(901)->width, 5);

    for (const char* id : {"2", "950"}) {
        choose(game, "Edit (e)", "Rename");
        type(game, "Level:", id);
        click(game, "OK");
        if (game.shows("InfoPopup")) click(game, "InfoPopup/OK");
    }
    EXPECT_EQ(level(2)->toJSONObject(), second.toJSONObject());
    EXPECT_TRUE(level(950) && !level(901));
    EXPECT_EQ(Singleton::user().unlockedLevelId(), reached) << "the designer's own progress";

    ctrl(game, 'd');
    click(game, "Cancel");
    ASSERT_TRUE(level(1));
    ctrl(game, 'd');
    click(game, "OK");
    Singleton::deltaHandlerManager().onConfigChange();
    BootstrapConfig::getLevelDictionary().loadLevelFileToLevelDict("episode_1");
    EXPECT_FALSE(level(1)) << "the package was loaded over the edits";
}

TEST_F(Editor, the_settings_reach_the_level_only_with_ok_and_unchanged_they_change_nothing) {
    Value before = level(1)->toJSONObject();
    ctrl(game, 'g');
    type(game, "Title:", "Lost");
    click(game, "Goals:/- 0");
    game.press(rt::Key::Back);
    ctrl(game, 'g');
    click(game, "OK");
    EXPECT_EQ(level(1)->toJSONObject(), before.set("breakerToApply", "2x2"));

    ctrl(game, 'g');
    pick(game, "Mode:", "boss_battle");
    pick(game, "goal_armature:", "bossTebbin");
    type(game, "goal_amount:", "12x");
    click(game, "EditLevelPopup/Add");
    click(game, "Goals:/v 0");
    type(game, "Limit:/value 0", "31");
    type(game, "3 Star Score:", "abc");
    addRow(game, "Colors:", "sixColors");
    type(game, "Colors:/red 0", "0");
    for (const char* type : {"bee", "muffin"}) addRow(game, "Forced spawn queue:", type);
    click(game, "Forced spawn queue:/row 0");
    pick(game, "Layer:", "1");
    click(game, "EditForcedSpawnQueuePopup/OK");
    addRow(game, "Data:", "spinach_cannon");
    click(game, "Data:/row 0");
    click(game, "spawn_bomb");
    type(game, "turns_to_shoot", "[1,2]");
    click(game, "EditDataPopup/OK");
    click(game, "OK");

    const LevelDef& edited = *level(1);
    EXPECT_EQ(edited.goals[0], parseJson(R"({"type": "boss", "object_type": "controllable_tile", "value": 12,
                                             "moves_to_award": null, "armature": "bossTebbin"})"));
    EXPECT_EQ(edited.breakerToApply, "row");
    EXPECT_EQ(edited.moves(), 31);
    EXPECT_EQ(edited.scores[2], 0);
    EXPECT_FALSE(edited.colors.contains("red"));
    EXPECT_TRUE(edited.colors.contains("purple")) << "of the set that was added";
    EXPECT_EQ(rt::writeRecord(edited.forced_spawn_queue),
              parseJson(R"([{"type": "muffin", "data": "1"}, {"type": "bee"}])"));
    EXPECT_EQ(edited.data[0]["spawn_bomb"], true);
    EXPECT_EQ(edited.data[0]["turns_to_shoot"], parseJson("[1, 2]"));
}

TEST_F(Editor, the_goal_builder_asks_for_what_a_board_can_give_and_finds_a_customer) {
    desk().openLevel(63);
    ctrl(game, 'g');
    EXPECT_EQ(game.the<rt::TextInput>("goal_amount:").text(), "1") << "for the last of its twenty fires";
    click(game, "EditLevelPopup/Cancel");
    desk().openLevel(6);
    ctrl(game, 'g');
    pick(game, "goal_type:", "crate");
    EXPECT_EQ(game.the<rt::TextInput>("goal_amount:").text(), "5");
    click(game, "EditLevelPopup/Add");
    game.wait(0.5);  // until the form has scrolled to the new goal
    pick(game, "goal_type:", "match_object");
    pick(game, "goal_color:", "blue");
    click(game, "EditLevelPopup/Add");
    EXPECT_FALSE(game.shows("Moves to attack: "));
    click(game, "OK");
    EXPECT_EQ(level(6)->goals.end()[-2],
              parseJson(R"({"type": "customer", "object_type": "crate", "value": 5, "armature": "bibbo"})"));
    EXPECT_EQ(level(6)->goals.back()["armature"], "nubbley");
}

TEST(TestRuns, of_the_games_own_player_wait_for_nobody_to_read_a_card) {
    test::GameOptions options = DESK;
    options.tutorials = true;
    test::Player game{options};
    enterEditor(game);
    desk().openLevel(1);
    choose(game, "Test (t)", "AI One (1)");
    EXPECT_TRUE(game.waitToSee("EditorLevelEndPopup", 90)) << game.tree();
}

TEST(RandomChains, run_in_a_circle_only_when_a_row_waits_for_itself) {
    const std::pair<const char*, bool> cases[]{
        {R"([{"chain": []}, {"chain": [0]}])", false},
        {R"([{"chain": [1]}, {"chain": [2]}, {}, {"chain": [9, -1]}])", false},
        {R"([{"chain": [1]}, {"chain": [0]}])", true},
        {R"([{}, {"chain": [2]}, {"chain": [3]}, {"chain": [1]}])", true}};
    for (const auto& [rows, circles] : cases)
        EXPECT_EQ(EditDataPopup::hasCycle(parseJson(rows)), circles) << rows;
}

TEST_F(Editor, spawners_and_machines_on_the_board_follow_their_popups) {
    click(game, "Spawners");
    click(game, "EditSpawnerPopup/Save");
    EXPECT_TRUE(game.showsText("Spawner title cannot be empty."));
    type(game, "Title:", "top row");
    click(game, "EditSpawnerPopup/Save");
    click(game, "Close");
    pick(game, "layerPicker", "toprow");
    paint(game, {2, 5});
    pick(game, "layerPicker", "empty");
    paint(game, {3, 5});
    ctrl(game, 's');
    click(game, "Spawners");
    pick(game, "Edit:", "toprow");
    addRow(game, "Colors:", "sixColors");
    click(game, "EditSpawnerPopup/Save");
    click(game, "Close");
    EXPECT_EQ(desk().board().getObject({2, 5}, Layer::SPAWNERS)["data"]["colors"],
              rt::writeRecord(level(1)->colors));
    ctrl(game, 'i');
    EXPECT_FALSE(desk().board().getObject({2, 5}, Layer::SPAWNERS)["data"]["colors"].empty());
    EXPECT_EQ(desk().board().getObject({3, 5}, Layer::SPAWNERS)["data"], parseJson(R"({"name": "empty"})"));

    pick(game, "typePicker", "trans_machine");
    paint(game, {3, 3});
    for (const char* type : {"muffin", "bee"}) {
        ctrl(game, 't');
        click(game, "Add Object");
        const auto rows = game.find("gameObject")->parent()->parent()->children();
        rows.front().as<rt::Container>()->find<rt::PickerList>("gameObject")->setSelectedItem(type);
        click(game, "Apply to all");
    }
    const Value machine = desk().board().getObject({3, 3})["data"];
    EXPECT_EQ(machine["fireMolecule"], "4");
    EXPECT_EQ(machine["gameObjectData"][0]["gameObject"],
              parseJson(R"({"selectedItem": "muffin", "selectedIndex": 6})"));
    EXPECT_EQ(machine["gameObjectData"][1]["gameObject"]["selectedItem"], "bee");
}

// ---- test play ----

TEST_F(Editor, play_starts_the_saved_board_and_comes_back_to_it) {
    click(game, "level 3");
    pick(game, "typePicker", "crate");
    paint(game, {3, 3});
    ctrl(game, 's');
    Singleton::deltaHandlerManager().onConfigChange();  // outside the editor, this reloads the levels
    const Value owned = test::possessions();
    ctrl(game, 'p');
    game.press("PregameRevampPopup/button_next");
    game.waitForTheBoard();
    EXPECT_TRUE(test::Player::board().getObject({3, 3})->is("crate"));
    EXPECT_EQ(game.stage().size().height, 640);
    game.command("autoplay");
    game.waitToSee("EditorLevelEndPopup");
    EXPECT_EQ(game.textOf("header"), "3 WON");
    game.press("doneBtn");
    waitForEditor(game);
    EXPECT_EQ(openId(), 3);
    EXPECT_EQ(desk().board().getObject({3, 3})["type"], "crate");
    EXPECT_FALSE(Singleton::sessionFlags().levelFastTest);
    EXPECT_EQ(test::possessions(), owned) << "the designer plays for the level, not for himself";
}

TEST_F(Editor, a_test_play_that_is_called_off_leaves_the_way_home_open) {
    ctrl(game, 'p');
    game.press("PregameRevampPopup/exitButton");
    game.press("Exit");
    EXPECT_EQ(game.screen(), ScreenID::MAIN_MAP_SCREEN);
}

TEST_F(Editor, a_batch_plays_each_level_of_its_range_and_writes_their_tables) {
    const test::TempFolder folder;
    ctrl(game, '2');
    type(game, "aiCount", "3");
    type(game, "aiRanges", "1, 4-5");
    click(game, "aiPanel/Play");
    game.waitToSee("EditorLevelEndPopup");
    EXPECT_EQ(game.textOf("header"), "Batch Testing") << "and not the last level's figures alone";
    game.press("outputBtn");
    answerDialog(game, folder.path());
    waitForEditor(game);
    EXPECT_EQ(openId(), 5);
    EXPECT_EQ(std::ranges::count(*rt::readTextFile(folder / "Level_4.csv"), '\n'), 4);
    EXPECT_THAT(*rt::readTextFile(folder / "Summary.csv"),
                testing::ContainsRegex("^Level,Win Rate.*\n1,100%.*\n4,.*\n5,"));
}

TEST_F(Editor, a_hundred_games_take_under_twelve_seconds_and_can_set_the_stars) {
    level(1)->scores = {1, 2, 3};
    ctrl(game, '3');
    type(game, "aiCount", "0");
    game.press(rt::Key::Enter);
    EXPECT_TRUE(Singleton::sessionFlags().aiRandomBatch);
    ASSERT_TRUE(game.waitToSee("EditorLevelEndPopup", 11));
    EXPECT_TRUE(game.showsText("Wins: 100  Losses: 0") || game.showsText("Wins: 9"));
    game.press("saveBtn");
    waitForEditor(game);
    EXPECT_GT(level(1)->scores[0], 100);

    ctrl(game, '2');
    type(game, "aiCount", "100");
    game.press(rt::Key::Enter);
    EXPECT_FALSE(Singleton::sessionFlags().aiRandomBatch);
    game.press("cancelAI");
    EXPECT_TRUE(game.waitToSee("EditorLevelEndPopup", 1));
}

TEST_F(Editor, a_lost_batch_tells_how_many_runners_were_left) {
    desk().openLevel(135);
    level(135)->setMoves(5);
    ctrl(game, '2');
    type(game, "aiCount", "3");
    game.press(rt::Key::Enter);
    EXPECT_TRUE(game.waitToSee("EditorLevelEndPopup", 60));
    EXPECT_TRUE(game.showsText("Avg Krzd Left: "));
}

// ---- the definitions of the pieces ----

TEST_F(Editor, a_changed_definition_reaches_the_next_board_and_a_broken_one_does_not) {
    const test::TempFolder folder;
    const auto bee = [] { return BoardService::instance().config()->definition("bee"); };
    for (const char* button : {"Objects", "GameObjectConfig", "bee"}) game.press(button);
    game.wait(0.5);
    type(game, "Score:", "7x7");
    type(game, "Flags:", "33");
    click(game, "MOVABLE");
    click(game, "SPLASHABLE");
    EXPECT_EQ(bee()->score, 77);
    EXPECT_EQ(bee()->flags, 96u);

    click(game, "Save");
    answerDialog(game, folder / "pieces");
    Value saved = FileLoader::readJson(folder / "pieces");
    EXPECT_EQ(saved["definitions"]["bee"]["score"], 77);
    click(game, "Back");
    for (const int layer : {99, 14}) {
        saved.set({"definitions", "bee", "boardLayer"}, layer).set({"definitions", "bee", "score"}, layer);
        ASSERT_FALSE(rt::writeTextFile(folder / "pieces", rt::toJson(saved)));
        game.press("Load");
        answerDialog(game, folder / "pieces");
        if (layer == 99) expectMessage("Error loading file");
        EXPECT_EQ(bee()->score, layer == 99 ? 77 : 14);
    }
}

}  // namespace
