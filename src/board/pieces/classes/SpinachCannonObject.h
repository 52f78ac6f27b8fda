#pragma once
#include "board/model/GameObject.h"

namespace game {

// Shoots leaves onto fruit every few cascades. An ordinary move has two cascades: one after the swap, and one
// after the belts and spinners have moved. The cannon's data is the number of its record in the level's data:
// {"type": "spinach_cannon", "id": 1, "turns_to_shoot": 4, "splats_per_shot": 2, "spawn_bomb": true}.
class SpinachCannonObject : public PieceClass {
public:
    static bool isAboutToFire(const PieceLook& cannon) { return cannon.variant != 0; }

    void create(GameObject&, const CreateData&) const override;
    void setData(GameObject&, PieceData) const override;
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

}  // namespace game
