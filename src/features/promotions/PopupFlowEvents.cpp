// STAND-IN
// No live event and no heist has a popup to show. A heist that is on uses up its place in the walk.
#include "features/heist/HeistManager.h"
#include "features/promotions/PopupFlowManager.h"

namespace game {

bool PopupFlowManager::heistPopup() {
    return Singleton::heistManager().isHeistActive();
}

// clang-format off
bool PopupFlowManager::heistSpecialPopups() { return false; }
bool PopupFlowManager::eventIntroPopup(const EventDef&) { return false; }
void PopupFlowManager::eventPlayPopup(const EventDef&) {}
bool PopupFlowManager::preTransitionEventPopup() { return false; }
bool PopupFlowManager::timesUpPopup() { return false; }
bool PopupFlowManager::pendingRewardsVisual() { return false; }
bool PopupFlowManager::preEventsFTUE() { return false; }
bool PopupFlowManager::eventSpecialFlow() { return false; }
bool PopupFlowManager::enoughEventKeysPopup() { return false; }
void PopupFlowManager::checkWeekendLeagueRewards() {}
// clang-format on

}  // namespace game
