#include "board/pieces/managers/MovementTileManager.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/pieces/classes/Blocker2x2Object.h"
#include "board/pieces/classes/SnailObject.h"
#include "board/pieces/components/CollectionTargetComponent.h"
#include "board/session/Board.h"

namespace game {

bool MovementTileManager::canRide(const GameObject& piece) {
    const bool isRunnersHead =
        piece.is(GameObjectType::SKIDDER_HEAD) || piece.is(GameObjectType::SKIDDER_HEAD_SIDEWAYS);
    return !piece.isHole() && !isRunnersHead && !Blocker2x2Object::isBlocker(piece) &&
           !CollectionTargetComponent::coversSeveralCells(piece) && !SnailObject::isLong(piece);
}

Direction MovementTileManager::directionOf(const GameObject& tile) {
    return directionNamed(tile.data().asName());
}

ObjectList MovementTileManager::tilesOfType(rt::Name type) const {
    ObjectList tiles;
    for (GameObject* tile : _board.objects(TRACK_LAYER))
        if (tile->is(type)) tiles.push_back(tile);
    return tiles;
}

std::optional<Cell> MovementTileManager::destinationOf(const GameObject& tile) const {
    const GameObject* wrap = _board.getObject(tile.cell(), WRAP_LAYER);
    if (wrap && wrap->is(_track.wrapStart)) return findTrackUnder(_track.wrapEnd, wrap->data().asInt());
    const Cell next = tile.cell().towards(directionOf(tile));
    if (next == tile.cell() || !_board.getObject(next, TRACK_LAYER)) return std::nullopt;
    return next;
}

std::optional<Cell> MovementTileManager::findTrackUnder(rt::Name type, int number) const {
    for (const GameObject* marker : _board.objects(WRAP_LAYER))
        if (marker->is(type) && marker->data().asInt() == number &&
            _board.getObject(marker->cell(), TRACK_LAYER))
            return marker->cell();
    return std::nullopt;
}

void MovementTileManager::carry(GameObject& piece, Cell to, double time) const {
    if (piece.cell().stepsTo(to) <= 1) return ObjectBreakerUtil::moveObjectTo(piece, to, time);
    const Direction out = directionOf(*_board.getObject(piece.cell(), TRACK_LAYER));
    const Direction in = directionOf(*_board.getObject(to, TRACK_LAYER));
    ObjectBreakerUtil::wrapObjectTo(piece, to, out, in, time);
}

}  // namespace game
