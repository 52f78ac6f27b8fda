#pragma once
#include "features/events/maps/MinimapEventLevelFlowManager.h"

namespace game {

// Runs of levels from `levelBank`. After each win the player either saves the run's points, or risks them on
// a harder level. `currentProgress` is the position in the run.
class PointsEventLevelFlowManager : public MinimapEventLevelFlowManager {
public:
    using MinimapEventLevelFlowManager::MinimapEventLevelFlowManager;
    static int getDifficultyFromWeights(double chance, const rt::Value& percents);

    void showMapPopup() override;
    void startFlow() override;
    void playLevel(int ignored = -1, bool alsoIgnored = false) override;
    void doubleDown();
    void completeGoals(const EventDef&, Progress&) const override;  // the goals reached with the saved points
    void countWin() override;
    void progressFlow() override;
    void exitFlow() override;
    using MinimapEventLevelFlowManager::setLevelPLayed;

private:
    bool checkReward() override;
    void afterRewards();

    rt::Handle _cancelling, _showingRewards;
};

}  // namespace game
