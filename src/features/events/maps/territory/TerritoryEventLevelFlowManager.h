#pragma once
#include "features/events/maps/MinimapEventLevelFlowManager.h"

namespace game {

// A map with a rival. Its levels are chosen when they are played, and its goals count the player's nodes. The
// rival's rules are in MinimapTerritoryPopup.
class TerritoryEventLevelFlowManager : public MinimapEventLevelFlowManager {
public:
    // Values of `territoryNodes`. The last two belong to the player, but the map has not shown that yet.
    enum NodeState { UNCLAIMED, USER_CLAIMED, AI_CLAIMED, PREV_UNCLAIMED, PREV_AI_CLAIMED };
    enum Status { RIVAL_ACTIVE, RIVAL_STUNNED, NODE_WON, NODE_LOST };  // values of `territoryStatus`

    using MinimapEventLevelFlowManager::MinimapEventLevelFlowManager;
    static int getNodeCount(const UserEventProgressVO&);
    static int nodeCountAfterAWin(const UserEventProgressVO&);  // if the player wins the chosen node
    static int difficultyOf(const EventDef&, int node);
    static double capturePeriodOf(const EventDef&);  // milliseconds

    void startFlow() override;
    void playLevel(int levelInd = -1, bool replayFlow = false) override;
    void completeGoals(const EventDef&, Progress&) const override;
    void countWin() override;
    void progressFlow() override;
    using MinimapEventLevelFlowManager::setLevelPLayed;

private:
    rt::Ref<BaseUIBuilderPopup> makeMapPopup(const EventDef&) const override;
};

}  // namespace game
