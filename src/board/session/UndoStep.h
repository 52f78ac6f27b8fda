#pragma once
#include "board/session/SpecialObjectManager.h"

#include <vector>

namespace game {

class GameObject;
struct ObjectId;

// The board as it was before a move: every layer, and what the rules had counted by then. Pieces come back
// with their old ids, so that references to them are valid again.
//
// A customer who has been served since that move stays served. For the other customers, the pieces that come
// back no longer count.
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
