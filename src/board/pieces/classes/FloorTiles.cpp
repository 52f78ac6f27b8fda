#include "board/pieces/classes/FloorTiles.h"

#include "board/breaks/ObjectBreakerUtil.h"
#include "board/pieces/managers/MovementTileManager.h"
#include "board/session/Board.h"

namespace game {
namespace {

bool havePairNumber(PieceData one, PieceData other) {
    return one.isText() && other.isText() ? one.asName() == other.asName() : one.asInt() == other.asInt();
}

GameObject* partnerOf(const GameObject& swapper) {
    for (GameObject* other : swapper.board().objects(swapper.boardLayer()))
        if (other != &swapper && other->is(swapper.type()) && !other->state.marked &&
            havePairNumber(swapper.data(), other->data()))
            return other;
    return nullptr;
}

// Exchanges what lies on two cells, layer by layer. If the piece in either cell cannot be carried, for
// example because it covers several cells, nothing moves at all. In the other layers, an object that cannot
// be carried stays, and so does its counterpart in the other cell.
void exchange(Board& board, Cell here, Cell there) {
    const auto stays = [](const GameObject* object) {
        return object && !MovementTileManager::canRide(*object);
    };
    if (stays(board.getObject(here)) || stays(board.getObject(there))) return;
    for (const int layer : GameObjectType::LAYERS_TO_MOVE) {
        GameObject *leaving = board.getObject(here, layer), *coming = board.getObject(there, layer);
        if (stays(leaving) || stays(coming)) continue;
        if (leaving) ObjectBreakerUtil::moveObjectTo(*leaving, there, 0, Motion::Spun);
        if (coming) ObjectBreakerUtil::moveObjectTo(*coming, here, 0, Motion::Spun);
    }
    board.resettle();
}

}  // namespace

void DiscoSquareObject::onExplode(GameObject& square, GameObject& source) const {
    if (!square.state.variant && source.cell() == square.cell() && source.matchable()) {
        square.state.variant = 1;
        square.board().bus().send(&BoardListener::onDiscoSquareTriggered);
        square.showChange(source.animationOffset());
        square.board().objectiveManager().updateGoal(square);
    }
    PieceClass::onExplode(square, source);
}

// Marks the partner, which then takes part in no other exchange of this move. This swapper stays unmarked, so
// a third one with the same number can still choose it as its partner. The pieces of the three then move
// round in a circle.
void PieceSwapperObject::hear(GameObject& swapper, Moment moment) const {
    if (moment == Moment::Rest) swapper.state.marked = false;
    if (moment != Moment::ReduceComplete || swapper.state.marked) return;
    GameObject* partner = partnerOf(swapper);
    if (!partner) return;
    partner->state.marked = true;
    exchange(swapper.board(), swapper.cell(), partner->cell());
}

void RocketPopObject::setData(GameObject& pop, PieceData data) const {
    pop.state.breaker.shapes.clear();
    for (const PieceData direction : data["direction"].items()) {
        const BreakType shape = breakTypeNamed(direction.asName());
        if (shape == BreakType::ROW || shape == BreakType::COLUMN || shape == BreakType::X)
            pop.state.breaker.shapes.pushIfAbsent(shape);
    }
}

}  // namespace game
