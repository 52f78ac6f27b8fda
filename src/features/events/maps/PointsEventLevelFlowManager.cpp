#include "features/events/maps/PointsEventLevelFlowManager.h"

#include "features/events/EventClock.h"
#include "features/events/maps/MinimapPointsPopup.h"
#include "features/level/popups/before/Pregame.h"
#include "runtime/Runtime.h"
#include "services/bus/EventNotifications.h"
#include "services/bus/RewardNotifications.h"
#include "services/player/RoundRecord.h"
#include "services/worlds/LevelDictionary.h"
#include "ui/boardview/animation/AnimationManager.h"

namespace game {
namespace {

using namespace NotificationType;

int nextDifficultyOf(const EventDef& event) {
    const int place = int(event.progress().currentProgress);
    const rt::Value& weights = event.abTest["progression"][std::to_string(place)];
    if (!event.abTest["weightedProgression"].toBool() || !weights.isArray()) return place + 1;
    return PointsEventLevelFlowManager::getDifficultyFromWeights(1 + rt::runtime().random().below(99),
                                                                 weights);
}

void releaseTheLevel() {
    if (LevelDef* level = BootstrapConfig::getLevelDictionary().find(RoundRecord::current().level))
        level->source.clear();
}

}  // namespace

int PointsEventLevelFlowManager::getDifficultyFromWeights(double chance, const rt::Value& percents) {
    double total = 0;
    for (const rt::Value& entry : percents.elements()) {
        if (!entry.has("percent") || !entry.has("difficulty")) continue;
        total += entry["percent"].toDouble();
        if (chance < total) return entry["difficulty"].toInt();
    }
    return 0;
}

void PointsEventLevelFlowManager::showMapPopup() {
    const EventDef* event = mapEvent();
    if (!event || event->expired) return backToMap();
    if (!EventMapPopup::isUp()) rt::make<MinimapPointsPopup>(*event)->displayPopUp();
}

void PointsEventLevelFlowManager::startFlow() {
    mapEvent() ? markAsCurrent() : backToMap();
}

void PointsEventLevelFlowManager::playLevel(int, bool) {
    const EventDef* event = mapEvent();
    const auto level =
        event && !EventClock::isOver(*event) ? drawLevel(*event, nextDifficultyOf(*event)) : std::nullopt;
    if (!level) return backToMap();
    if (Pregame::isOnLevelScreen()) Singleton::animationManager().reset();
    _cancelling.cancel();
    _cancelling = on(bus(), MINIMAP_PLAYLEVELPOPUP_CLOSED, [this] { exitFlow(); });
    requestLevel(*level, {.cancelCallback = guarded([this] { exitFlow(); })}, _eventId);
}

void PointsEventLevelFlowManager::doubleDown() {
    if (const EventDef* event = mapEvent(); event && event->pointCollector)
        event->pointCollector->applyMultiplier();
    releaseTheLevel();
    Progress::edit(_eventId, [](Progress& progress) { ++progress.currentProgress; });
    playLevel();
}

void PointsEventLevelFlowManager::completeGoals(const EventDef& event, Progress& progress) const {
    for (const EventGoalDef& goal : event.getGoals())
        if (goal.amount <= progress.count) completeGoal(event, progress, goal);
}

void PointsEventLevelFlowManager::countWin() {
    const EventDef* event = mapEvent();
    if (!event) return;
    const std::vector<EventGoalDef>& goals = event->getGoals();
    Progress progress = event->progress();
    ++progress.currentProgress;
    progress.checkForHardClose = false;
    completeGoals(*event, progress);
    progress.completed |= progress.completedGoals.size() == goals.size();
    if (!goals.empty()) progress.count = std::min<double>(progress.count, goals.back().amount);
    progress.save();
}

void PointsEventLevelFlowManager::progressFlow() {
    releaseTheLevel();
    const EventDef* event = mapEvent();
    if (!event) return backToMap();
    countWin();
    const std::size_t done = event->progress().completedGoals.size();
    const std::string vignette = done == event->getGoals().size() ? event->endVignette
                                 : done == 2                      ? event->midVignette
                                                                  : "";
    EventPopup::afterVignette(vignette, guarded([this] { checkReward(); }));
}

bool PointsEventLevelFlowManager::checkReward() {
    const bool showsRewards = MinimapEventLevelFlowManager::checkReward();
    _showingRewards.cancel();
    if (showsRewards)
        _showingRewards = once(bus(), REWARD_ANIMATION_FINISHED, [this] { afterRewards(); });
    else
        afterRewards();
    return showsRewards;
}

void PointsEventLevelFlowManager::afterRewards() {
    Progress::of(_eventId).completed ? exitFlow() : showMapPopup();
}

void PointsEventLevelFlowManager::exitFlow() {
    _cancelling.cancel();
    MinimapEventLevelFlowManager::exitFlow();
}

}  // namespace game
