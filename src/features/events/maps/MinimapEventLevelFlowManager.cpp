#include "features/events/maps/MinimapEventLevelFlowManager.h"

#include "data/MathUtil.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/EventRewardManager.h"
#include "features/events/maps/MinimapEventPopups.h"
#include "features/events/maps/trail/MiniMapDisplayPopup.h"
#include "runtime/Runtime.h"
#include "services/SessionFlagsVO.h"
#include "services/analytics/TrackingManager.h"
#include "services/bus/NextLevelDef.h"
#include "services/bus/RewardNotifications.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"
#include "services/worlds/UserUtil.h"
#include "ui/popups/FLPopUpManager.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

using namespace NotificationType;

constexpr std::size_t LEVELS_REMEMBERED = 5;
constexpr double SECONDS_A_TEAM_PRIZE = 4;

}  // namespace

// Closing the map ends the flow. But a player who cancels a retry, or whose level lasted longer than its
// event, goes home without seeing the map again. In these cases the flow ends here.
void MinimapEventLevelFlowManager::build() {
    Object::build();
    const auto onTheWayHome = [this] {
        const std::string& mark = Singleton::sessionFlags().minimapCurrentFlow;
        const bool isLeftOver =
            mark.empty() && Singleton::user().currentLevelId() > Singleton::user().maxLevel();
        if ((mark == _eventId || (isLeftOver && mapEvent() && mapEvent()->expired)) && !EventMapPopup::isUp())
            clearMarks();
    };
    on(bus(), EXIT_GAME, onTheWayHome);
    on(bus(), NEXT_LEVEL, onTheWayHome);
}

const EventDef* MinimapEventLevelFlowManager::mapEvent() const {
    const EventDef* event = Singleton::eventManager().getEvent(_eventId);
    return event && event->minimap ? event : nullptr;
}

// ---- opening the map ----

rt::Ref<BaseUIBuilderPopup> MinimapEventLevelFlowManager::makeMapPopup(const EventDef& event) const {
    return rt::make<MiniMapDisplayPopup>(event);
}

void MinimapEventLevelFlowManager::showMapPopup() {
    const EventDef* event = mapEvent();
    if (!event || event->expired) return backToMap();
    if (offerNextLap()) return;  // the game was closed after the last node, before the popup opened
    if (!EventMapPopup::isUp())
        MiniMapDisplayPopup::minimapTransition(*makeMapPopup(*event), MiniMapDisplayPopup::Clouds::Show);
}

// After the last node of a team event's trail, EventEndPopup resets the trail for another lap. Once the
// round's time is up, no level can be played there, and the result of the round resets the trail.
bool MinimapEventLevelFlowManager::offerNextLap() const {
    const EventDef* event = mapEvent();
    return event && event->tvt && event->minimap->isWalked(event->progress()) &&
           !(event->roundsModule && event->roundsModule->isTimeUp()) &&
           NamedPopups::display("EventEndPopup", {.eventId = _eventId});
}

void MinimapEventLevelFlowManager::startFlow() {
    if (!mapEvent()) return backToMap();
    if (!mapEvent()->progress().completed) markAsCurrent();
}

void MinimapEventLevelFlowManager::markAsCurrent() const {
    Singleton::sessionFlags().minimapCurrentFlow = _eventId;
    Singleton::sessionFlags().minimapJustShown = true;
}

// ---- playing ----

const EventGoalDef* MinimapEventLevelFlowManager::getCurrentGoalDef() const {
    const EventDef* event = mapEvent();
    const double node = event ? event->progress().currentProgress : -1;
    return node >= 0 && node < double(event->getGoals().size()) ? &event->getGoals()[std::size_t(node)]
                                                                : nullptr;
}

void MinimapEventLevelFlowManager::playLevel(int levelInd, bool replayFlow) {
    _replayFlow = replayFlow;
    if (levelInd > -1)
        Progress::edit(_eventId, [levelInd](Progress& progress) { progress.currentProgress = levelInd; });
    const EventGoalDef* goal = getCurrentGoalDef();
    goal ? requestLevel(goal->level, {.eventId = _eventId, .replay = replayFlow}) : backToMap();
}

// Several events share the same levels, so the level's `source` is set each time.
void MinimapEventLevelFlowManager::requestLevel(int levelId, RequestStartGameDef request,
                                                std::string_view source) {
    if (LevelDef* level = BootstrapConfig::getLevelDictionary().find(levelId)) level->source = source;
    UserUtil::standBefore(levelId);
    bus().send(REQUEST_START_GAME, request);
}

// Chooses a level that was not played lately, if possible one with this difficulty. If all of them were
// played lately, chooses the one that was played longest ago.
std::optional<int> MinimapEventLevelFlowManager::drawLevel(const EventDef& event, int difficulty) {
    const std::vector<int> played = event.progress().playedLevels;
    std::vector<int> fresh, fitting;
    for (const int id : event.minimap->levelBank) {
        const LevelDef* level = BootstrapConfig::getLevelDictionary().find(id);
        if (!level || std::ranges::count(played, id) > 0) continue;
        fresh.push_back(id);
        if (level->difficulty == difficulty) fitting.push_back(id);
    }
    if (fresh.empty() && !played.empty()) return played.front();
    return rt::MathUtil::randomSelect(rt::runtime().random(), fitting.empty() ? fresh : fitting);
}

void MinimapEventLevelFlowManager::remember(Progress& progress, int levelId) {
    std::vector<int>& played = progress.playedLevels;
    if (played.empty() || played.back() != levelId) played.push_back(levelId);
    if (played.size() > LEVELS_REMEMBERED) played.erase(played.begin());
}

void MinimapEventLevelFlowManager::setLevelPLayed(int levelId) const {
    Progress::edit(_eventId, [levelId](Progress& progress) { remember(progress, levelId); });
}

// ---- after a win ----

void MinimapEventLevelFlowManager::completeGoal(const EventDef& event, Progress& progress,
                                                const EventGoalDef& goal) {
    if (progress.hasCompleted(goal.id)) return;
    progress.complete(goal.id);
    EventRewardManager::note(event, progress);
    Singleton::trackingManager().eventGoalCompleted(event, goal.id);
}

void MinimapEventLevelFlowManager::completeGoals(const EventDef& event, Progress& progress) const {
    if (const EventGoalDef* goal = getCurrentGoalDef()) completeGoal(event, progress, *goal);
}

void MinimapEventLevelFlowManager::countWin() {
    if (!getCurrentGoalDef()) return;
    const EventDef& event = *mapEvent();
    Progress progress = event.progress();
    completeGoals(event, progress);
    if (++progress.currentProgress < progress.previousProgress) progress.previousProgress = 0;
    progress.checkForHardClose = false;
    if (progress.completedGoals.size() == event.getGoals().size() && event.minimap->replayableNodes.empty() &&
        !event.tvt)
        progress.completed = true;
    progress.save();
}

void MinimapEventLevelFlowManager::progressFlow() {
    if (!getCurrentGoalDef()) return backToMap();
    countWin();
    const EventDef& event = *mapEvent();
    const int done = int(event.progress().completedGoals.size()), all = int(event.getGoals().size());
    const int pass = event.minimap->rerunLevel;

    showNextView(event);
    queueNotices(event);
    const std::string vignette = done == all || (pass > 0 && done == pass)           ? event.endVignette
                                 : done == all / 2 || (pass > 0 && done == pass / 2) ? event.midVignette
                                                                                     : "";
    EventPopup::afterVignette(vignette, guarded([this] { checkRerun(); }));
}

void MinimapEventLevelFlowManager::showNextView(const EventDef& event) const {
    const bool roundRuns = event.kind().isForTeams() && !Singleton::eventManager().hasRoundEnded(event);
    if (roundRuns &&
        NamedPopups::display("EventTvTLearderboardPopup", {.eventId = _eventId, .subject = "fromWin"}))
        return;
    makeMapPopup(event)->displayPopUp();
}

void MinimapEventLevelFlowManager::queueNotices(const EventDef& event) const {
    const Progress progress = event.progress();
    const int done = int(progress.completedGoals.size());
    if (event.fakePvp && event.fakePvp->showPvpLevel > -1 && event.fakePvp->showPvpLevel <= done)
        NamedPopups::queue(event.getClass("leaderboard"), {.eventId = _eventId});

    const EventMiniMapDef& map = *event.minimap;
    if (map.hardLevels.empty() || map.hardLevelsLevel != done || progress.shownHardLevels) return;
    rt::make<EventHardLevelsPopup>(event)->pushToQueue(
        [id = _eventId] { Progress::edit(id, [](Progress& saved) { saved.shownHardLevels = true; }); });
}

void MinimapEventLevelFlowManager::checkRerun() {
    const EventDef* event = mapEvent();
    if (!event) return;
    if (event->minimap->rerunLevel > 0 && event->progress().currentProgress == event->minimap->rerunLevel)
        rt::make<EventRerunPopup>(*event, guarded([this] { checkReward(); }))->displayPopUp();
    else
        checkReward();
}

bool MinimapEventLevelFlowManager::checkReward() {
    const EventDef* event = mapEvent();
    if (!event || std::ranges::none_of(Singleton::eventManager().getEventsWithUnclaimedRewards(),
                                       [event](const EventDef& owing) { return owing.type == event->type; }))
        return false;
    Singleton::eventRewardManager().showReward(
        *event, event->tvt ? SECONDS_A_TEAM_PRIZE : EventRewardManager::SECONDS_AN_EFFECT, this);
    return true;
}

// ---- leaving ----

void MinimapEventLevelFlowManager::addMiniMapEventListener() {
    _endAfterRewards.cancel();
    _endAfterRewards = once(bus(), REWARD_ANIMATION_FINISHED, [this] {
        FLPopUpManager::closeAllPopUps();
        exitFlow();
    });
}

void MinimapEventLevelFlowManager::exitFlow() {
    _replayFlow = false;
    const EventDef* event = Singleton::eventManager().getEvent(_eventId);
    if (event && event->tvt && event->progress().tvtEndOfLevel) return;
    _endAfterRewards.cancel();  // otherwise, the next rewards of any event would also send the player home
    backToMap();
}

void MinimapEventLevelFlowManager::backToMap() {
    clearMarks();
    bus().send(EXIT_GAME);
    bus().send(BACK_TO_MAP);
}

void MinimapEventLevelFlowManager::clearMarks() {
    Singleton::sessionFlags().minimapCurrentFlow.clear();
    UserUtil::standBefore(Singleton::user().unlockedLevelId());
}

}  // namespace game
