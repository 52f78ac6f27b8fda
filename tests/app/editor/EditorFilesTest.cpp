#include "app/editor/files/LevelFile.h"
#include "app/editor/files/LevelLoader.h"
#include "app/editor/model/EditorSession.h"
#include "app/editor/model/EditorText.h"
#include "app/editor/model/LevelValidation.h"
#include "data/StringUtil.h"
#include "data/formats/Json.h"
#include "data/formats/StableJson.h"
#include "features/level/round/AIResults.h"
#include "features/level/round/BoardService.h"
#include "runtime/files/Folder.h"
#include "runtime/files/UserFiles.h"
#include "services/worlds/LevelDictionary.h"
#include "support/Designer.h"
#include "support/Services.h"
#include "support/ShippedLevels.h"

#include <gmock/gmock.h>

namespace {

using namespace game;
using namespace test::designer;
using rt::parseJson;
using rt::Value;
using testing::ElementsAre;

TEST(StableJson, has_a_line_for_each_member_in_the_order_of_their_characters) {
    EXPECT_EQ(rt::toStableJson(parseJson(R"({"9": {"b": [1.5, "\u0001\b\"é"], "B": {}}, "10": []})")),
              "{\n    \"10\":[],\n    \"9\":{\n        \"B\":{},\n        \"b\":[\n            1.5,\n"
              "            \"\\u0001\\b\\\"é\"\n        ]\n    }\n}");
}

TEST(EditorText, reads_ranges_of_the_levels_that_exist_however_wide) {
    const std::map<int, LevelDef> levels{{1, {}}, {4, {}}, {5, {}}, {12, {}}};
    EXPECT_THAT(EditorText::levelsIn("12, 3-1, 4-6,x,-1", levels), ElementsAre(12, 4, 5, 1));
    EXPECT_THAT(EditorText::levelsIn("5-99999999999", levels), ElementsAre(5, 12));
}

// ---- the game's own files ----

struct ShippedLevel : testing::Test {
    std::string saved(
        const std::string& text, const std::function<void()>& edit = [] {}) {
        const Value document = parseJson(text);
        LevelDef level = readLevel(document.members()[0].value);
        board->loadLevel(level);
        edit();
        board->saveToLevel();
        board->reset();
        return LevelFile::textOf(Value::object({{document.members()[0].key, level.toJSONObject()}}), text);
    }

    test::Services game;
    rt::Folder files{rt::folderNearProgram("content") + "/levels", rt::Folder::Access::ReadOnly};
    rt::Ref<EditorBoard> board = rt::make<EditorBoard>(BoardService::instance().config());
};

TEST_F(ShippedLevel, that_is_opened_and_saved_stays_as_it_is) {
    int seen = 0;
    for (const std::string& name : files.list()) {
        if (!std::isdigit(name[0]) || seen++ % 3 != 0) continue;
        const std::string text = *files.read(name);
        EXPECT_EQ(saved(text), text) << name;
    }
    EXPECT_GE(seen, 20);
}

TEST_F(ShippedLevel, changes_only_in_the_row_that_was_painted) {
    const std::string before = *files.read("006.json");
    const std::string after = saved(before, [this] { board->setObject({"crate", "any", "2"}, {0, 5}); });
    const auto oldLines = rt::StringUtil::split(before, '\n'), newLines = rt::StringUtil::split(after, '\n');
    ASSERT_EQ(oldLines.size(), newLines.size());
    for (std::size_t line = 0; line < oldLines.size(); ++line)
        EXPECT_EQ(oldLines[line] != newLines[line], oldLines[line].starts_with("    \"0_5\""))
            << newLines[line];
}

TEST_F(ShippedLevel, changes_only_in_the_lines_of_what_was_edited) {
    const std::string before = *files.read("004.json");
    Value level = readLevel(parseJson(before)["4"]).toJSONObject();
    const Value goal = Value(level["goals"][0]).set("value", 7);
    level.set("goals", Value(level["goals"]).setElement(0, goal)).set({"layers", "10", "4_0"}, 1);
    level.set("limit", Value::array({Value::object({{"type", "move"}, {"value", 99}})}));
    const std::string after = LevelFile::textOf(Value::object({{"4", level}}), before);
    const auto oldLines = rt::StringUtil::split(before, '\n'), newLines = rt::StringUtil::split(after, '\n');
    ASSERT_EQ(oldLines.size(), newLines.size());
    std::vector<std::string> changed;
    for (std::size_t line = 0; line < oldLines.size(); ++line)
        if (oldLines[line] != newLines[line]) changed.emplace_back(newLines[line]);
    EXPECT_THAT(changed, ElementsAre(testing::HasSubstr(R"("value": 7)"),
                                     R"(  "limit": [{"type": "move", "value": 99}],)", R"(      "4_0": 1)"));
}

TEST(ShippedLevels, pass_the_validation) {
    for (const auto& [id, record] : test::shippedLevels()) EXPECT_EQ(validateLevel(readLevel(record)), "");
}

// ---- the loader ----

struct LevelFiles : testing::Test {
    LevelFiles() {
        load(fileWith("start.json", R"({"9": {"width": 2, "height": 2}, "10": {"width": 3, "height": 2}})"));
    }

    std::string fileWith(std::string_view name, std::string_view text) {
        EXPECT_FALSE(rt::writeTextFile(folder / name, text));
        return folder / name;
    }
    void load(const std::string& path) {
        loader->load();
        answerDialog(game, path);
    }
    static std::vector<int> ids() {
        std::vector<int> ids;
        for (const auto& [id, level] : BootstrapConfig::getLevelDictionary().levels())
            ids.push_back(level.numericId);
        return ids;
    }
    std::vector<std::string> idsIn(std::string_view name) {
        return EditorText::keysOf(FileLoader::readJson(folder / name));
    }

    test::TempFolder folder;
    test::Services game{{.windowSize = {1600, 1200}}};
    rt::Ref<editor::LevelLoader> loader = rt::make<editor::LevelLoader>();
};

TEST_F(LevelFiles, one_that_is_damaged_or_foreign_is_refused_and_changes_nothing) {
    const std::pair<const char*, const char*> cases[]{
        {"{\n\"1\": {", "bad.json:2"},
        {"[1, 2]", "holds no levels"},
        {R"({"definitions": {}})", R"("definitions": this is no level)"},
        {R"({"1": {"width": 2, "height": 2}, "2": {"width": 10, "height": 8}})",
         R"("2": no board is 10 by 8)"},
        {R"({"1": {"width": 2, "height": 2, "objects": {"0_0": 3}}})", "0_0: object_db has no entry 3"},
    };
    for (const auto& [text, complaint] : cases) {
        load(fileWith("bad.json", text));
        EXPECT_TRUE(game.showsText("Error loading file"));
        EXPECT_TRUE(game.complainedOf(complaint)) << complaint;
        click(game, "InfoPopup/OK");
        EXPECT_THAT(ids(), ElementsAre(9, 10));
        EXPECT_EQ(EditorSession::get().FILE, folder / "start.json");
    }
}

TEST_F(LevelFiles, appending_adds_and_a_save_goes_to_the_file_that_was_imported) {
    loader->loadAndAppend();
    answerDialog(game, fileWith("more.json",
                                "\xef\xbb\xbf"
                                R"({"100": {"width": 1, "height": 1}, "9": {"width": 5, "height": 1}})"));
    EXPECT_EQ(level(9)->width, 5);
    loader->exportLevels({*level(9)});
    click(game, "FileDialog/Cancel");
    loader->save();
    EXPECT_THAT(idsIn("start.json"), ElementsAre("10", "100", "9"));
}

TEST_F(LevelFiles, hoovering_numbers_the_levels_that_have_no_number) {
    fileWith("heap/a.json", R"({"x": {"width": 1, "height": 1}, "y": {"width": 2, "height": 1}})");
    fileWith("heap/b.json", R"({"z": {"numericId": 40, "width": 3, "height": 1}})");
    loader->hoover();
    game.the<FileDialog>("FileDialog").enterFolder(folder / "heap");
    for (const char* name : {"a.json", "b.json", "Open"}) click(game, name);
    EXPECT_THAT(ids(), ElementsAre(1, 2, 40));
}

TEST_F(LevelFiles, exports_get_their_ending_and_ask_before_they_replace_a_file) {
    loader->exportAuto({{1, {*level(9)}}, {2, {}}});
    answerDialog(game, folder / "all");
    EXPECT_THAT(idsIn("all_1.json"), ElementsAre("9"));
    EXPECT_EQ(rt::readTextFile(folder / "all_2.json"), "{}");

    loader->exportLevels({*level(10)});
    answerDialog(game, folder / "all_1");
    EXPECT_THAT(idsIn("all_1.json"), ElementsAre("9"));
    click(game, "Replace");
    EXPECT_THAT(idsIn("all_1.json"), ElementsAre("10"));
    EXPECT_EQ(EditorSession::get().FILE, folder / "start.json");
}

TEST_F(LevelFiles, a_save_that_fails_says_so_and_keeps_the_current_file) {
    loader->saveAs();
    answerDialog(game, folder / "start.json/below.json");
    EXPECT_TRUE(game.showsText("Error saving file"));
    EXPECT_EQ(EditorSession::get().FILE, folder / "start.json");
    click(game, "InfoPopup/OK");
}

TEST_F(LevelFiles, a_document_is_saved_where_it_was_loaded_from_until_that_is_forgotten) {
    const auto documents = rt::make<BaseLoader>();
    const auto probe = rt::make<test::Probe>();
    Value loaded;
    probe->on(*documents, BaseLoader::COMPLETE, [&](const Value& document) { loaded = document; });
    documents->load();
    answerDialog(game, fileWith("tuning.json", "[1]"));
    EXPECT_EQ(loaded, parseJson("[1]"));
    documents->save(2);
    EXPECT_EQ(rt::readTextFile(folder / "tuning.json"), "2");
    documents->clearFile();
    documents->save(3);
    answerDialog(game, folder / "other");
    EXPECT_EQ(rt::readTextFile(folder / "other.json"), "3");
}

// ---- the results of many games ----

TEST(AIResults, sum_up_wins_and_losses) {
    const auto level =
        rt::readRecord<LevelDef>(parseJson(R"({"numericId": 4, "mode": "dig", "goals": [{}]})"));
    const auto games = rt::readRecord<AIResults::Games>(parseJson(R"([
        {"level": 4, "state": true, "movesLeft": 2, "score": 12000, "shuffleCount": 1},
        {"level": 4, "state": true, "movesLeft": 5, "score": 12691, "shuffleCount": 0},
        {"level": 4, "state": false, "movesLeft": 0, "score": 900, "shuffleCount": 2, "goalsLeft": 25,
         "goalDetails": {"ordersLeft": {"crate": 3}, "object_type_0": "crate", "numLeft_0": 3}}])"));
    EXPECT_EQ(
        AIResults::summaryText(level, games, 1.6),
        "dig\nWins: 2  Losses: 1\nAvg Win Score: 12345\nHighest Win Score: 12691\nLowest Win Score: 12000\n"
        "Avg Win Moves Left: 3\nAvg Lose Goal Left: 25\ncrate Order Left: 3\nShuffle Count: 3\nTime taken: "
        "2\n");
    EXPECT_EQ(AIResults::levelTable(level, games),
              "level,state,movesLeft,score,shuffleCount,object_type_0,color_0,numLeft_0\n"
              "4,won,2,12000,1,,,\n4,won,5,12691,0,,,\n4,lost,0,900,2,crate,,3\n");
    EXPECT_EQ(AIResults::summaryRow(level, games), "4,66.66%,12345,12691,12000,3,5,2,3,900,25,3,3,3");
    EXPECT_THAT(*AIResults::starThresholds(games), ElementsAre(3700, 6100, 8600));
}

TEST(AIResults, of_a_duel_that_was_never_won) {
    const auto level =
        rt::readRecord<LevelDef>(parseJson(R"({"numericId": 4, "mode": "boss_battle", "goals": [{}]})"));
    const auto games = rt::readRecord<AIResults::Games>(parseJson(
        R"([{"level": 4, "movesLeft": 0, "score": 7, "shuffleCount": 0, "goalDetails": {"roundsLeft": 0, "tilesLeft": 9}}])"));
    EXPECT_THAT(AIResults::summaryText(level, games, 0),
                testing::HasSubstr(
                    "Lowest Win Score: 2147483647\nAvg Win Moves Left: 0\nAvg Tiles Left: 9\nShuffle"));
    EXPECT_THAT(AIResults::levelTable(level, games),
                testing::EndsWith("rounds left,tiles left\n4,lost,0,7,0,,9,,,\n"));
    EXPECT_THAT(AIResults::summaryRow(level, games), testing::EndsWith(",7,0,9,9,9"));
    EXPECT_FALSE(AIResults::starThresholds(games));
}

}  // namespace
