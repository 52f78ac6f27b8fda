#include "features/events/EventClock.h"

#include "runtime/clock/TimeSource.h"
#include "services/ServicesManager.h"

namespace game {

double EventClock::now() {
    ServicesManager& services = Singleton::servicesManager();
    const bool mayBeHeld = services.hasService<EventClock>();
    const auto device = double(rt::now());
    return mayBeHeld ? services.getService<EventClock>()._held.value_or(device) : device;
}

EventClock::AsOf::AsOf(double time) {
    Singleton::service<EventClock>()._held = std::min(time, now());
}

EventClock::AsOf::~AsOf() {
    Singleton::service<EventClock>()._held.reset();
}

}  // namespace game
