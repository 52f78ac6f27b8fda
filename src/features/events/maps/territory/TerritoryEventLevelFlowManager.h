#pragma once
#include "features/events/maps/MinimapEventLevelFlowManager.h"

namespace game {

// A map whose nodes a rival contests, and whose levels are drawn from the bank as they are played. Goals
// count the nodes that the player holds. The rival lives in MinimapTerritoryPopup.
class TerritoryEventLevelFlowManager : public MinimapEventLevelFlowManager {
public:
    // Of `territoryNodes`. The last two are the player's, and still to be shown as such.
    enum NodeState { UNCLAIMED, USER_CLAIMED, AI_CLAIMED, PREV_UNCLAIMED, PREV_AI_CLAIMED };
    enum Status { RIVAL_ACTIVE, RIVAL_STUNNED, NODE_WON, NODE_LOST };  // of `territoryStatus`

    using MinimapEventLevelFlowManager::MinimapEventLevelFlowManager;
    static int getNodeCount(const UserEventProgressVO&);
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
