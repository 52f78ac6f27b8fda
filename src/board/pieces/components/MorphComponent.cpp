#include "board/pieces/components/MorphComponent.h"

#include "board/session/Board.h"

namespace game {

void MorphComponent::initializeFromData(GameObject& piece, const CreateData&) const {
    piece.state.morphType = piece.settings().morph.type;
}

void MorphComponent::explode(GameObject& piece, GameObject* source) const {
    if (piece.state.morphType != MORPH_COLOR || !source || source->obstacle()) return;
    piece.board().clock().at(piece.animationOffset(), [&piece, color = source->color()] {
        Board& board = piece.board();
        const GameObject* occupant = board.getObject(piece.cell());
        if (occupant && occupant != &piece) return;

        GameObject& fruit = board.factory().createModel(
            {.type = GameObjectType::MATCH_OBJECT, .color = color, .cell = piece.cell()});
        if (occupant)
            board.morphObject(piece, fruit);
        else
            board.addObject(fruit);
    });
}

}  // namespace game
