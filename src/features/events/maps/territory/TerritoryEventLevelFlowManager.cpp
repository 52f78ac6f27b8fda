#include "features/events/maps/territory/TerritoryEventLevelFlowManager.h"

#include "features/events/EventClock.h"
#include "features/events/maps/territory/MinimapTerritoryPopup.h"
#include "services/SessionFlagsVO.h"

namespace game {
namespace {

bool isThePlayers(const rt::Value& node) {
    using Flow = TerritoryEventLevelFlowManager;
    const int state = node.toInt();
    return state == Flow::USER_CLAIMED || state == Flow::PREV_UNCLAIMED || state == Flow::PREV_AI_CLAIMED;
}

}  // namespace

int TerritoryEventLevelFlowManager::getNodeCount(const Progress& progress) {
    return int(std::ranges::count_if(progress.territoryNodes, isThePlayers));
}

int TerritoryEventLevelFlowManager::difficultyOf(const EventDef& event, int node) {
    constexpr int OF_THE_MARKED_NODE = 5;
    const Progress progress = event.progress();
    if (node == progress.eventModPosition) return OF_THE_MARKED_NODE;
    const double share = getNodeCount(progress) / std::max(double(progress.territoryNodes.size()), 1.0);
    const std::vector<double>& steps = event.minimap->difficultyPercentages;
    const auto above = std::ranges::find_if(steps, [share](double step) { return step > share; });
    return above == steps.end() ? 0 : int(above - steps.begin());
}

double TerritoryEventLevelFlowManager::capturePeriodOf(const EventDef& event) {
    const std::vector<double>& times = event.minimap->territoryTimes;
    return !times.empty() && times.front() > 0 ? times.front()
                                               : std::max(event.endTime - event.startTime, 1000.0);
}

rt::Ref<BaseUIBuilderPopup> TerritoryEventLevelFlowManager::makeMapPopup(const EventDef& event) const {
    return rt::make<MinimapTerritoryPopup>(event);
}

void TerritoryEventLevelFlowManager::startFlow() {
    const EventDef* event = mapEvent();
    if (!event) return backToMap();
    Progress progress = event->progress();
    if (progress.completed) return;
    if (progress.territoryTime == 0) {
        progress.territoryTime = EventClock::now() + capturePeriodOf(*event);
        progress.save();
    }
    markAsCurrent();
    Singleton::sessionFlags().noLevelEventTracking = true;
}

void TerritoryEventLevelFlowManager::playLevel(int levelInd, bool replayFlow) {
    _replayFlow = replayFlow;
    const EventDef* event = mapEvent();
    if (!event) return;
    const int node = levelInd > -1 ? levelInd : int(event->progress().currentProgress);
    const std::optional<int> level = drawLevel(*event, difficultyOf(*event, node));
    if (!level) return backToMap();
    Progress::edit(_eventId, [node](Progress& progress) { progress.currentProgress = node; });
    requestLevel(*level, {.replay = replayFlow});
}

int TerritoryEventLevelFlowManager::nodeCountAfterAWin(const Progress& progress) {
    const auto played = std::size_t(progress.currentProgress);
    const bool isNew =
        played < progress.territoryNodes.size() && !isThePlayers(progress.territoryNodes[played]);
    return getNodeCount(progress) + isNew;
}

// Counts the node that this win takes, because `countWin` only marks it later.
void TerritoryEventLevelFlowManager::completeGoals(const EventDef& event, Progress& progress) const {
    const int count = nodeCountAfterAWin(progress);
    for (const EventGoalDef& goal : event.getGoals())
        if (goal.amount <= count) completeGoal(event, progress, goal);
}

void TerritoryEventLevelFlowManager::countWin() {
    const EventDef* event = mapEvent();
    if (!event) return;
    Progress progress = event->progress();
    completeGoals(*event, progress);
    progress.checkForHardClose = false;
    const int played = int(progress.currentProgress);
    if (progress.territoryStatus != RIVAL_STUNNED) progress.territoryStatus = NODE_WON;
    if (const std::vector<double>& times = event->minimap->territoryTimes;
        played == progress.eventModPosition) {
        progress.territoryStatus = RIVAL_STUNNED;
        progress.territoryTime = EventClock::now() + (times.size() > 1 ? times[1] : 0);
    }
    if (played >= 0 && played < std::ssize(progress.territoryNodes)) {
        rt::Value& node = progress.territoryNodes[std::size_t(played)];
        node = int(node.toInt() == UNCLAIMED ? PREV_UNCLAIMED : PREV_AI_CLAIMED);
    }
    progress.completed |= progress.completedGoals.size() == event->getGoals().size();
    progress.save();
}

void TerritoryEventLevelFlowManager::progressFlow() {
    const EventDef* event = mapEvent();
    if (!event) return;
    countWin();
    const std::size_t done = event->progress().completedGoals.size(), all = event->getGoals().size();
    makeMapPopup(*event)->displayPopUp();
    EventPopup::afterVignette(done == all       ? event->endVignette
                              : done == all / 2 ? event->midVignette
                                                : "",
                              guarded([this] { checkReward(); }));
}

}  // namespace game
