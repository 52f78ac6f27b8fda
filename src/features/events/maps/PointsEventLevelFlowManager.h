#pragma once
#include "features/events/maps/MinimapEventLevelFlowManager.h"

namespace game {

// Runs of levels from a bank. After each win the player banks the run's points, or stakes them on a harder
// level. `currentProgress` is the place within the run.
class PointsEventLevelFlowManager : public MinimapEventLevelFlowManager {
public:
    using MinimapEventLevelFlowManager::MinimapEventLevelFlowManager;
    static int getDifficultyFromWeights(double chance, const rt::Value& percents);

    void showMapPopup() override;
    void startFlow() override;
    void playLevel(int ignored = -1, bool alsoIgnored = false) override;
    void doubleDown();
    void completeGoals(const EventDef&, Progress&) const override;  // the goals reached by the banked points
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
