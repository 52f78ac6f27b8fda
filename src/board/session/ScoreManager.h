#pragma once
#include "board/session/SpecialObjectManager.h"
#include "board/stage/BoardListener.h"

namespace game {

class Board;

// Keeps the score. The points for a match and its pieces are multiplied by the number of matches that the
// move has made so far.
class ScoreManager : private BoardListener {
public:
    explicit ScoreManager(Board&);

    void reset();
    void scoreExplosion(const GameObject&);

    int score() const { return _score; }
    void setScore(int score) { _score = score; }
    Recollection remember();

private:
    void onMatch(const MatchCombo&) override;
    void onCustomerCompleted(int movesToComplete, const LevelRequirementDef&) override;
    void onAddedExtraMovePoints(int points) override { add(points); }
    void onFinalizeMove() override { _multiplier = 0; }
    void add(std::int64_t points);

    Board& _board;
    int _score = 0;
    int _multiplier = 0;
    int _customerScore = 0;  // the part of the score that customers have given
};

}  // namespace game
