#pragma once
#include "board/model/GameObject.h"

namespace game {

// Makes a piece special: when it is hit, it breaks other pieces in a certain shape, such as a row.
class BreakerComponent : public AbstractGameObjectComponent {
public:
    // Breaks a shape around any piece, special or not, such as the target of a rocket that carries a bomb.
    static void applyBreakerToObject(BreakType, GameObject&, double start, Color,
                                     std::span<const rt::Name> morphTypes = {});

    void initializeFromData(GameObject&, const CreateData&) const override;
    void explode(GameObject&, GameObject* source) const override;
};

}  // namespace game
