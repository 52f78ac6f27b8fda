// A war for the stalls of a market, in rounds
//
// Each node carries a level and belongs to the player, to the rival or to nobody. Winning its level takes a
// node; the rival (TerritoryEnemyManager) takes them by the clock. A round's goals count the levels won in
// it, and its end gives all nodes back to nobody.
//
// The module holds the settings and the rules, and the player's record the nodes, which are known by their
// index. The rival and the round's countdown belong to the run, and outlast a changed configuration.
#pragma once
#include "features/events/modules/EventModule.h"

namespace game {

class TerritoryEnemyManager;
class TextFieldTimerUtil;

struct EventTerritoryDef : EventModule {
    static constexpr int OWNER_RIVAL = 0, OWNER_YOU = 1, OWNER_NOBODY = 2;

    int levelByMap = 0;  // how many nodes
    std::string imageOwnerNobody, imageOwnerYou, imageOwnerRival;
    rt::Value difficultyCurve;  // [{progress, difficulty}], the highest first; the progress "special" is the
                                // rival's
    double offlineCaptureTime = 0, onlineCaptureTime = 0, stunDuration = 0,
           roundDuration = 0;  // milliseconds
    int maxControlPercentage = 0;
    std::string enemyTruckSelection;                            // "random" or "weight"
    mutable std::vector<std::vector<EventGoalDef>> roundGoals;  // the last list serves all later rounds

    void init(const EventDef&) const;  // call once its levels are loaded
    void onRoundEnd(const EventDef&) const;
    static TerritoryEnemyManager* enemyManager(const EventDef&);  // none before `init`
    static TextFieldTimerUtil* timerUtil(const EventDef&);  // to the end of the round; none before `init`

    int roundId(const EventDef&, double time) const;  // from 1; a round includes its last moment
    double roundEndTime(const EventDef&, double time) const;
    const std::vector<EventGoalDef>& parsedGoals(const EventDef&) const;  // the goals of the present round
    bool roundCompleted(const EventDef&) const;

    int getDifficultyByProgress(double count) const;
    static std::vector<int> getLevelsByDifficulty(const EventDef&, int difficulty);  // else of the nearest
    void setLevelNodes(const EventDef&, Progress&) const;  // only for nodes without an owner
    std::optional<int> getLevelForEnemy(const EventDef&, const Progress&) const;
    static int countOwnedBy(const Progress&, int owner);

    bool onLevelWin(const EventDef&, Progress&, const PlayedLevel&) const override;

    static const rt::FieldList& fields();

private:
    double lengthOfARound(const EventDef&) const;

    mutable std::map<std::size_t, std::string> _cacheMasks;  // by list
};

}  // namespace game
