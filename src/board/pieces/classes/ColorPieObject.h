#pragma once
#include "board/model/GameObject.h"

namespace game {

// A pie has a slice for every colour, except that "color_pie_5" has none for purple. A match beside the pie,
// or a special piece that hits it, fills a slice. With the last slice the pie bursts, and breaks the whole
// board.
class ColorPieObject : public PieceClass {
public:
    static bool isPie(const GameObject&);
    static bool lacksSlice(const GameObject& pie, Color);                   // the slice is still empty
    static void explodeWithColor(GameObject& pie, Color, double time = 0);  // RANDOM fills an empty slice

    void create(GameObject&, const CreateData&) const override;
    void explode(GameObject&, const Hit&) const override;
    void doExplode(GameObject&, rt::Name source) const override;
    void onExplode(GameObject&, GameObject& source) const override;
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

}  // namespace game
