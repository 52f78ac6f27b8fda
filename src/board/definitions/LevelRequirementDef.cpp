#include "board/definitions/LevelRequirementDef.h"

#include "board/definitions/BoardConfig.h"

namespace game {

void LevelRequirementDef::fromJSONObject(PieceData record, const BoardConfig& config) {
    const auto setting = [record](rt::Name key) {
        return record[key].given() ? record[key] : record["data"][key];
    };

    *this = {};
    type = record["type"].asName();
    object_type = record["object_type"].asName();
    value = record["value"].asInt();
    id = record["id"].asName();
    color = colorNamed(record["color"].asName());
    layer = record["layer"].asName();
    custNum = std::max(record["cust_num"].asInt(), 0);
    armature = record["armature"].asName(DEFAULT_ARMATURE);
    data.path_movement = setting("path_movement");
    data.moves_to_award = setting("moves_to_award");
    data.percent_to_flood = setting("percent_to_flood");
    data.layer_to_flood = setting("layer_to_flood");
    data.moves_till_run = setting("moves_till_run");
    target = config.definitionForTypeAndColor(object_type, color == Color::NONE ? Color::ANY : color);
}

rt::Name LevelRequirementDef::getTargetTextureName() const {
    if (!target) return {};
    const PieceData icon = target->textures[GameObjectDef::GOAL_TEX];
    const rt::Name name = icon.isRecord() ? icon[armature].asName() : icon.asName();
    return name.empty() ? target->textureName(0) : name;
}

rt::Name LevelRequirementDef::getTargetGlassArmatureName() const {
    return target ? target->effectData[GameObjectDef::GLASS_ARMATURE].asName() : rt::Name();
}

}  // namespace game
