#include "board/objectives/path/PathObjectiveManager.h"

#include "board/pieces/managers/PathChaseManager.h"
#include "board/session/Board.h"

namespace game {

PathObjectiveManager::PathObjectiveManager(Board& board)
    : OrderFulfillmentManager(board, ObjectiveType::PATH), _pathCalculator(board) {}

double PathObjectiveManager::calculateGoalsRemainingRatio() {
    const PathChaseManager& path = PathChaseManager::of(board());
    return double(path.actualStepsTaken()) / std::max(1, path.pathLength() - 1 + pathTilesLeft());
}

IObjectiveManager::Counts PathObjectiveManager::goalDetails() const {
    const PathChaseManager& path = PathChaseManager::of(board());
    return {{"stepsLeft", path.pathLength() - path.actualStepsTaken()}, {"pathTilesLeft", pathTilesLeft()}};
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
    } else if (piece.is(customer.goal().data.path_movement.asName())) {
        if (!path.hitEnd()) path.pendingSteps += piece.multiplier;
        dispatchCollectGoal(piece, customer);
    }
}

}  // namespace game
