#include "features/events/contests/CollectorFlowManager.h"

#include "features/events/EventManager.h"
#include "features/events/contests/Contests.h"
#include "features/promotions/PopupFlowManager.h"
#include "features/story/NarrativeManager.h"
#include "services/bus/NotificationType.h"
#include "services/bus/StartGameDef.h"
#include "services/config/FeaturesConfigVO.h"
#include "services/player/User.h"
#include "services/worlds/UserUtil.h"

namespace game {

CollectorFlowManager::CollectorFlowManager(const EventDef& event) : _eventId(event.id) {}

const EventDef* CollectorFlowManager::runningEvent() const {
    const EventDef* event = Singleton::eventManager().getEvent(_eventId);
    return event && !event->expired && event->pointCollector ? event : nullptr;
}

void CollectorFlowManager::saveFlow() {
    const EventDef* event = runningEvent();
    const int pot = event ? event->pointCollector->totalPoints : 0;
    if (pot == 0) return;
    UserEventProgressVO::edit(_eventId, [pot](UserEventProgressVO& progress) {
        progress.count += pot;
        progress.pointsCollected = rt::Value(progress.count).toInt();
        progress.collectorTotalPoints = 0;
        progress.lastProgressShown = pot;
    });
    event->pointCollector->resetPointsAmount();
    Contests::instance().updateScore(*event);
}

void CollectorFlowManager::betFlow() {
    if (const EventDef* event = runningEvent()) event->pointCollector->applyMultiplier();
}

void CollectorFlowManager::playFlow() {
    User& user = Singleton::user();
    if (BootstrapConfig::getFeaturesConfig()->narrative["minLevel"] == user.unlockedLevelId() &&
        Singleton::narrativeManager().shouldShowFTUE())
        return;
    if (const EventDef* beyond = Singleton::eventManager().eventBeyondTheMap(); beyond && user.isUserAtEOC())
        return Singleton::popupFlowManager().eventPlayPopup(*beyond);

    UserUtil::standBefore(user.unlockedLevelId());
    bus().send(NotificationType::REQUEST_START_GAME,
               {.cancelCallback = [] { bus().send(NotificationType::EXIT_GAME); }});
}

void CollectorFlowManager::playFlowAtHome() {
    once(bus(), NotificationType::SCREEN_UNBLOCK, [this] { playFlow(); });
}

}  // namespace game
