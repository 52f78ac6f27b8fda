#pragma once
#include "board/model/GameObject.h"

namespace game {

// Paints its four diagonal neighbours in its own colour, and bursts. A match beside it sets it off, and it
// splashes when that cascade is over; hit directly, it splashes at once.
class SplasherObject : public PieceClass {
public:
    void doExplode(GameObject&, rt::Name source) const override;
    void onExplode(GameObject&, GameObject& source) const override;
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

}  // namespace game
