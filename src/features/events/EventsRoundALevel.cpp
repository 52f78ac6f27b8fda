// The functions of EventManager for a level and its popups.
#include "features/events/EventClock.h"
#include "features/events/EventKind.h"
#include "features/events/EventManager.h"
#include "features/events/endless/EocFlowManager.h"
#include "features/events/maps/MinimapEventLevelFlowManager.h"
#include "services/SessionFlagsVO.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/player/User.h"
#include "ui/popups/NamedPopups.h"

namespace game {
namespace {

using namespace EventTypes;
using Progress = UserEventProgressVO;

std::optional<EventPopupDef> popupOf(const EventDef& event, std::string_view popupName) {
    return event.enabled && !Singleton::eventManager().isEventComplete(event) ? event.getPopup(popupName)
                                                                              : std::nullopt;
}

bool tellAll(bool (EventDef::*hook)(int, std::string_view) const, int levelId, std::string_view flow) {
    bool changed = false;
    for (const EventDef& event : Singleton::eventManager().getActiveEvents())
        changed |= (event.*hook)(levelId, flow);
    return changed;
}

}  // namespace

// ---- called during a level ----

std::optional<int> EventManager::keysForALevel(Text mapFlow) {
    const EventDef* event = getActiveEventById(mapFlow);
    if (!event || !event->isPaidWithKeys()) return {};
    const EventGoalDef* node = minimapEventLevelFlowManager(*event).getCurrentGoalDef();
    return node ? node->currencyAmount : 0;
}

void EventManager::setLastLevelWon(const LevelDef& level, Text flow, bool won) {
    const EventDef* event = getActiveEventById(flow);
    if (!event) event = getValidActiveEventForLevel(level, Singleton::user().unlockedLevelId());
    if (event) Progress::edit(event->id, [won](Progress& progress) { progress.lastLevelWon = won; });
}

void EventManager::setLevelIdPlayed(int levelId, Text flow) {
    for (const EventDef& event : getActiveEvents())
        if (event.isLevelValid(levelId, flow))
            Progress::edit(event.id, [levelId](Progress& progress) { progress.levelIdPlayed = levelId; });
}

void EventManager::clearLevelIdPlayed() {
    for (const Event& event : _events)
        if (event->progress().levelIdPlayed != -1)
            Progress::edit(event->id, [](Progress& progress) { progress.levelIdPlayed = -1; });
}

bool EventManager::onLevelWin(int levelId, Text flow) {
    return tellAll(&EventDef::onLevelWin, levelId, flow);
}

bool EventManager::onWinGrown(int levelId, Text flow) {
    return tellAll(&EventDef::onWinGrown, levelId, flow);
}

bool EventManager::onLevelFail(int levelId, Text flow) {
    return tellAll(&EventDef::onLevelFail, levelId, flow);
}

// ---- for the popups around a level ----

std::optional<std::string> EventManager::layoutFor(Text popupName, int levelId, bool hardLevel) const {
    if (!Singleton::sessionFlags().minimapCurrentFlow.empty()) {
        const EventDef* flow = flowEvent();
        const auto popup = flow ? popupOf(*flow, popupName) : std::nullopt;
        if (!popup) return {};
        const bool atHardNode =
            flow->minimap && !flow->minimap->hardLevels.empty() && flow->isHardNode(levelId);
        return atHardNode ? popup->hard_event_layout : popup->layout;
    }
    for (const EventDef& event : getActiveEvents()) {
        const auto popup = popupOf(event, popupName);
        if (!popup) continue;
        if (popupName.starts_with("leaderboard")) return popup->layout;
        if (popupName == "failed" && event.progress().count == 0) return {};
        if (hardLevel && !popup->hard_layout.empty()) return popup->hard_layout;
        if (!popup->nonevent_layout.empty()) return popup->nonevent_layout;
    }
    return {};
}

bool EventManager::returnToFlowMap() {
    const EventDef* flow = flowEvent();
    const EventKind::Road road = flow ? flow->kind().road : EventKind::MainMap;
    if (road != EventKind::Trail && road != EventKind::Run) return false;
    mapFlowOf(*flow).showMapPopup();
    const int versusFrom = road == EventKind::Trail && flow->fakePvp ? flow->fakePvp->showPvpLevel : -1;
    if (versusFrom > -1 && versusFrom <= std::ssize(flow->progress().completedGoals))
        NamedPopups::queue("EventLeaderboardPopup", {.eventId = flow->id});
    return true;
}

std::optional<int> EventManager::weekendLeagueStep(int levelId) const {
    const EventDef* league = getActiveEvent(EVENT_TYPE_PLAYER_VS_PLAYER, EVENT_SUBTYPE_WEEKEND_LEAGUE);
    if (!league || !league->collection || !league->getQuestObject().isObject()) return {};
    const UserEventProgressVO progress = league->progress();
    const bool disqualified =
        league->pvp && league->pvp->user && league->pvp->user->weekendLeagueDisqualified;
    if (!progress.registered || disqualified || !league->isLevelValid(levelId, {})) return {};
    const int lastStep = std::max(int(league->collection->pointSystem.size()) - 1, 0);
    return std::clamp(progress.currentPointSystem + 1, 0, lastStep);
}

const EventDef* EventManager::highlightedEvent() const {
    for (const EventDef& event : getActiveEvents()) {
        if (event.kind().stake != EventKind::Nothing) return &event;
        if (const EventDef* keys = runningKeyEvent()) return keys;
    }
    return nullptr;
}

bool EventManager::hasRoundEnded(const EventDef& event) const {
    const auto& rounds = event.roundsModule;
    return rounds && rounds->currentRound() != rounds->getRoundIndex(EventClock::now());
}

bool EventManager::isRoundValid(const EventDef& event) const {
    const Progress progress = event.progress();
    return progress.previousRoundIndex == progress.currentRoundIndex;
}

void EventManager::replayLevel(const EventDef& event) {
    if (event.eoc) return eocEventLevelFlowManager(event).replayLevel();
    bus().send(NotificationType::REQUEST_START_GAME, {.eventId = event.id, .replay = true});
}

}  // namespace game
