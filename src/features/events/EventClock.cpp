#include "features/events/EventClock.h"

#include "features/events/EventDef.h"
#include "runtime/clock/TimeSource.h"
#include "services/ServicesManager.h"

namespace game {

double EventClock::now() {
    ServicesManager& services = Singleton::servicesManager();
    const bool mayBeHeld = services.hasService<EventClock>();
    const auto device = double(rt::now());
    return mayBeHeld ? services.getService<EventClock>()._held.value_or(device) : device;
}

bool EventClock::isOver(const EventDef& event) {
    return event.expired || now() >= event.endTime;
}

EventClock::AsOf::AsOf(double time) {
    Singleton::service<EventClock>()._held = std::min(time, now());
}

EventClock::AsOf::~AsOf() {
    Singleton::service<EventClock>()._held.reset();
}

}  // namespace game
