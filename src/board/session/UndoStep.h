#pragma once
#include "board/session/SpecialObjectManager.h"

#include <vector>

namespace game {

class GameObject;
struct ObjectId;

// The board as it was before a move: every layer, and what the rules had counted by then. Pieces come back
// with their old ids, so that references to them are valid again.
//
// A customer whom the move served stays served. The counts of all other customers go back too.
class UndoStep {
public:
    static UndoStep buildUndoStep(Board&);
    void doUndo(Board&) const;

private:
    std::vector<GameObject> _objects;
    std::vector<ObjectId> _specialObjects;
    std::vector<Recollection> _recollections;
};

}  // namespace game
