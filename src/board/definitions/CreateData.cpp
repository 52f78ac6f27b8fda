#include "board/definitions/CreateData.h"

#include "board/definitions/GameObjectType.h"

namespace game {

CreateData CreateData::read(PieceData record) {
    CreateData piece{.type = record["type"].asName(), .record = record};
    piece.cell = {record["xGrid"].asInt(), record["yGrid"].asInt()};
    piece.data = record["data"];

    const rt::Name color = record["color"].asName();
    piece.color = colorNamed(color);
    if (piece.color == Color::NONE && !color.empty())
        throw rt::LoadError(std::string("there is no colour \"") + color.text() + '"');

    rt::Name modifier = record["modifierType"].asName();
    if (std::ranges::count(GameObjectType::MODIFIERS, piece.type))
        modifier = std::exchange(piece.type, GameObjectType::MATCH_OBJECT);
    if (!modifier.empty()) piece.modifierType = modifierTypeNamed(modifier);
    if (record["modifierData"].truthy()) piece.modifierData = record["modifierData"];
    return piece;
}

}  // namespace game
