#pragma once
#include "board/ai/AbstractAIMatchCalculator.h"

namespace game {

class BossBattleManager;

// Values the tiles that a match would win from the boss. Combinations score more, the more cells they hit.
class BossBattleAIMatchCalculator : public AbstractAIMatchCalculator {
public:
    BossBattleAIMatchCalculator(Board& board, const BossBattleManager& duel, double aggression,
                                double powerUpCreationFactor = 1, double powerUpUseFactor = 1)
        : AbstractAIMatchCalculator(board, powerUpCreationFactor, powerUpUseFactor), _duel(duel),
          _aggression(aggression) {}

    double getScoreOfMatch(const Goal&, const MatchCombo&) override;
    double getScoreOfObject(const Goal&, const GameObject*, Neighbors, Purpose = Purpose::Move) override;

private:
    double getScoreForTile(const GameObject&) const;
    int getReachOfCombination(const MatchCombo&) const;

    const BossBattleManager& _duel;
    double _aggression;
};

}  // namespace game
