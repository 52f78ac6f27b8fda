/*
 * Checks pack::findMisusedPieces, which reads a level together with the piece definitions and
 * returns pairs of a cell and a complaint. One test puts a single piece on a tiny board and looks
 * for its complaint, one runs ready-made levels that must raise none, and one bends levels with
 * special modes until they cannot work. The expected texts are fragments, so a message may be
 * reworded around them but not within them.
 */
#include "documents/PieceRules.h"

#include "data/formats/Json.h"
#include "runtime/files/Folder.h"
#include "support/ModeLevels.h"
#include "support/PieceLevels.h"
#include "support/TestBoard.h"

#include <gmock/gmock.h>

namespace {

// The static keeps the file from being parsed again for each row of the tables. The path is
// relative, so the tests have to run from the directory that holds content.
rt::Value definitions() {
    static const rt::Value config = rt::parseJson(
        *rt::Folder("content/config", rt::Folder::Access::ReadOnly).read("GameObjectConfig.json"));
    return config["definitions"];
}

// The piece lies in the top left cell of a board of three by two, and its companion to the right of it.
std::string complaintsAbout(std::string_view piece, std::string_view companion, std::string_view data) {
    test::TestBoard b(".../..r");
    b.whereRecord('P', piece)
        .whereRecord('Q', companion)
        .tiles("PQ./...")
        .set("data", data)
        .randomRefill("rgbyp");
    // Each complaint becomes one line such as "0_1 holds a ...", and a level without any gives an
    // empty string. The top left cell of two rows is 0_1: the column comes first, and rows count
    // upwards from 0 at the bottom.
    std::string complaints;
    for (const auto& [cell, what] : pack::findMisusedPieces(b.level(), definitions()))
        complaints += cell + " " + what + "\n";
    return complaints;
}

// A row gives the piece, a fragment of its complaint and, where it matters, a companion and the
// level's data. The board is three wide and two high, so a target of "3x2" just fits while "2x3"
// needs a third row. The number 1 and the text "1" count as the same for two swappers.
TEST(PieceRules, name_the_cell_of_a_piece_that_cannot_work) {
    constexpr const char* FRUIT = R"({"type": "match_object"})";
    const struct {
        const char* piece;
        const char* complaint;  // empty: none
        // Rows that leave this out get a plain fruit as neighbour, which can be no partner for the
        // piece under test.
        const char* companion = FRUIT;
        const char* data = "[]";
    } CASES[]{
        {R"({"type": "piece_swapper", "data": 1})", "", R"({"type": "piece_swapper", "data": "1"})"},
        {R"({"type": "piece_swapper", "data": 1})", "without a piece_swapper of its number"},
        {R"({"type": "portal_inlet", "data": 1})", "without a portal_outlet",
         R"({"type": "portal_outlet", "data": 2})"},
        {R"({"type": "spring_target", "data": 1})", "without a belt"},
        {R"({"type": "conveyor_belt", "data": "top"})", "left, right, up or down"},
        {R"({"type": "thin_wall", "data": ["up"]})", "list of sides"},
        {R"({"type": "vine", "color": "red", "data": {"direction": ["top"]}})", "",
         R"({"type": "pumpkin", "color": "red"})"},
        {R"({"type": "vine", "color": "red", "data": {"direction": ["top"]}})", "pumpkin",
         R"({"type": "pumpkin", "color": "blue"})"},
        {R"({"type": "color_changer", "color": "any"})", "without a colour"},
        {R"({"type": "donut", "data": 3})", "two by two", R"({"type": "donut", "data": 0})"},
        {R"({"type": "target", "data": "3x2"})", ""},
        {R"({"type": "target", "data": "2x3"})", "over the edge"},
        {R"({"type": "rocket_pop", "data": {"index": "1x1"}})", "list of directions"},
        {R"({"type": "color_pie"})", "drops no orange"},
        {R"({"type": "surprise_box", "data": 1})", "without a record"},
        {R"({"type": "cherry_bomb", "data": 1})", "\"raibow\"", FRUIT,
         R"([{"type": "cherry_bomb", "id": 1, "objects": [{"types": "bee,raibow"}]}])"},
        {R"({"type": "spinach_cannon", "data": 1})", "turns_to_shoot", FRUIT,
         R"([{"type": "spinach_cannon", "id": "1"}])"},
        {R"({"type": "snail_shell_spawner", "data": {"maxSnailAmount": 1}})", "maxSnailAmount"},
        {R"({"type": "trans_machine", "data": {"fireMolecule": 5}})", "fireMolecule"},
        {R"({"type": "trans_machine", "data": {"fireMolecule": 4}})", "gameObjectData"},
        {R"({"type": "trans_machine_molecule", "data": 1})", "without a trans_machine"},
        {R"({"type": "snail_tail"})", "no level can place"},
    };
    for (const auto& [piece, complaint, companion, data] : CASES) {
        const std::string found = complaintsAbout(piece, companion, data);
        // The first character is the terminating zero when no complaint is expected. Otherwise the
        // text has to begin with cell 0_1, so a complaint about the companion alone does not pass.
        if (*complaint)
            EXPECT_THAT(found,
                        testing::AllOf(testing::StartsWith("0_1 holds a "), testing::HasSubstr(complaint)))
                << piece;
        else
            EXPECT_EQ(found, "") << piece;
    }
}

// Every complaint is its own failure with the level's name, so one run lists them all instead of
// stopping at the first.
TEST(PieceRules, have_nothing_against_any_piece_in_its_place) {
    for (const auto& [name, level] : test::pieceLevels())
        for (const auto& [cell, what] : pack::findMisusedPieces(level, definitions()))
            ADD_FAILURE() << name << ": " << cell << ' ' << what;
}

TEST(PieceRules, refuse_a_level_whose_mode_cannot_work) {
    using test::bossLevel, test::fireLevel, test::pathLevel, test::runnerLevel;
    // The value is parsed as JSON, so a string needs quotes of its own inside the raw literal, as
    // in R"("krzd")".
    const auto with = [](rt::Value level, const char* key, const char* json) {
        return level.set(key, rt::parseJson(json));
    };
    // The first four levels are unchanged and must pass, which shows that the later complaints
    // come from the one thing altered. The goal of 28, for instance, lies one above the 27 tiles
    // that the complaint names.
    const std::pair<rt::Value, const char*> CASES[]{
        {bossLevel(), ""},
        {fireLevel(), ""},
        {runnerLevel(), ""},
        {pathLevel(), ""},
        {bossLevel("orlo"), "no boss"},
        {bossLevel("bossTebbin", "colum"), "breakerToApply"},
        {with(bossLevel(), "goals", R"([{"value": 28}])"), "more than its 27 tiles"},
        {with(bossLevel(), "goals", "[]"), "no goal"},
        {with(fireLevel(), "spawn_table", "[]"), "too few extinguishers"},
        {with(fireLevel(), "goals", R"([{"object_type": "fire", "value": 5}])"), "the value 1"},
        {with(fireLevel(), "mode", R"("krzd")"), "exactly one skidder"},
        {with(runnerLevel(), "mode", R"("path")"), "no path_character"},
    };
    for (const auto& [level, complaint] : CASES) {
        std::string found;
        for (const pack::Misuse& misuse : pack::findMisusedPieces(level, definitions())) found += misuse.what;
        // HasSubstr accepts any text when the fragment is empty, so this comparison alone catches
        // an unexpected complaint about the four good levels.
        EXPECT_EQ(found.empty(), !*complaint) << found;
        EXPECT_THAT(found, testing::HasSubstr(complaint));
    }
}

}  // namespace
