// What can lie over a piece.
#pragma once
#include "board/model/GameObject.h"

namespace game {

// A cage locks a piece in, and opens after as many hits as its data says. Every move, and every match beside
// the cage, is a hit too. Falling pieces pass behind the cage.
class CageModifier : public AbstractGameObjectModifier {
public:
    void attach(GameObject&) const override;
    void explode(GameObject&) const override;
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;

    rt::Name getCollectGoalTarget() const override { return GameObjectType::CAGE_MOD; }
    double getScoreIncentive() const override { return 2; }
    bool shouldShowSpriteContainerAfterSpawn() const override { return true; }
};

// The piece counts double, for goals and for the score, and so do the pieces that it is matched with.
class ChocolateModifier : public AbstractGameObjectModifier {
public:
    void attach(GameObject& piece) const override { piece.multiplier *= getMatchMultiplier(); }

    int getMatchMultiplier() const override { return 2; }
    double getScoreIncentive() const override { return 2; }
};

// A leaf that hides the piece until a hit, or a match beside it, bursts the leaf. A leaf from a cannon also
// holds special pieces, and the hidden piece becomes one of them.
class SpinachModifier : public AbstractGameObjectModifier {
public:
    static constexpr std::array POWERUPS{GameObjectType::RAINBOW, GameObjectType::BOMB_BREAKER,
                                         GameObjectType::X_BREAKER, GameObjectType::ROW_BREAKER,
                                         GameObjectType::COLUMN_BREAKER};

    void explode(GameObject&) const override;
    void onExplode(GameObject&, GameObject& source) const override;

    rt::Name getCollectGoalTarget() const override { return GameObjectType::SPINACH; }
    double getAdjacentScoreIncentive(const LevelRequirementDef&) const override;
};

// A chamber whose door opens or closes with every move. While the door is closed, only hits by the
// mallet or by the character of a path break the chamber.
class CryoChamberModifier : public AbstractGameObjectModifier {
public:
    void attach(GameObject&) const override;
    void explode(GameObject&) const override;
    void onExplode(GameObject&, GameObject& source) const override;
    bool listens() const override { return true; }
    void hear(GameObject&, Moment) const override;

    rt::Name getCollectGoalTarget() const override { return GameObjectType::CRYO_CHAMBER; }
    double getScoreIncentive() const override { return 2; }
    bool shouldShowSpriteContainerAfterSpawn() const override { return true; }
};

}  // namespace game
