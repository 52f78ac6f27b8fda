// What a won, lost or interrupted level changes in an event.
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/EventUtils.h"
#include "features/events/contests/Contests.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/NotificationRecords.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"

namespace game {
namespace {

using Progress = UserEventProgressVO;
using Hook = bool (EventModule::*)(const EventDef&, Progress&, const PlayedLevel&) const;

bool account(const EventDef& event, Hook hook, int levelId, std::string_view flow) {
    const PlayedLevel level{levelId, flow, Singleton::user().unlockedLevelId()};
    if (!event.isLevelValid(level)) return false;
    Progress progress = event.progress();
    bool changed = false;
    for (const EventModule* module : event.modules()) changed |= (module->*hook)(event, progress, level);
    changed |= EventRewardManager::note(event, progress);
    if (changed) progress.save();
    return changed;
}

void reportScore(const EventDef& event) {
    if (event.versus() || event.fakePvp) Contests::instance().updateScore(event);
    if (!event.leaderboard) return;
    event.leaderboard->hasEnded ? Contests::instance().getRewards(event)
                                : Contests::instance().updateUser(event);
}

// ---- after the game was closed ----

void settleTeamMap(const EventDef& event) {
    Progress progress = event.progress();
    const std::vector<EventGoalDef>& goals = event.getGoals();
    const bool movesOn = std::exchange(progress.checkForHardClose, false) && progress.currentProgress >= 0 &&
                         progress.currentProgress < double(goals.size());
    if (movesOn) progress.complete(goals[std::size_t(progress.currentProgress++)].id);
    progress.save();
    if (movesOn) Singleton::eventRewardManager().settle(event);
}

void loseInterruptedLevel(const EventDef& event, int levelId) {
    BootstrapConfig::getLevelDictionary().load(levelId);
    std::string& flow = Singleton::sessionFlags().minimapCurrentFlow;
    flow = event.id;
    event.onLevelFail(levelId, event.id);
    flow.clear();
    Progress::edit(event.id, [](Progress& progress) { progress.levelIdPlayed = -1; });
}

}  // namespace

bool EventDef::canShowMapBadge() const {
    if (expired) return false;
    const Progress made = progress();
    if (Singleton::eventManager().isEventComplete(*this)) return !made.shownCompleted;
    return std::ranges::any_of(
        modules(), [&](const EventModule* module) { return module->shouldDisplayBadge(*this, made); });
}

bool EventDef::isLevelValid(int levelId, std::string_view currentFlow) const {
    return isLevelValid({levelId, currentFlow, Singleton::user().unlockedLevelId()});
}

bool EventDef::isLevelValid(const PlayedLevel& level) const {
    const Progress made = progress();
    const auto accepts = [&](const EventModule* module) { return module->isLevelValid(*this, made, level); };
    return std::ranges::all_of(modules(), accepts) && minLevel <= level.frontier &&
           EventUtils(*this).isLevelIdValid(level.id, level.frontier);
}

bool EventDef::onLevelWin(int levelId, std::string_view currentFlow) const {
    if (!account(*this, &EventModule::onLevelWin, levelId, currentFlow)) return false;
    if (DTE) bus().send(NotificationType::DTE_LEVEL_WON, {.event = id, .levelId = levelId});
    reportScore(*this);
    return true;
}

bool EventDef::onWinGrown(int levelId, std::string_view currentFlow) const {
    if (!account(*this, &EventModule::onWinGrown, levelId, currentFlow)) return false;
    reportScore(*this);
    return true;
}

bool EventDef::onLevelFail(int levelId, std::string_view currentFlow) const {
    if (!account(*this, &EventModule::onLevelFail, levelId, currentFlow)) return false;
    reportScore(*this);
    return true;
}

void EventDef::settleMap() const {
    if (minimap && !tvt && progress().checkForHardClose)
        Singleton::eventManager().mapFlowOf(*this).countWin();
    Singleton::eventRewardManager().settle(*this);
}

void EventDef::bankPot() const {
    Progress made = progress();
    if (!pointCollector || !pointCollector->bankPot(made)) return;
    EventRewardManager::note(*this, made);
    made.save();
}

void EventDef::checkForHardClose() const {
    Progress::edit(id, [this](Progress& made) {
        made.oldLevelPlayed = false;
        if (pointCollector) pointCollector->restorePot(*this, made);
    });
    const Progress found = progress();
    if (minimap && !tvt) settleMap();
    if (kind().road == EventKind::Run)  // the next run begins at its first level
        Progress::edit(id, [](Progress& made) { made.currentProgress = 0; });
    if (tvt) settleTeamMap(*this);
    if (found.levelIdPlayed != -1) loseInterruptedLevel(*this, found.levelIdPlayed);
}

}  // namespace game
