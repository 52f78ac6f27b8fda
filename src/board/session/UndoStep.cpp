#include "board/session/UndoStep.h"

#include "board/session/Board.h"

namespace game {

UndoStep UndoStep::buildUndoStep(Board& board) {
    UndoStep step;
    board.forEachObject([&step](const GameObject& object) { step._objects.push_back(object); });
    step._specialObjects = board._specialObjects;
    step._recollections = board.remember();
    return step;
}

void UndoStep::doUndo(Board& board) const {
    board.forEachObject([&board](const GameObject& object) { board.lift(object); });
    board._pool.restore(_objects);
    for (const GameObject& object : _objects) board.place(*board.find(object.id()));
    board._specialObjects = _specialObjects;
    board.explodeQueue.clear();
    board.initPortals();
    board.initSpawners();
    for (const Recollection& recall : _recollections)
        if (recall) recall();
    board.show(0, happened::Undone{});
}

}  // namespace game
