#pragma once
#include "board/model/AbstractBoard.h"

#include <vector>

namespace game {

// Every layer of the board as it was before a move. Pieces come back under the ids that they had, so whatever
// referred to them does so again. Goals and score stay as they are: a customer cannot give a drink back.
class UndoStep {
public:
    static UndoStep buildUndoStep(const AbstractBoard&);
    void doUndo(AbstractBoard&) const;

private:
    std::vector<GameObject> _objects;
    std::vector<ObjectId> _specialObjects;
};

}  // namespace game
