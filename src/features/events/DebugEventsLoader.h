#pragma once
#include "features/events/EventDef.h"
#include "services/ServicesManager.h"

namespace game {

// Gives an event the times that a developer has chosen, and saves them on the device. After a restart the
// event has its own times again, until `initializeEvent(event)` applies the saved ones.
class DebugEventsLoader : public IService {
public:
    static constexpr rt::Name NAME = "DebugEventsLoader";

    void injectDependencies(ServicesManager&) override;

    // `newEventData` is {enabled, expired, startTime, endTime}. Without it, the event gets the data that was
    // saved on the device when the game started.
    void initializeEvent(EventDef&, const rt::Value& newEventData = {}) const;

private:
    rt::Value _debugEvents;
};

}  // namespace game
