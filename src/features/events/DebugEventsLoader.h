#pragma once
#include "features/events/EventDef.h"
#include "services/ServicesManager.h"

namespace game {

// Gives an event the times that a developer wants. They hold for this run; the device remembers the last ones
// of each event.
class DebugEventsLoader : public IService {
public:
    static constexpr rt::Name NAME = "DebugEventsLoader";

    void injectDependencies(ServicesManager&) override;

    // {enabled, expired, startTime, endTime}, or else what the device remembered when the game started.
    void initializeEvent(EventDef&, const rt::Value& newEventData = {}) const;

private:
    rt::Value _debugEvents;
};

}  // namespace game
