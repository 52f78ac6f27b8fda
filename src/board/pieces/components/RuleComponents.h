// The small rules that the definitions combine into tiles and blockers. A crate, for instance, is
// "proximity_explode" and "layered"; ice is "clearable", "layered" and "obstruction".
#pragma once
#include "board/model/GameObject.h"

namespace game {

// A tile that takes a hit when a fruit or a special piece breaks on it.
class ClearableComponent : public AbstractGameObjectComponent {
public:
    void onExplode(GameObject&, GameObject& source) const override;
};

// A cover, such as ice. It notifies the buried targets when its last layer breaks.
class ObstructionComponent : public AbstractGameObjectComponent {
public:
    void explode(GameObject&, GameObject* source) const override;
};

// The piece survives as many hits as its data says. Repeatable layers grow back when the last one breaks.
class LayeredComponent : public AbstractGameObjectComponent {
public:
    void initializeFromData(GameObject&, const CreateData&) const override;
    void setData(GameObject&, PieceData) const override;
    void explode(GameObject&, GameObject* source) const override;
};

// The piece takes a hit from a match beside it.
class ProximityExplodeComponent : public AbstractGameObjectComponent {
public:
    void onExplode(GameObject&, GameObject& source) const override;
    void explode(GameObject&, GameObject* source) const override;
};

// The piece loses a layer with every move. When none is left, the next move sets it off.
class CountdownComponent : public AbstractGameObjectComponent {
public:
    void initializeFromData(GameObject&, const CreateData&) const override;
    void setData(GameObject&, PieceData) const override;
    void explode(GameObject&, GameObject* source) const override;
    void postMoveFX(GameObject&) const override;
};

// The piece gains components, once, when a goal is nearly reached.
class GoalThresholdComponent : public AbstractGameObjectComponent {
public:
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;
};

enum class Controller : std::uint8_t { Nobody, User, Boss };

// A tile of the boss battle. It changes hands and is never used up.
class ControllableComponent : public AbstractGameObjectComponent {
public:
    static Controller initialData(const GameObject&);
    static Controller controlledBy(const GameObject&);
    static void update(GameObject&, Controller, double time);
    static void reset(GameObject& tile) { update(tile, initialData(tile), 0); }

    void setData(GameObject&, PieceData) const override;
    void explode(GameObject&, GameObject* source) const override;
};

// The piece spreads after every move that breaks none of its kind; see CreepManager.
class CreepComponent : public AbstractGameObjectComponent {
public:
    void explode(GameObject&, GameObject* source) const override;
};

}  // namespace game
