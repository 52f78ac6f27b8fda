#pragma once
#include "board/objectives/orders/OrderFulfillmentManager.h"

namespace game {

// Every extinguisher that breaks flies to a fire of its own; the goal is met when the last fire is out. The
// flight is part of the pass in which it broke, so the board waits for it.
class KitchenFireObjectiveManager : public OrderFulfillmentManager {
public:
    static constexpr double FLIGHT_SECONDS = 0.7;

    explicit KitchenFireObjectiveManager(Board& board)
        : OrderFulfillmentManager(board, ObjectiveType::KITCHEN_FIRE) {}

    void reset() override;
    GameObject* getRandomFire();  // which is claimed from then on; none when all are
    void putOutFire();            // all that are claimed
    ObjectList burningFires() const;

    // While an extinguisher is being announced: where it flies, unless to the customer.
    std::optional<Cell> destination() const { return _destination; }

private:
    void incrementCustomerGoal(Customer&, GameObject&) override;
    void throwExtinguisher(const Customer&, const GameObject&);

    FixedList<ObjectId, MAX_CELLS> _fires;
    std::optional<Cell> _destination;
};

}  // namespace game
