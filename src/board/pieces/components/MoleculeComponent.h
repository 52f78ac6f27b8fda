#pragma once
#include "board/model/GameObject.h"

namespace game {

// Rides on a piece and shields it: a hit, or a match beside it, costs the molecule a charge instead. Every
// move that spares it adds a charge. When it is fully charged, it turns its piece into another, which the
// machine has chosen at random.
class MoleculeComponent : public AbstractGameObjectComponent {
public:
    static void putOn(GameObject& piece, int moleculeState, int moleculeExplodesAt);
    static void removeMolecule(GameObject& piece);                   // if the piece carries one
    static void handOver(GameObject& matchPiece, GameObject& made);  // moves the molecule to the new piece

    void initializeFromData(GameObject&, const CreateData&) const override;
    void explode(GameObject&, GameObject* source) const override;
    void onExplode(GameObject&, GameObject& source) const override;
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

}  // namespace game
