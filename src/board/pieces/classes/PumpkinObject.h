#pragma once
#include "board/model/GameObject.h"

namespace game {

// Owns the vine of its colour: a run of walls that grows by one at the end of every cascade, and is cut where
// a match runs across it.
class PumpkinObject : public PieceClass {
public:
    static void doVineExplosion(GameObject& pumpkin, const GameObject& exploded);

    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

}  // namespace game
