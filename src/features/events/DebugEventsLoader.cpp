#include "features/events/DebugEventsLoader.h"

#include "services/Singleton.h"
#include "services/player/LocalPersist.h"

namespace game {
namespace {

constexpr double MINUTE = 60'000;

// Shortens the times, so that a developer can watch a territory event.
void hurry(EventDef& event) {
    EventTerritoryDef& market = *event.territory;
    market.roundDuration = 30 * MINUTE;
    market.onlineCaptureTime = 5 * MINUTE;
    market.offlineCaptureTime = 10 * MINUTE;
    market.stunDuration = 3 * MINUTE;
    event.endTime = event.startTime + market.roundDuration * double(market.roundGoals.size());
}

}  // namespace

DebugEventsLoader& Singleton::debugEventsLoader() {
    return service<DebugEventsLoader>();
}

void DebugEventsLoader::injectDependencies(ServicesManager&) {
    _debugEvents = Singleton::localPersist().localData().debugEvents;
}

void DebugEventsLoader::initializeEvent(EventDef& event, const rt::Value& newEventData) const {
    const bool isNew = newEventData.isObject();
    const rt::Value& data = isNew ? newEventData : _debugEvents[event.id];
    if (!data.isObject()) return;
    event.enabled |= data["enabled"].toBool();
    event.expired = data["expired"].toBool();
    event.startTime = data["startTime"].toDouble();
    event.endTime = data["endTime"].toDouble();
    if (event.territory) hurry(event);
    if (isNew)
        Singleton::localPersist().edit([&](LocalData& local) { local.debugEvents.set(event.id, data); });
}

}  // namespace game
