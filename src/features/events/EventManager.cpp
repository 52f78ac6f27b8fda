#include "features/events/EventManager.h"

#include "features/level/StartGameDef.h"
#include "services/SessionFlagsVO.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"
#include "services/player/User.h"
#include "services/worlds/LevelDictionary.h"

namespace game {

const EventDef* EventManager::getEvent(std::string_view id) const {
    return first([id](const EventDef& event) { return event.id == id; });
}

const EventDef* EventManager::getActiveEventById(std::string_view id) const {
    return first([id](const EventDef& event) { return event.id == id && !event.expired; });
}

const EventDef* EventManager::getActiveEvent(std::string_view type, std::string_view subtype) const {
    return first([=](const EventDef& event) { return event.type == type && event.subtype == subtype; });
}

const EventDef* EventManager::getActiveEventWithSpecialCurrency(std::string_view currency) const {
    return first([&](const EventDef& event) {
        return event.minimap && event.minimap->currency == currency && !isEventComplete(event);
    });
}

const EventDef* EventManager::getValidActiveEventForLevel(const LevelDef& level,
                                                          int /*unlockedLevelId*/) const {
    return first([&](const EventDef& event) { return event.isLevelValid(level.numericId, level.source); });
}

const EventDef* EventManager::flowEvent() const {
    const std::string& flow = Singleton::sessionFlags().minimapCurrentFlow;
    return flow.empty() ? nullptr : getActiveEventById(flow);
}

bool EventManager::isEventComplete(const EventDef& event) const {
    return event.type != "WSE" && event.type != "MBE" && event.type != "LIE" && event.progress().completed;
}

void EventManager::activate(EventDef event) {
    event.enabled = true;
    _active.push_back(std::move(event));
}

// ---- what the popups round a level ask ----

std::optional<EventPopupDef> EventManager::popupOf(const EventDef& event, std::string_view popupName) const {
    return event.enabled && !isEventComplete(event) ? event.getPopup(popupName) : std::nullopt;
}

std::optional<std::string> EventManager::layoutFor(std::string_view popupName, bool hardLevel) const {
    if (!Singleton::sessionFlags().minimapCurrentFlow.empty()) {
        const EventDef* flow = flowEvent();
        const auto popup = flow ? popupOf(*flow, popupName) : std::nullopt;
        if (!popup) return {};
        const LevelDef* level =
            BootstrapConfig::getLevelDictionary().find(Singleton::user().currentLevelId());
        const bool atHardNode = flow->minimap && !flow->minimap->hardLevels.empty() && level &&
                                flow->isHardNode(level->numericId);
        return atHardNode ? popup->hard_event_layout : popup->layout;
    }
    for (const EventDef& event : _active) {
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
    if (!flow || (flow->type != "LTM" && flow->type != "CPE")) return false;
    showMapPopup(*flow);
    const int versusFrom = flow->type == "LTM" && flow->fakePvp ? flow->fakePvp->showPvpLevel : -1;
    if (versusFrom > -1 && versusFrom <= std::ssize(flow->progress().completedGoals))
        showEventPopup(*flow, "leaderboard");
    return true;
}

std::optional<int> EventManager::weekendLeagueStep(int levelId) const {
    const EventDef* league = getActiveEvent("PVP", "WL");
    if (!league || !league->collection || !league->getQuestObject().isObject()) return {};
    const UserEventProgressVO progress = league->progress();
    const bool disqualified = league->pvp && league->pvp->weekendLeagueDisqualified;
    if (!progress.registered || disqualified || !league->isLevelValid(levelId, {})) return {};
    const int lastStep = std::max(int(league->collection->pointSystem.size()) - 1, 0);
    return std::clamp(progress.currentPointSystem + 1, 0, lastStep);
}

void EventManager::replayLevel(const EventDef& event) {
    Singleton::notificationDispatcher().send(NotificationType::REQUEST_START_GAME,
                                             {.eventId = event.id, .replay = true});
}

}  // namespace game
