#include "board/objectives/fire/KitchenFireObjectiveManager.h"

#include "board/session/Board.h"

namespace game {

void KitchenFireObjectiveManager::reset() {
    OrderFulfillmentManager::reset();
    _fires.clear();
}

// Leaves out a fire that has just been put out, which stays in its cell until it has been counted.
ObjectList KitchenFireObjectiveManager::burningFires() const {
    ObjectList fires;
    for (GameObject* piece : board().objects())
        if (piece->is(GameObjectType::FIRE) && piece->layerCount() >= 0) fires.push_back(piece);
    return fires;
}

GameObject* KitchenFireObjectiveManager::getRandomFire() {
    ObjectList fires = burningFires();
    board().random().shuffle(fires);
    for (GameObject* fire : fires) {
        if (_fires.contains(fire->id())) continue;
        _fires.push_back(fire->id());
        return fire;
    }
    return nullptr;
}

void KitchenFireObjectiveManager::putOutFire() {
    for (const ObjectId id : std::exchange(_fires, {}))
        if (GameObject* fire = board().find(id); fire && fire->isOnBoard()) fire->explode();
    board().resettle();
}

void KitchenFireObjectiveManager::incrementCustomerGoal(Customer& customer, GameObject& piece) {
    if (piece.is(GameObjectType::EXTINGUISHER)) return throwExtinguisher(customer, piece);
    if (!piece.is(GameObjectType::FIRE) || !burningFires().empty()) return;
    updateGoalValues(customer, piece);
    dispatchCollectGoal(piece, customer);
}

void KitchenFireObjectiveManager::throwExtinguisher(const Customer& customer, const GameObject& piece) {
    if (const GameObject* fire = getRandomFire()) {
        _destination = fire->cell();
        board().clock().at(piece.animationOffset() + FLIGHT_SECONDS, [this] { putOutFire(); });
    }
    dispatchCollectGoal(piece, customer);
    _destination.reset();
}

}  // namespace game
