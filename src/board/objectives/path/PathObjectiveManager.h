#pragma once
#include "board/objectives/orders/OrderFulfillmentManager.h"

namespace game {

// A character walks a path, one step for every crystal that the player breaks; the goal is the path's end.
class PathObjectiveManager : public OrderFulfillmentManager {
public:
    explicit PathObjectiveManager(Board&);

    IAIMatchCalculator& aiMatchCalculator() override { return _pathCalculator; }
    double calculateGoalsRemainingRatio() override;
    Counts goalDetails() const override;

    int totalStepsTaken() const;
    int actualStepsTaken() const;  // without steps spent on hitting obstacles
    int pathLength() const;
    int pathTilesLeft() const;  // the hits needed to clear the path

private:
    void incrementCustomerGoal(Customer&, GameObject&) override;

    PathAIMatchCalculator _pathCalculator;
};

}  // namespace game
