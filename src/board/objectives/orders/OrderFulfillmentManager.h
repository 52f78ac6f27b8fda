#pragma once
#include "board/ai/OrderFulfillmentAIMatchCalculator.h"
#include "board/objectives/orders/CustomerSlots.h"
#include "board/session/IObjectiveManager.h"

namespace game {

// The rules of the modes in which customers order things: fruit, tiles, buried targets, treasure.
// OrderFulfillmentManager.cpp explains how they work together with the characters on screen.
class OrderFulfillmentManager : public IObjectiveManager {
public:
    static constexpr int DEFAULT_CUSTOMER_LIMIT = 3;
    static constexpr int NERVOUS_MOVES_THRESHOLD = 4;

    OrderFulfillmentManager(Board&, rt::Name mode);

    void init() override;
    void reset() override;
    Recollection remember() override;

    rt::Name mode() const { return _mode; }
    std::span<const Customer> customers() const { return _customerSlots.customers(); }
    void customerRemoved();  // a served customer has walked off the screen

    IAIMatchCalculator& aiMatchCalculator() override { return _aiMatchCalculator; }
    bool isBeaten() const override { return customersLeft() == 0; }
    void updateGoal(GameObject&) override;
    void onMatch(const MatchCombo&) override;
    void onKeepPlaying(int extraMoves) override;
    bool takesNow(const LevelRequirementDef&) const override;

    double calculateGoalsRemainingRatio() override;
    Counts requirementGoalsLeft() const override { return _requirementGoalsLeft; }

protected:
    virtual int getCustomerLimit() const { return DEFAULT_CUSTOMER_LIMIT; }
    virtual bool countsMoves() const { return _openingOver; }
    virtual void incrementCustomerGoal(Customer&, GameObject&);
    virtual void updateGoalValues(Customer&, GameObject&);
    virtual void makeAllActiveCustomersReact(rt::Name reaction) const;
    void onFinalizeMove() override;
    void onTimePassed(double seconds) override;

    Board& board() const { return _board; }
    int customersLeft() const;
    int countObstructions() const;  // the hits still needed to uncover the buried targets
    static bool canIncrementGoal(const LevelRequirementDef&, const GameObject&);
    void dispatchCollectGoal(const GameObject&, const Customer&) const;

    int _maxGoalsRemaining = 0;

private:
    void onRoundStart() override { activateNextCustomer(); }
    void onBoardSetupComplete() override { _openingOver = true; }
    void onReduceCompleteLowerPriority() override { onMoveComplete(); }
    void onGameStateChanged(GameState) override;

    void onMoveComplete();
    void activateNextCustomer();
    void releaseFanfareWhenDue();

    Board& _board;
    rt::Name _mode;
    CustomerSlots _customerSlots;
    OrderFulfillmentAIMatchCalculator _aiMatchCalculator;
    Counts _requirementGoalsLeft;
    int _customersRemoved = 0;
    double _secondsSinceWin = 0;
    bool _openingOver = false;
    bool _fanfareReleased = false;
};

}  // namespace game
