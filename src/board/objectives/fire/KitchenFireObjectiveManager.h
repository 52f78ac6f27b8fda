#pragma once
#include "board/objectives/orders/OrderFulfillmentManager.h"

namespace game {

// Every extinguisher that breaks flies to a fire of its own; the goal is met when the last fire is out. The
// flight belongs to the pass in which the extinguisher broke, so the board waits for it.
class KitchenFireObjectiveManager : public OrderFulfillmentManager {
public:
    static constexpr double FLIGHT_SECONDS = 0.7;

    explicit KitchenFireObjectiveManager(Board& board)
        : OrderFulfillmentManager(board, ObjectiveType::KITCHEN_FIRE) {}

    void reset() override;
    GameObject* getRandomFire();  // claims the fire that it returns; null when all are claimed
    void putOutFire();            // puts out all claimed fires
    ObjectList burningFires() const;

    // During onCollectGoal, the fire to which the extinguisher flies. If there is no fire left for it, this
    // is empty, and the extinguisher flies to the customer.
    std::optional<Cell> destination() const { return _destination; }

private:
    void incrementCustomerGoal(Customer&, GameObject&) override;
    void throwExtinguisher(const Customer&, const GameObject&);

    FixedList<ObjectId, MAX_CELLS> _fires;
    std::optional<Cell> _destination;
};

}  // namespace game
