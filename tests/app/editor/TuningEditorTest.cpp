/*
 * Drives the PID tuning popup as a designer would, by typing, clicking and answering file dialogs,
 * and checks the outcome in the shared PIDConfigVO that the game reads and in the JSON files
 * behind Save and Load. The fixture opens level 14 and the popup before each test. Edits reach the
 * game's own values until a file is loaded; from then on they go to the loaded copy.
 */
#include "features/level/tuning/PIDConfigVO.h"
#include "runtime/files/UserFiles.h"
#include "support/Designer.h"
#include "support/Services.h"
#include "ui/developer/BaseLoader.h"

#include <gtest/gtest.h>

namespace {

using namespace game;
using namespace test::designer;

struct TuningEditor : testing::Test {
    TuningEditor() {
        enterEditor(game);
        desk().openLevel(14);
        choose(game, "Tools (o)", "PID Editor");
    }
    // Clicking the next field takes the focus from Kp, so the entry is finished before a test
    // reads the value.
    void enterKp(const std::string& text) {
        type(game, "Kp: ", text);
        click(game, "Kd: ");
    }
    static double kpOfTheGame() { return PIDConfigVO::get()->getLevel(14, true)->firstObjective().kp; }

    // Declared before the player, so it is built first and outlives the game that writes into it.
    test::TempFolder folder;
    test::Player game{DESK};
};

TEST_F(TuningEditor, the_game_plays_by_each_change_and_a_difficulty_keeps_its_own) {
    pick(game, "Difficulty: ", "easy");
    game.wait(0.1);
    enterKp("7.5");
    EXPECT_EQ(kpOfTheGame(), 7.5);
    pick(game, "Difficulty: ", "hard");
    game.wait(0.1);
    // Text that is not a number counts as 0 instead of keeping the former value.
    enterKp("lots");
    EXPECT_EQ(kpOfTheGame(), 0);
    pick(game, "Difficulty: ", "easy");
    EXPECT_EQ(kpOfTheGame(), 7.5);
}

TEST_F(TuningEditor, a_file_is_saved_switched_off_and_once_loaded_is_edited_apart_from_the_game) {
    click(game, "Enabled: ");
    EXPECT_TRUE(PIDConfigVO::get()->enabled);
    enterKp("3");
    click(game, "PIDConfigDEVPopup/Save");
    // The name is given without an extension, yet the file is found as tuning.json.
    answerDialog(game, folder / "tuning");
    EXPECT_EQ(FileLoader::readJson(folder / "tuning.json")["enabled"], false);

    click(game, "PIDConfigDEVPopup/Load");
    answerDialog(game, folder / "tuning.json");
    enterKp("4");
    // No dialog is answered this time: the save goes straight to the loaded file, which gets 4
    // while the game stays at 3.
    click(game, "PIDConfigDEVPopup/Save");
    EXPECT_EQ(kpOfTheGame(), 3);
    const auto saved = rt::readRecord<PIDConfigVO>(FileLoader::readJson(folder / "tuning.json"));
    EXPECT_EQ(saved.getLevel(14, true)->firstObjective().kp, 4);
}

TEST_F(TuningEditor, a_foreign_file_is_refused_and_never_saved_over) {
    ASSERT_FALSE(rt::writeTextFile(folder / "other.json", "[1]"));
    click(game, "PIDConfigDEVPopup/Load");
    answerDialog(game, folder / "other.json");
    EXPECT_TRUE(game.complainedOf("has no difficulties"));
    click(game, "InfoPopup/OK");
    // The refused file has not become the save target, so Save has to ask for a name.
    click(game, "PIDConfigDEVPopup/Save");
    EXPECT_TRUE(game.shows("FileDialog"));
    EXPECT_EQ(rt::readTextFile(folder / "other.json"), "[1]");
}

}  // namespace
