#pragma once
#include "board/model/GameObject.h"

namespace game {

// Has a slice for every colour, filled by a match beside it or a special piece going over it. With the last
// slice it bursts, and breaks the whole board.
class ColorPieObject : public PieceClass {
public:
    static bool isPie(const GameObject&);
    static bool lacksSlice(const GameObject& pie, Color);                   // the slice is still empty
    static void explodeWithColor(GameObject& pie, Color, double time = 0);  // RANDOM: any that it lacks

    void create(GameObject&, const CreateData&) const override;
    void explode(GameObject&, const Hit&) const override;
    void doExplode(GameObject&, rt::Name source) const override;
    void onExplode(GameObject&, GameObject& source) const override;
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

}  // namespace game
