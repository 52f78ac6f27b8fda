#pragma once
#include "ui/cast/customers/CustomerView.h"

namespace game {

// The cook whose kitchen is on fire. Extinguishers fly to the flames; only the last flame is his order.
class KitchenFireView : public CustomerView {
public:
    KitchenFireView(const LevelRequirementDef& goal, int number, rt::Name armature)
        : CustomerView(goal, number, armature, "KitchenFireView") {}

    void animateObjectCollected(const GameObjectDef* piece) override;
};

}  // namespace game
