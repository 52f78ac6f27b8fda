// A contest for the stalls of a market, in rounds
//
// Each stall is a node with a level and an owner: the player, the rival or nobody. Winning the level takes
// the node; the rival (TerritoryEnemyManager) takes nodes at regular intervals. The goals of a round count
// the levels won in it, minus the nodes that the rival took from the player. At the end of a round, all nodes
// lose their owners.
//
// This module has the settings and the rules. The nodes are saved in the player's record, by their index. The
// rival and the round's countdown exist until the program ends, even if the configuration changes.
#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

class TerritoryEnemyManager;
class TextFieldTimerUtil;

struct EventTerritoryDef : EventModule {
    static constexpr int OWNER_RIVAL = 0, OWNER_YOU = 1, OWNER_NOBODY = 2;

    int levelByMap = 0;  // number of nodes
    std::string imageOwnerNobody, imageOwnerYou, imageOwnerRival;
    rt::Value difficultyCurve;  // [{progress, difficulty}], the highest progress first; the entry with
                                // the progress "special" is for the rival's levels
    double offlineCaptureTime = 0, onlineCaptureTime = 0, stunDuration = 0,
           roundDuration = 0;  // milliseconds
    int maxControlPercentage = 0;
    std::string enemyTruckSelection;                            // "random" or "weight"
    mutable std::vector<std::vector<EventGoalDef>> roundGoals;  // the last list is used for all later rounds

    void init(const EventDef&) const;  // call it after loading the event's levels
    void onRoundEnd(const EventDef&) const;
    static TerritoryEnemyManager* enemyManager(const EventDef&);  // null before `init`
    static TextFieldTimerUtil* timerUtil(const EventDef&);        // the round's countdown; null before `init`

    int roundId(const EventDef&, double time) const;  // from 1; a round includes its last moment
    double roundEndTime(const EventDef&, double time) const;
    const std::vector<EventGoalDef>& parsedGoals(const EventDef&) const;  // the goals of the current round
    bool roundCompleted(const EventDef&) const;

    int getDifficultyByProgress(double count) const;
    // If no level has this difficulty, returns the levels with the nearest difficulty.
    static std::vector<int> getLevelsByDifficulty(const EventDef&, int difficulty);
    void setLevelNodes(const EventDef&, Progress&) const;  // changes only nodes without an owner
    std::optional<int> getLevelForEnemy(const EventDef&, const Progress&) const;
    static int countOwnedBy(const Progress&, int owner);

    bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const override;

    static const rt::FieldList& fields();

private:
    double lengthOfARound(const EventDef&) const;

    mutable std::map<std::size_t, std::string> _cacheMasks;  // by index in `roundGoals`
};

}  // namespace game
