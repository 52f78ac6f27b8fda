#pragma once
#include "board/model/GameObject.h"

namespace game {

// The piece leaves others behind: in its own cell, or thrown anywhere on the board. They arrive at the end of
// the reduce step.
class SpawnOnExplodeComponent : public AbstractGameObjectComponent {
public:
    void explode(GameObject&, GameObject* source) const override;
};

}  // namespace game
