#pragma once
#include "board/definitions/ColorConfig.h"
#include "board/definitions/GameObjectComponentType.h"
#include "board/definitions/GameObjectType.h"
#include "board/definitions/PieceData.h"
#include "board/pieces/ComponentSettings.h"

#include <vector>

namespace game {

class PieceClass;

// Everything that the pieces of one kind and colour have in common. Constant once loaded.
struct GameObjectDef {
    static constexpr rt::Name GOAL_TEX = "goal";
    static constexpr rt::Name GLASS_ARMATURE = "glass_armature";
    static constexpr rt::Name EFFECT_COLOR = "effect_color";
    static constexpr rt::Name JUICE_SHOT = "juice_shot";
    static constexpr rt::Name SHOT_TRAIL = "shot_trail";
    static constexpr rt::Name EXPLOSION = "explosion";
    static constexpr std::array<rt::Name, 10> LAYER_LUT{"layer_0", "layer_1", "layer_2", "layer_3",
                                                        "layer_4", "layer_5", "layer_6", "layer_7",
                                                        "layer_8", "layer_9"};

    void load(rt::Name definitionId, PieceData);  // throws a LoadError for an unknown component or layer
    rt::Name textureName(int hitsLeft) const;     // "layer_0" stands in for a missing texture

    rt::Name type;
    rt::Name id;
    Color color = Color::NONE;
    unsigned flags = 0;
    int boardLayer = Layer::PIECES;
    int score = 0;
    double aiWeight = 0;
    double molotovOffset = 0;
    std::vector<rt::Name> goalTypes;  // the piece's own type if the document names no other
    PieceData textures;
    PieceData effectData;
    PieceData components;  // by name, as written; the view reads its settings here

    // Worked out once, so that play needs no look-ups.
    ComponentMask componentMask = 0;
    ComponentSettings settings;
    const PieceClass* pieceClass = nullptr;
    bool isPowerup = false;
    bool isMatchObject = false;
    bool isColored = false;
    std::array<const GameObjectDef*, COLOR_COUNT> inColor{};  // the same type in other colours
};

}  // namespace game
