#include "board/definitions/LevelDataConverter.h"

#include "board/definitions/LevelDef.h"

namespace game {
namespace {

constexpr int PORTAL_LAYER = 16;
constexpr int FORMER_PORTAL_LAYERS[] = {17, 18};

void castCustomers(LevelDef& level) {
    for (rt::Value& goal : level.goals) {
        if (!goal["armature"].toBool())
            goal.set("armature", "orlo");
        else if (goal["armature"].text() == "zelvin" && level.mode == "clear_tiles")
            goal.set("armature", "zelvin_capsule");
    }
}

void place(LevelLayer& layer, const LevelCell& cell) {
    std::erase_if(layer,
                  [&](const LevelCell& old) { return old.column == cell.column && old.row == cell.row; });
    layer.push_back(cell);
}

void movePortals(LevelDef& level, LevelLayer& from) {
    const auto isPortal = [&](const LevelCell& cell) {
        const std::string_view type = level.objectOf(cell)["type"].text();
        return type == "portal_inlet" || type == "portal_outlet";
    };
    for (const LevelCell& cell : from)
        if (isPortal(cell)) place(level.layers[PORTAL_LAYER], cell);
    std::erase_if(from, isPortal);
}

}  // namespace

void LevelDataConverter::convert(LevelDef& level) {
    castCustomers(level);
    for (const int id : FORMER_PORTAL_LAYERS)
        if (level.layers.contains(id)) movePortals(level, level.layers[id]);
}

}  // namespace game
