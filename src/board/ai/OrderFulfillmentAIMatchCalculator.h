#pragma once
#include "board/ai/AbstractAIMatchCalculator.h"

namespace game {

// A piece is worth more if the customers order it, or what lies under it, or what stands beside it.
class OrderFulfillmentAIMatchCalculator : public AbstractAIMatchCalculator {
public:
    using AbstractAIMatchCalculator::AbstractAIMatchCalculator;

    double getScoreOfMatch(const Goal&, const MatchCombo&) override;
    double getScoreOfObject(const Goal&, const GameObject*, Neighbors, Purpose = Purpose::Move) override;

protected:
    double getScoreForComponents(const Goal&, const GameObject&, Neighbors) override;
    double getScoreForNeighbor(const Goal&, const GameObject&, const GameObject& neighbor) override;

private:
    double getScoreForColorCombination(const Goal&, const MatchCombo&) const;
    double getScoreForMatchedObject(const Goal&, const GameObject&) const;
    double getScoreForBoardLayers(const Goal&, const GameObject&) const;
    double getScoreForNeighbors(const Goal&, const GameObject&);
};

// On a river ride, a piece that moves the character forward is worth more.
class PathAIMatchCalculator : public OrderFulfillmentAIMatchCalculator {
public:
    using OrderFulfillmentAIMatchCalculator::OrderFulfillmentAIMatchCalculator;

    double getScoreOfObject(const Goal&, const GameObject*, Neighbors, Purpose = Purpose::Move) override;
};

}  // namespace game
