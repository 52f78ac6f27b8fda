#pragma once
#include "board/match/MatchCombo.h"
#include "board/session/IObjectiveManager.h"
#include "data/Random.h"

namespace game {

// Scores a match or a piece for one goal. This is the part that all modes share: shapes that earn special
// pieces, what the special pieces on the board would hit, and the neighbours of a match. Hints use this class
// too, so nothing here may change the game.
class AbstractAIMatchCalculator : public IAIMatchCalculator {
public:
    enum class Neighbors { Ignore, Weigh };
    enum class Purpose { Move, Target };  // Target: to aim a rocket or a thrown piece

    explicit AbstractAIMatchCalculator(Board&, double powerUpCreationFactor = 1, double powerUpUseFactor = 1);
    virtual ~AbstractAIMatchCalculator() = default;

    double getScoreOfMatch(const LevelRequirementDef&, const MatchCombo&) override;
    double getScoreOfTarget(const LevelRequirementDef&, const GameObject&) final;
    virtual double getScoreOfObject(const LevelRequirementDef&, const GameObject*, Neighbors,
                                    Purpose = Purpose::Move) = 0;
    void clearWeightedObjects() { _weighedObjects.reset(); }

protected:
    using Goal = LevelRequirementDef;

    bool beginWeighing(const GameObject*, Purpose);  // false if the piece was weighed already
    bool targeted() const { return _purpose == Purpose::Target; }
    // The cell in which the match breaks the piece. For the moved piece, that is the cell that it moves to.
    Cell matchedCell(const GameObject& piece) const {
        return &piece == _movedPiece ? _landingCell : piece.cell();
    }
    rt::Random chanceAt(const GameObject&) const;  // gives a piece the same numbers until the next swap

    double getScore(const GameObject&) const;
    double getScoreForObjectLayers(const GameObject&) const;
    virtual double getScoreForComponents(const Goal&, const GameObject&, Neighbors);
    virtual double getScoreForNeighbor(const Goal&, const GameObject&, const GameObject& neighbor);
    double getScoreForRowBreaker(const Goal&, const GameObject* origin);
    double getScoreForColumnBreaker(const Goal&, const GameObject* origin);
    double getScoreForXBreaker(const Goal&, const GameObject* origin);
    double getScoreForBombBreaker(const Goal&, const GameObject* origin);

    Board& _board;
    const double _powerUpCreationFactor;
    const double _powerUpUseFactor;

private:
    using Reach = FixedList<Cell, 2 * MAX_COLUMNS>;

    double getScoreForCombination(const Goal&, const MatchCombo&);
    double getScoreForReach(const Goal&, const GameObject& origin, const Reach&);

    const GameObject* _movedPiece = nullptr;  // the moved piece of the match that is being weighed
    Cell _landingCell;
    Purpose _purpose = Purpose::Move;
    std::bitset<KEY_COUNT> _weighedObjects;
};

}  // namespace game
