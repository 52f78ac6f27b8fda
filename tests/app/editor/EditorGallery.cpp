#include "app/editor/model/LevelsTemplate.h"
#include "app/editor/screen/BrushPanel.h"
#include "data/formats/Json.h"
#include "features/level/tuning/PIDWeightsDEVPopup.h"
#include "runtime/gl/CloseRequest.h"
#include "services/bus/NotificationType.h"
#include "support/Designer.h"
#include "support/Gallery.h"

namespace {

using namespace game;
using namespace test::designer;
using test::Exhibit;
using test::Player;

const test::ExhibitOptions TOOLS{.developer = true};

void openEditorAt(Player& game, int id) {
    enterEditor(game);
    desk().openLevel(id);
}

void paintWith(Player& game, std::string_view type, Cell cell) {
    static_cast<BrushPanel*>(game.find("typePicker")->parent())->chooseType(type);
    paint(game, cell);
}

// Paints one piece of each of 56 types in the editor's list, starting with type number `first`.
void paintTheTypes(Player& game, std::size_t first) {
    enterEditor(game);
    LevelDef& plain = *level(1) = LevelsTemplate::createLevel(1, MAX_COLUMNS, MAX_ROWS);
    desk().openLevel(plain.numericId);
    const std::vector<std::string> types = LevelsTemplate::pieceTypes();
    for (int place = 0; place < 56 && first + place < types.size(); ++place)
        if (!types[first + place].starts_with("REMOVE"))
            paintWith(game, types[first + place], {place % 8, 7 - place / 8});
}

const Exhibit SCREEN{"screen", [](Player& game) { openEditorAt(game, 20); }, TOOLS};
const Exhibit FIRST_TYPES{"types_from_a", [](Player& game) { paintTheTypes(game, 0); }, TOOLS};
const Exhibit LAST_TYPES{"types_to_z", [](Player& game) { paintTheTypes(game, 56); }, TOOLS};

const Exhibit PICKER{"type_picker",
                     [](Player& game) {
                         openEditorAt(game, 15);
                         pick(game, "typePicker", "thin_wall");
                         click(game, "Tools (o)");
                         game.wait(0.5);
                         click(game, "typePicker");
                     },
                     TOOLS};

const Exhibit SETTINGS{"level_settings",
                       [](Player& game) {
                           openEditorAt(game, 14);
                           click(game, "Edit Data (g)");
                       },
                       TOOLS};

const Exhibit LOWER_SETTINGS{"level_settings_below",
                             [](Player& game) {
                                 openEditorAt(game, 14);
                                 click(game, "Edit Data (g)");
                                 addRow(game, "Data:", "random_chain");
                                 addRow(game, "Spawn table:", "butterfly");
                             },
                             TOOLS};

const Exhibit ROW{"row_data",
                  [](Player& game) {
                      openEditorAt(game, 14);
                      click(game, "Edit Data (g)");
                      addRow(game, "Data:", "random_chain");
                      click(game, "Data:/row 0");
                  },
                  TOOLS};

const Exhibit SPAWNERS{"spawners",
                       [](Player& game) {
                           openEditorAt(game, 14);
                           click(game, "Spawners");
                           addRow(game, "Colors:", "sixColors");
                           addRow(game, "Forced spawn queue:", "muffin");
                       },
                       TOOLS};

const Exhibit MACHINE{"machine",
                      [](Player& game) {
                          openEditorAt(game, 14);
                          paintWith(game, "trans_machine", {4, 4});
                          ctrl(game, 't');
                          click(game, "Add Object");
                          click(game, "Add Object");
                          pick(game, "gameObject", "muffin");
                      },
                      TOOLS};

const Exhibit GENERATOR{"generator",
                        [](Player& game) {
                            openEditorAt(game, 14);
                            choose(game, "Tools (o)", "Edit Generator");
                            addRow(game, "Obstacles: ", "muffin");
                        },
                        TOOLS};

const Exhibit TUNING{"tuning",
                     [](Player& game) {
                         openEditorAt(game, 14);
                         choose(game, "Tools (o)", "PID Editor");
                     },
                     TOOLS};

const Exhibit TUNED_WEIGHTS{"tuned_weights",
                            [](Player& game) {
                                game.toLevel(14);
                                game.waitForTheBoard();
                                const auto weights =
                                    rt::parseJson(R"({"red": {"original": 10, "change": 13.5},
                                    "bee": {"original": 2, "change": 1}, "serverCall": false})");
                                rt::make<PIDWeightsDEVPopup>(weights)->addPopUp();
                            },
                            TOOLS};

const Exhibit NEW_LEVEL{"new_level",
                        [](Player& game) {
                            enterEditor(game);
                            click(game, "Add");
                        },
                        TOOLS};

const Exhibit FILES{"file_dialog",
                    [](Player& game) {
                        enterEditor(game);
                        choose(game, "File (f)", "Export Level");
                        click(game, "FileDialog/Levels");
                    },
                    TOOLS};

const Exhibit VALIDATION{"validation",
                         [](Player& game) {
                             enterEditor(game);
                             paintWith(game, "spring", {3, 3});
                             ctrl(game, 's');
                             click(game, "Save As");
                             click(game, "FileDialog/Cancel");
                             click(game, "Validation");
                         },
                         TOOLS};

const Exhibit CLOSING{"closing",
                      [](Player& game) {
                          enterEditor(game);
                          ctrl(game, 'c');
                          ctrl(game, 'c');
                          rt::requestClose();
                      },
                      TOOLS};

const Exhibit AI_PANEL{"ai_panel",
                       [](Player& game) {
                           enterEditor(game);
                           ctrl(game, '2');
                           click(game, "Test (t)");
                       },
                       TOOLS};

void startBatch(Player& game, const std::string& games) {
    openEditorAt(game, 20);
    ctrl(game, '2');
    type(game, "aiCount", games);
    click(game, "aiPanel/Play");
}

const Exhibit BATCH{"batch", [](Player& game) { startBatch(game, "40"); }, TOOLS};
const Exhibit RESULT{
    "batch_result", [](Player& game) { startBatch(game, "6"); }, {.developer = true, .settleSeconds = 3}};

void showTab(Player& game, std::string_view tab) {
    game.toHub(9);
    test::bus().send(NotificationType::SHOW_OLD_MAP_SCREEN);
    click(game, tab);
}

const Exhibit LEVEL_MAP{"level_map", [](Player& game) { showTab(game, "Levels"); }, TOOLS};
const Exhibit OBJECT{"game_object",
                     [](Player& game) {
                         showTab(game, "Objects");
                         game.press("GameObjectConfig");
                         game.press("bee");
                     },
                     TOOLS};

}  // namespace
