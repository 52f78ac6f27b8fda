#include "features/events/RoundFlowManager.h"

#include "features/events/EventClock.h"
#include "features/events/EventManager.h"
#include "services/Singleton.h"
#include "services/bus/NotificationType.h"

namespace game {

RoundFlowManager::RoundFlowManager(const EventDef& event) : _eventId(event.id) {}

void RoundFlowManager::build() {
    Object::build();
    on(bus(), NotificationType::ACTIVATE, [this] { startClock(); });
    on(bus(), NotificationType::DEACTIVATE, [this] { _clock.end(); });
    startClock();
}

void RoundFlowManager::startClock() {
    _clock.end();
    _clock.everyMs(1000, [this] {
        const EventRoundsModule* module = rounds();
        if (module && module->isTimeUp()) finishCurrentRound();
    });
}

const EventRoundsModule* RoundFlowManager::rounds() const {
    const EventDef* event = Singleton::eventManager().getConfiguredEvent(_eventId);
    return event && event->roundsModule ? &*event->roundsModule : nullptr;
}

bool RoundFlowManager::hasRoundEnded() const {
    const EventRoundsModule* module = rounds();
    return module && module->currentRound() != module->getRoundIndex(EventClock::now());
}

void RoundFlowManager::finishCurrentRound() {
    rounds()->updateRound(EventClock::now());
    rounds()->updatePreviousRound();
}

}  // namespace game
