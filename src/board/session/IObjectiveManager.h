#pragma once
#include "board/definitions/LevelRequirementDef.h"
#include "board/session/SpecialObjectManager.h"
#include "board/stage/BoardListener.h"

#include <map>
#include <string>

namespace game {

class GameObject;
struct MatchCombo;

// What a match or a piece is worth for one goal.
class IAIMatchCalculator {
public:
    virtual double getScoreOfMatch(const LevelRequirementDef&, const MatchCombo&) = 0;
    virtual double getScoreOfTarget(const LevelRequirementDef&, const GameObject&) = 0;  // for a rocket

protected:
    ~IAIMatchCalculator() = default;
};

// The rules of one level mode. From init to reset it listens to the game: onMatch, onKeepPlaying and so on.
class IObjectiveManager : public IResettable, public BoardListener {
public:
    using Counts = std::map<std::string, int>;

    virtual IAIMatchCalculator& aiMatchCalculator() = 0;
    virtual bool isBeaten() const = 0;
    virtual void updateGoal(GameObject&) = 0;  // the piece is being hit
    virtual void onEndGameComplete() {}
    virtual void onLevelEnd() {}
    virtual bool applyModeSpecificBooster(rt::Name) { return false; }  // true: the mode has applied it

    virtual bool settingsEnabled() const { return true; }
    virtual bool canHint() const { return true; }
    virtual bool canScore() const { return true; }
    virtual bool skipMoveIncrement() const { return false; }  // true: the swap is not the player's

    virtual bool takesNow(const LevelRequirementDef& goal) const { return !goal.isComplete(); }

    virtual double calculateGoalsRemainingRatio() = 0;  // the share that is done, despite the name
    virtual Counts requirementGoalsLeft() const = 0;    // as of the last calculateGoalsRemainingRatio
    virtual Counts goalDetails() const { return {}; }   // what else the mode counts, such as "roundsLeft"

    // How much of the goal is done, for the round's report.
    virtual int goalProgress(const LevelRequirementDef& goal) const { return goal.current; }
};

}  // namespace game
