#pragma once
#include "board/definitions/LevelRequirementDef.h"
#include "board/model/GameObject.h"

namespace game {

// Chooses where rockets fly: to pieces that serve an open goal, or else to the pieces that the automatic
// player values most.
class MolotovTargetFinder {
public:
    MolotovTargetFinder(Board& board, ObjectList& candidates) : _board(board), _objectsPool(candidates) {}

    // Expects shuffled candidates, and moves the best `count` of them to the front.
    void findMolotovTarget(int count);

private:
    bool isFree(GameObject*) const;  // a candidate, and not yet a target
    GameObject* getMolotovTarget(GameObject& candidate) const;
    GameObject* getMolotovDefaultObjective(GameObject& candidate) const;
    GameObject* getMolotovPathTarget(GameObject& candidate) const;
    GameObject* getMolotovUnderLayerTarget(const GameObject& candidate, rt::Name coverId) const;
    template <class Serves> GameObject* searchSameObjectWithMolecules(GameObject& found, Serves) const;

    Board& _board;
    ObjectList& _objectsPool;
    ObjectList _targets;
};

}  // namespace game
