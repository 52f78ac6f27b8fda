#include "app/developer/LevelPicture.h"

#include "runtime/display/Image.h"
#include "services/GameConfig.h"
#include "services/assets/BaseAssetLoader.h"
#include "services/config/BootstrapConfig.h"

namespace game {
namespace {

constexpr int LAYER_OF_PIECES = 14;
constexpr float CELL = GameConfig::BLOCK_SIZE;
constexpr float FRUIT_ON_PLATE = 0.76f;
constexpr float ALPHA_OF_CHANCE = 0.4f;

bool isHole(const rt::Value& object) {
    return object["type"] == "empty" || object["type"] == "invisible_brick";
}

std::string someColor(const LevelDef& level, const LevelCell& cell) {
    std::vector<std::string> colors;
    for (const auto& [color, weight] : level.colors)
        if (weight > 0) colors.push_back(color);
    return colors.empty() ? "red" : colors[std::size_t(cell.column + 2 * cell.row) % colors.size()];
}

rt::Value texturesOf(const std::string& type, const std::string& color) {
    const rt::Value definitions = BootstrapConfig::getConfig(ConfigsNames::GAME_OBJECT_CONFIG)["definitions"];
    for (const std::string& id : {type + "_" + color, type, type + "_any"})
        if (definitions.has(id)) return definitions[id]["textures"];
    return {};
}

}  // namespace

LevelPicture::LevelPicture(const LevelDef& level) : _rows(level.height) {
    setName("levelPicture");
    Singleton::assetLoader().loadSceneAtOnce("game");
    for (const LevelCell& cell : level.objects)
        if (!isHole(level.objectOf(cell)))
            addPicture((cell.column + cell.row) % 2 ? "tile_dark" : "tile_light", cell);

    std::map<int, LevelLayer> layers = level.layers;
    layers[LAYER_OF_PIECES] = level.objects;
    for (const auto& [id, layer] : layers)
        for (const LevelCell& cell : layer) addObject(level, cell);
}

void LevelPicture::addObject(const LevelDef& level, const LevelCell& cell) {
    const rt::Value& object = level.objectOf(cell);
    const std::string type = object["type"].toString();
    const bool byChance = object["color"].toString("any") == "any";
    const rt::Value textures =
        texturesOf(type, byChance ? someColor(level, cell) : object["color"].toString());

    const std::string hitsLeft =
        "layer_" + std::to_string(object["data"].isNumber() ? object["data"].toInt() : 0);
    if (const rt::Value& picture = textures[textures.has(hitsLeft) ? hitsLeft : "layer_0"];
        picture.isText()) {
        rt::DisplayObject& piece = addPicture(picture.text(), cell);
        if (byChance && type == "match_object") piece.setAlpha(ALPHA_OF_CHANCE);
        if (type == "spawner") piece.setY(piece.y() - CELL * 0.75f);
    }
    if (textures.has("fruit")) addPicture(textures["fruit"].text(), cell).setScale(FRUIT_ON_PLATE);
    if (const rt::Value modifier = texturesOf(object["modifierType"].toString(), "any"); !modifier.empty())
        addPicture(modifier["layer_0"].text(), cell);
}

rt::DisplayObject& LevelPicture::addPicture(std::string_view texture, const LevelCell& cell) {
    auto& picture = add<rt::Image>(Singleton::assetManager().getTexture(texture));
    picture.alignPivot();
    picture.setPosition(float(cell.column) * CELL, float(_rows - 1 - cell.row) * CELL);
    return picture;
}

void LevelPicture::fitInto(const rt::Rect& area) {
    const rt::Rect own = localBounds();
    if (own.empty()) return;
    alignPivot();
    setScale(std::min({area.width / own.width, area.height / own.height, 1.f}));
    setPosition(area.center());
}

}  // namespace game
