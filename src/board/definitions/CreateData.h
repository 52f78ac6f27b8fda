#pragma once
#include "board/definitions/ColorConfig.h"
#include "board/model/Cell.h"
#include "board/model/Modifier.h"

namespace game {

// What the factory makes a piece from: `{.type = GameObjectType::RAINBOW, .cell = {3, 4}}`.
struct CreateData {
    // Reads a record of a level's object table or spawn table. If its type is a modifier, such as "timelock",
    // the piece is a fruit with that modifier. Throws a LoadError for an unknown colour or modifier.
    static CreateData read(PieceData record);

    rt::Name type;
    Color color = Color::NONE;
    Cell cell;
    PieceData data;
    ModifierType modifierType = ModifierType::NONE;
    PieceData modifierData;
    // The whole record, in which a level may override the settings of components for this piece.
    PieceData record;
};

}  // namespace game
