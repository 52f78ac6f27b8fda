#pragma once
#include "board/model/GameObject.h"

namespace game {

// Owns the vine of its colour: a run of walls that grows by one at the end of every cascade, and falls back
// when it is cut. The pumpkin only notices what breaks right beside it.
class PumpkinObject : public PieceClass {
public:
    void onExplode(GameObject&, GameObject& source) const override;
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

}  // namespace game
