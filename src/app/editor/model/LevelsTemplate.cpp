#include "app/editor/model/LevelsTemplate.h"

#include "app/editor/model/EditorText.h"
#include "services/config/BootstrapConfig.h"

namespace game::LevelsTemplate {

using rt::Value;

Value get(std::string_view key) {
    return BootstrapConfig::getConfig(ConfigsNames::LEVELS_TEMPLATE_CONFIG)[key];
}

std::vector<std::string> pieceTypes() {
    return EditorText::sortedIgnoringCase(EditorText::keysOf(get("object_list")));
}

LevelDef createLevel(int numericId, int width, int height) {
    const Value defaults = get("default_level");
    Value record = Value::object({{"numericId", numericId}, {"width", width}, {"height", height}});
    for (const char* key : {"limit", "goals", "scores", "pregame_boosters", "boosters", "colors", "mode"})
        record.set(key, defaults[key]);
    auto level = rt::readRecord<LevelDef>(record);
    level.object_db = {Value::object(
        {{"type", "match_object"}, {"color", "any"}, {"id", "match_object_any"}, {"data", Value::object()}})};
    for (int column = 0; column < width; ++column)
        for (int row = 0; row < height; ++row) level.objects.push_back({column, row, 0});
    return level;
}

ColorWeights colorsOfFirstRow(const Value& rows) {
    ColorWeights colors;
    for (const auto& [color, weight] : rows[0].members())
        if (weight.toDouble() > 0) colors[color] = weight.toDouble();
    return colors;
}

}  // namespace game::LevelsTemplate
