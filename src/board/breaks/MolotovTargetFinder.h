#pragma once
#include "board/model/GameObject.h"
#include "board/model/LevelRequirementDef.h"

namespace game {

// Chooses where rockets fly: to pieces that serve an open goal, or else to those that the automatic player
// thinks most of.
class MolotovTargetFinder {
public:
    explicit MolotovTargetFinder(Board& board) : _board(board) {}

    // The candidates come shuffled; afterwards the best `count` stand at their head.
    void findMolotovTarget(ObjectList& candidates, int count) const;

private:
    GameObject* getMolotovTarget(GameObject& candidate, const ObjectList& candidates) const;
    GameObject* getMolotovDefaultObjective(GameObject& candidate, const ObjectList& candidates) const;
    GameObject* getMolotovPathTarget(GameObject& candidate, const ObjectList& candidates) const;
    GameObject* getMolotovUnderLayerTarget(const GameObject& candidate, rt::Name coverId) const;
    template <class Serves>
    GameObject* searchSameObjectWithMolecules(GameObject&, const ObjectList& candidates, Serves) const;

    Board& _board;
};

}  // namespace game
