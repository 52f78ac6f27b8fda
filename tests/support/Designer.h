#pragma once

#include "app/editor/screen/MapEditorScreen.h"
#include "support/Player.h"

// What a designer does at the editor, with the mouse and the keys.
namespace test::designer {

inline const GameOptions DESK{.ground = {.windowSize = {1600, 900}},
                              .launch = {.language = "en-US", .developer = true}};

void enterEditor(Game&);
void waitForEditor(Game&);
game::MapEditorScreen& desk();
game::LevelDef* level(int id);

void click(Ground&, std::string_view name);  // after scrolling to it
void choose(Ground&, std::string_view menu, std::string_view entry);
void pick(Ground&, std::string_view picker, std::string_view item);
void addRow(Ground&, std::string_view grid, std::string_view templateKey);
void type(Ground&, std::string_view input, const std::string& text);  // replaces what the input holds
void ctrl(Ground&, char key);
void paint(Ground&, game::Cell);
rt::Point placeOf(game::Cell);
void answerDialog(Ground&, const std::string& path);

}  // namespace test::designer
