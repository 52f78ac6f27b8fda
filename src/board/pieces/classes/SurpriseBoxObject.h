#pragma once
#include "board/model/GameObject.h"

namespace game {

// When its last layer breaks, a random piece of its list appears in its cell. Its data is the id of its
// record in the level: {"type": "surprise_box", "id": 1, "layer": 2, "objects": [{"type": "rainbow"}]}.
class SurpriseBoxObject : public PieceClass {
public:
    void setData(GameObject&, PieceData) const override;
    void doExplode(GameObject&, rt::Name source) const override;
};

}  // namespace game
