#pragma once
#include "board/model/GameObject.h"

namespace game {

// Makes a piece a special piece: when it is hit, its shapes go off.
class BreakerComponent : public AbstractGameObjectComponent {
public:
    // For a piece that need not be a special one, such as the target of a loaded rocket.
    static void applyBreakerToObject(BreakType, GameObject&, double start, Color,
                                     std::span<const rt::Name> morphTypes = {});

    void initializeFromData(GameObject&, const CreateData&) const override;
    void explode(GameObject&, GameObject* source) const override;
};

}  // namespace game
