#pragma once
#include "features/events/EventDef.h"
#include "services/ServicesManager.h"

namespace game {

// Changes an event's times for a developer, until the game closes. The device saves the times; after a
// restart, `initializeEvent(event)` sets them again.
class DebugEventsLoader : public IService {
public:
    static constexpr rt::Name NAME = "DebugEventsLoader";

    void injectDependencies(ServicesManager&) override;

    // {enabled, expired, startTime, endTime}. By default, the data that the device had saved when the game
    // started.
    void initializeEvent(EventDef&, const rt::Value& newEventData = {}) const;

private:
    rt::Value _debugEvents;
};

}  // namespace game
