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

// Exchanges what lies on two cells, layer by layer. An object that cannot be carried, such as one that covers
// several cells, stays, and so does its counterpart. If it is one of the two pieces, no layer moves at all.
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

// Only the partner is done for this move. The swapper itself can still be the partner of a third one with the
// same number; the pieces of the three then move round in a circle.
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
