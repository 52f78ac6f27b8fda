#include "board/definitions/GameObjectDef.h"

#include "board/model/GameObjectUtil.h"

namespace game {
namespace {

using namespace GameObjectType;

constexpr std::array MATCH_OBJECT_TYPES{
    MATCH_OBJECT, BOMB_BREAKER, COLUMN_BREAKER, GENERIC_BOMB_BREAKER, GENERIC_X_BREAKER, GENERIC_LINE_BREAKER,
    ROW_BREAKER,  X_BREAKER,    PATH_GEMS,      EXTINGUISHER,
};

// These have a definition for each colour.
constexpr std::array COLORED_TYPES{
    MATCH_OBJECT, COLUMN_BREAKER,     ROW_BREAKER, X_BREAKER,  BOMB_BREAKER,     SPLASHER,     BUTTERFLY,
    FOUNTAIN,     FOUNTAIN_PATH_GEMS, PATH_GEMS,   ROCKET_POP, ROCKET_POP_OTHER, EXTINGUISHER, SNAIL_SHELL,
};

ComponentMask maskOf(PieceData components) {
    ComponentMask mask = 0;
    for (const PieceData& component : components.items()) {
        const std::optional<ComponentType> type = componentTypeNamed(component.key());
        if (!type)
            throw rt::LoadError(std::string("there is no component \"") + component.key().text() + '"');
        mask |= bitOf(*type);
    }
    return mask;
}

}  // namespace

void GameObjectDef::load(rt::Name definitionId, PieceData data) {
    id = definitionId;
    type = data["type"].asName();
    color = colorNamed(data["color"].asName());
    flags = unsigned(data["flags"].asInt());
    boardLayer = data["boardLayer"].asInt(Layer::PIECES);
    score = data["score"].asInt();
    aiWeight = data["aiWeight"].asNumber();
    molotovOffset = data["molotovOffset"].asNumber();
    goalTypes = data["goalTypes"].asNames();
    textures = data["textures"];
    effectData = data["effectData"];
    components = data["components"];
    if (goalTypes.empty()) goalTypes = {type};
    if (boardLayer < 0 || boardLayer >= NUM_OF_LAYER)
        throw rt::LoadError("there is no layer " + std::to_string(boardLayer));

    componentMask = maskOf(components);
    settings.read(components);
    pieceClass = pieceClassOfType(type);
    isPowerup = std::ranges::count(GameObjectUtil::powerupObjects, type);
    isMatchObject = std::ranges::count(MATCH_OBJECT_TYPES, type);
    isColored = std::ranges::count(COLORED_TYPES, type);
}

rt::Name GameObjectDef::textureName(int hitsLeft) const {
    const rt::Name fallback = textures[LAYER_LUT[0]].asName();
    if (hitsLeft <= 0 || hitsLeft >= int(LAYER_LUT.size())) return fallback;
    return textures[LAYER_LUT[hitsLeft]].asName(fallback);
}

}  // namespace game
