#include "board/session/UndoStep.h"

namespace game {

UndoStep UndoStep::buildUndoStep(const AbstractBoard& board) {
    UndoStep step;
    board.forEachObject([&step](const GameObject& object) { step._objects.push_back(object); });
    step._specialObjects = board._specialObjects;
    return step;
}

void UndoStep::doUndo(AbstractBoard& board) const {
    board.forEachObject([&board](const GameObject& object) { board.lift(object); });
    board._pool.restore(_objects);
    for (const GameObject& object : _objects) board.place(*board.find(object.id()));
    board._specialObjects = _specialObjects;
    board.explodeQueue.clear();
    board.initPortals();
    board.initSpawners();
    board.show(0, happened::Undone{});
}

}  // namespace game
