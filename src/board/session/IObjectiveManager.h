#pragma once
#include "board/session/SpecialObjectManager.h"

#include <map>
#include <string>

namespace game {

class GameObject;
struct LevelRequirementDef;
struct MatchCombo;

// What a match or a piece is worth for one goal.
class IAIMatchCalculator {
public:
    virtual double getScoreOfMatch(const LevelRequirementDef&, const MatchCombo&) = 0;

protected:
    ~IAIMatchCalculator() = default;
};

// The rules of one level mode.
class IObjectiveManager : public IResettable {
public:
    using Counts = std::map<std::string, int>;

    virtual IAIMatchCalculator& aiMatchCalculator() = 0;
    virtual bool isBeaten() const = 0;
    virtual void updateGoal(GameObject&) = 0;  // the piece is being hit
    virtual void onMatch(const MatchCombo&) {}
    virtual void onKeepPlaying(int /*extraMoves*/) {}
    virtual void onEndGameComplete() {}

    virtual bool canHint() const { return true; }
    virtual bool canScore() const { return true; }
    virtual bool skipMoveIncrement() const { return false; }  // the swap is not the player's

    virtual double calculateGoalsRemainingRatio() = 0;  // 0 at the start, 1 when all is done
    virtual Counts requirementGoalsLeft() const = 0;    // as of the last calculateGoalsRemainingRatio
    virtual Counts goalDetails() const { return {}; }   // what a mode without orders has left: "roundsLeft"
    virtual int goalProgress(const LevelRequirementDef&) const;  // for the round's report: its `current`
};

}  // namespace game
