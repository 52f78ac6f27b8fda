#pragma once
#include "board/definitions/GameObjectDef.h"

namespace game {

class BoardConfig;

// One goal or limit of a level, with the progress towards it.
struct LevelRequirementDef {
    static constexpr rt::Name MOVE = "move";
    static constexpr rt::Name CUSTOMER = "customer";
    static constexpr rt::Name BOSS = "boss";
    static constexpr rt::Name PATH = "path";
    static constexpr rt::Name FIRE = "fire";
    static constexpr rt::Name KRZD = "krzd";
    static constexpr rt::Name LINE_BREAKER = "line_breaker";
    static constexpr rt::Name POWERUPS = "powerups";
    static constexpr rt::Name DEFAULT_ARMATURE = "default";

    void fromJSONObject(PieceData, const BoardConfig&);

    bool isComplete() const { return current >= value; }
    int left() const { return value - current; }
    void reset() { current = 0; }
    rt::Name getTargetTextureName() const;
    rt::Name getTargetGlassArmatureName() const;  // empty when the goal has no glass

    rt::Name type;
    rt::Name object_type;
    int current = 0;
    int value = 0;
    rt::Name id;
    Color color = Color::NONE;
    rt::Name layer;
    struct Data {
        PieceData path_movement;
        PieceData moves_to_award;
        PieceData percent_to_flood;
        PieceData layer_to_flood;
        PieceData moves_till_run;
        int start_value = 0;
        int current_value = 0;
    } data;
    int custNum = 0;
    rt::Name armature = DEFAULT_ARMATURE;
    const GameObjectDef* target = nullptr;  // the pieces that the goal counts; null if not defined
};

}  // namespace game
