#pragma once

#include "board/definitions/LevelDef.h"

// What the editor offers: the document "LevelsTemplateConfig".
namespace game::LevelsTemplate {

rt::Value get(std::string_view key);
std::vector<std::string> pieceTypes();  // sorted
inline const std::vector<std::string> COLORS{"any",    "red",    "green",  "blue",
                                             "yellow", "purple", "orange", "random"};

LevelDef createLevel(int numericId, int width, int height);  // full of fruit of any colour
ColorWeights colorsOfFirstRow(const rt::Value& rows);        // without colours of weight 0

}  // namespace game::LevelsTemplate
