#include "board/objectives/path/PathObjectiveManager.h"

#include "board/pieces/managers/PathChaseManager.h"
#include "board/session/Board.h"

namespace game {

PathObjectiveManager::PathObjectiveManager(Board& board)
    : OrderFulfillmentManager(board, ObjectiveType::PATH), _pathCalculator(board) {}

double PathObjectiveManager::calculateGoalsRemainingRatio() {
    return double(actualStepsTaken()) / std::max(1, pathLength() - 1 + pathTilesLeft());
}

IObjectiveManager::Counts PathObjectiveManager::goalDetails() const {
    return {{"stepsLeft", pathLength() - actualStepsTaken()}, {"pathTilesLeft", pathTilesLeft()}};
}

int PathObjectiveManager::totalStepsTaken() const {
    return PathChaseManager::of(board()).totalStepsTaken();
}

int PathObjectiveManager::actualStepsTaken() const {
    return PathChaseManager::of(board()).actualStepsTaken();
}

int PathObjectiveManager::pathLength() const {
    return PathChaseManager::of(board()).pathLength();
}

int PathObjectiveManager::pathTilesLeft() const {
    int hits = 0;
    for (const GameObject* piece : board().objects()) {
        if (piece->is(GameObjectType::PATH_CHARACTER) || piece->is(GameObjectType::PATH_END)) continue;
        const bool blocks = !piece->empty() && piece->obstacle() && !piece->movable();
        if (blocks && board().getObject(piece->cell(), PathChaseManager::TRACK_LAYER))
            hits += piece->layerCount() + 1;
    }
    return hits;
}

void PathObjectiveManager::incrementCustomerGoal(Customer& customer, GameObject& piece) {
    PathChaseManager& path = PathChaseManager::of(board());
    if (canIncrementGoal(customer.goal(), piece)) {
        updateGoalValues(customer, piece);
        dispatchCollectGoal(piece, customer);
        board().afterPass([this, &path] {  // once the stage has shown the last step
            if (GameObject* character = path.pathCharacter()) character->explode();
            board().resettle();
        });
    } else if (piece.is(customer.goal().data.path_movement.asName())) {
        if (!path.hitEnd()) path.pendingSteps += piece.multiplier;
        dispatchCollectGoal(piece, customer);
    }
}

}  // namespace game
