#pragma once
#include "board/pieces/managers/MovementTileManager.h"

namespace game {

// Walks the character of a path level along its tiles, one tile for each step that the player has earned. The
// character changes places with a piece that can be moved, and spends a step on hitting any other.
class PathChaseManager : public MovementTileManager {
public:
    explicit PathChaseManager(Board&);
    static PathChaseManager& of(Board&);

    void reset() override;
    Recollection remember() override;
    bool doPostMoveEffect() override;  // one step

    GameObject* pathCharacter() const;
    int pathLength() const { return tilesOfType(GameObjectType::PATH_CHASE).size(); }
    int totalStepsTaken() const { return _totalStepsTaken; }
    int actualStepsTaken() const { return _actualStepsTaken; }  // without steps spent on hitting obstacles
    bool hitEnd() const { return _hitEnd; }

    int pendingSteps = 0;

private:
    std::optional<Cell> wayAhead(const GameObject& character) const;
    void showSettingOut(const GameObject& character) const;
    void step(GameObject& character, Cell to);

    int _totalStepsTaken = 0;
    int _actualStepsTaken = 0;
    bool _hitEnd = false;
    bool _walking = false;  // between the steps of one walk
};

}  // namespace game
