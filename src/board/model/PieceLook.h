#pragma once
#include "board/definitions/GameObjectDef.h"
#include "board/model/Cell.h"
#include "board/model/Modifier.h"
#include "board/model/ObjectId.h"

namespace game {

// A piece as it was at one moment: all that is needed to draw it after the rules have moved on.
struct PieceLook {
    ObjectId id;
    const GameObjectDef* definition = nullptr;
    Cell cell;
    Color color = Color::NONE;
    ModifierType modifier = ModifierType::NONE;
    bool modifierOpen = false;
    bool hasToken = false;
    std::uint8_t variant = 0;  // see ComponentState
    int layerCount = 0;        // hits that the piece will still survive
    int modifierLayer = 0;     // the number on a cage's clock
    int explodeCount = 0;      // hits that it has taken
    int moleculeState = 0;     // the charge of the molecule that it carries
    Direction facing = Direction::NONE;
    bool ignoreFirstAnimation = false;
    const GameObjectDef* convertedPiece = nullptr;  // shown in the window of a machine
    ComponentMask components = 0;
    ComponentMask activeComponents = 0;
    PieceData data;

    bool has(ComponentType type) const { return (components & bitOf(type)) != 0; }
    rt::Name type() const { return definition->type; }
    rt::Name textureName() const { return definition->textureName(layerCount); }
};

}  // namespace game
